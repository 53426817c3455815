/*
 * Shows an item's coins and ad removal as two chips. Build creates both hidden, and each Show sets
 * them anew, so the row can pass from one item to another.
 */
namespace Quorvanta.Game.Economy.Offers;

/// <summary>What an item holds, as a row of chips: its coins, and the end of the ads.</summary>
public sealed class OfferContents : Component
{
    private Chip _coins = null!;
    private Chip _noAds = null!;

    public void Show(ShopItemModel item)
    {
        _coins.Object.SetActive(item.Coin > 0);
        _coins.Label.Value = LocalizationUtils.FormatGain(item.Coin);
        _noAds.Object.SetActive(item.RemoveAds);
    }

    protected override void Build()
    {
        _coins = AddChip("CoinItem", "coin", textShare: 0.56f);
        _noAds = AddChip("RemoveAdItem", "no-ads", textShare: 0.46f);
        _noAds.Label.Localize("MENU/SHOP/BUNDLE/NO_ADS/TITLE");
    }

    private Chip AddChip(string name, string picture, float textShare)
    {
        Chip chip = Object.AddChip(name, picture).Sized(Object.Height);
        // The text grows with the row but stays at least the small type size: 84 high gives coins
        // 84 × 0.56 = 47.04.
        chip.Label.Size = MathF.Max(Tokens.Type.Small.Size, Object.Height * textShare);
        chip.Object.SetActive(false);
        return chip;
    }
}
