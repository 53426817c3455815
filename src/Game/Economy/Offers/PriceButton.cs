namespace Quorvanta.Game.Economy.Offers;

/// <summary>A button that says what an item costs, or that it is free.</summary>
public sealed class PriceButton : Component
{
    public FaceButton Face { get; private set; } = null!;

    public Button Button => Face.Button;

    /// <summary>For a price that is no button.</summary>
    public static void Write(Text text, ShopItemModel item) =>
        LocalizationUtils.SetPriceText(text, item.PriceWithCurrencySymbol(), item.CurrencyCode, isPaid: item.Price > 0);

    public void Show(ShopItemModel item) => Write(Face.Label, item);

    protected override void Build() => Face = Object.Get<FaceButton>();
}
