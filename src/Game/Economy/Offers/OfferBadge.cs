namespace Quorvanta.Game.Economy.Offers;

/// <summary>The red band on an offer: "Popular", "30% off".</summary>
public sealed class OfferBadge : Component
{
    public Band Band { get; private set; } = null!;

    /// <param name="reference">"TABLE/KEY"; without one the badge hides.</param>
    public void Show(string? reference, double discount)
    {
        Object.SetActive(!string.IsNullOrEmpty(reference));
        if (!string.IsNullOrEmpty(reference))
        {
            Band.Label.Localize(() => discount > 0
                ? LocalizationUtils.GetLocalizedStringWithParameters(reference, LocalizationUtils.AddDividerToNumber(discount))
                : LocalizationUtils.GetLocalizedString(reference));
        }
    }

    protected override void Build()
    {
        Band = Object.Get<Band>();
        Band.Glaze = Tokens.Button.Danger;
        Band.MinWidth = Object.Height * 3;
        Band.Label.Size = MathF.Max(Tokens.Type.Small.Size, Object.Height * 0.46f);
    }
}
