namespace Quorvanta.Game.Ads.House;

internal static class HouseText
{
    public static readonly LocalizeKey Tag = new("HOUSE", "TAG");

    /// <summary>A banner's text is shown as it stands, unless it names an entry of the tables, as the shop's titles do.</summary>
    public static void ShowConfigured(this Text label, string configured) => label.Localize(() =>
    {
        string? own = LocalizationUtils.FindLocalizedString(configured);
        label.IsForeign = own is null;
        return own ?? configured;
    });
}
