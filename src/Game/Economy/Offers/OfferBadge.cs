namespace Quorvanta.Game.Economy.Offers;

/// <summary>The red band on an offer: "Popular", "30% off".</summary>
public sealed class OfferBadge : Component
{
    public Band Band { get; private set; } = null!;

    /// <param name="reference">"TABLE/KEY". Without one, without its text or the discount that the text names, the badge hides.</param>
    public void Show(string? reference, double discount)
    {
        LocalizeKey key = reference ?? "";
        Object.SetActive(LocalizationUtils.FindLocalizedString(key) is { } text && (discount > 0 || !text.Contains("{0}")));
        if (!Object.ActiveSelf)
            return;

        Band.Label.Localize(() => discount > 0
            ? LocalizationUtils.GetLocalizedStringWithParameters(key, discount)
            : LocalizationUtils.GetLocalizedString(key));
    }

    protected override void Build()
    {
        Band = Object.Get<Band>();
        Band.Glaze = Tokens.Button.Danger;
        Band.MinWidth = Object.Height * 3;
        Band.Label.Size = MathF.Max(Tokens.Type.Small.Size, Object.Height * 0.46f);
    }
}
