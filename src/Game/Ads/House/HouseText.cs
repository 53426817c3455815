using System.Text.RegularExpressions;

namespace Quorvanta.Game.Ads.House;

internal static partial class HouseText
{
    public static readonly LocalizeKey Tag = new("HOUSE", "TAG");

    /// <summary>A banner's text is shown as it stands, unless it names an entry of the tables, as the shop's titles do.</summary>
    public static void ShowConfigured(this Text label, string configured) => label.Localize(() =>
    {
        string? own = LocalizationUtils.FindLocalizedString(configured);
        label.IsForeign = own is null;
        return own ?? configured;
    });

    /// <summary>False for what names an entry that this version of the game lacks: the player would read the entry's name.</summary>
    public static bool IsReadable(string configured) =>
        !Reference().IsMatch(configured) || LocalizationUtils.FindLocalizedString(configured) is not null;

    [GeneratedRegex("^[A-Z_]+/[A-Z0-9_/]+$")]
    private static partial Regex Reference();
}
