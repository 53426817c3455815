using Quorvanta.Game.Economy.Flight;

namespace Quorvanta.Game.Economy;

/// <summary>The chip that shows the player's coins and catches the flying ones.</summary>
public static class CoinCounter
{
    // Wide enough for four digits, so that the coin stands still while coins fly to it.
    private const float MinWidth = 280;
    private const float Top = 48;
    private const float SignSize = 46;

    /// <summary>Adds the chip to the top end corner of a view.</summary>
    /// <param name="shopFrom">The screen's name, such as "Home" or "Gameplay", for a chip that leads to the shop.</param>
    public static Chip AddTo(SceneObject parent, string? shopFrom = null)
    {
        Chip chip = parent.AddChip("Coins", "coin").Docked(Anchor.TopEnd, -Tokens.Space.SafeMargin, Top);
        chip.MinWidth = MinWidth;
        chip.Label.Object.Add<CurrencyBalanceView>();

        // A panel's counter covers the screen's, so the coins fly to the counter in the highest layer.
        chip.Picture.Object.Add(new CoinTargetAnchor { Priority = parent.FindInParents<UiView>()?.SortingLayer ?? 0 });
        chip.Picture.Object.Add<CoinParticleActivator>();
        if (shopFrom is not null)
            LeadToShop(chip, shopFrom);
        return chip;
    }

    private static void LeadToShop(Chip chip, string parentView)
    {
        chip.IsButton = true;
        chip.ShowsPlus = true;
        chip.Object.Add(new OpenShopButton
        {
            ParentView = parentView,
            Notification = chip.Body.AddBadge().At(Anchor.TopEnd, -8, 0),
            FreeCoinReminder = AddSign(chip, Icons.Gift, ButtonLook.Primary),
            NoWifiIcon = AddSign(chip, Icons.Offline, ButtonLook.Quiet),
        });
    }

    private static SceneObject AddSign(Chip chip, Icon icon, ButtonLook look)
    {
        SceneObject sign = chip.Body.AddMedallion(icon, SignSize, look).At(Anchor.BottomEnd, -8, 2).Object;
        sign.SetActive(false);
        return sign;
    }
}
