/*
 * Builds the bar of tabs and brings it in with an animation. Build lays out the card, then calls
 * AddTab, which makes a labelled tap area and records its icon in _icons; the button behaviour,
 * badge and offline sign are put on the returned area. That list is shared: OnEnabled tints its
 * icons, and PlayIntro pops them up in the order in which the tabs were added.
 */
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Home;

/// <summary>The bar at the foot of the home screen: shop, leaderboard and map.</summary>
public sealed class HomeTabs : Component
{
    private const float Height = 176;
    private const float TabWidth = 250;
    private const float RestingY = -134;

    /// <summary>
    /// Filled by AddTab in the order shop, leaderboard, map; the index sets each icon's delay in
    /// PlayIntro.
    /// </summary>
    private readonly List<Image> _icons = [];

    public void PlayIntro()
    {
        // Starts 88 units beyond the bottom anchor, half the bar's height, and rises to -134, the
        // place that Build gave it.
        Object.Position = new Vector2(0, Height / 2);
        Object.MoveYTo(RestingY, seconds: 0.45f, Ease.OutBackBy(1.1f)).BoundTo(WhileEnabled);
        foreach ((int index, Image icon) in _icons.Index())
        {
            icon.Object.Scale = Vector2.Zero;
            // The shop icon waits 0.2 seconds, the leaderboard icon one stagger longer and the map
            // icon two.
            icon.Object.ScaleTo(1, Tokens.Motion.CellPop.Seconds, Tokens.Motion.CellPop.Ease)
                .Delayed(0.2f + index * Tokens.Motion.StaggerSeconds).BoundTo(WhileEnabled);
        }
    }

    protected override void Build()
    {
        Object.Sized(TabWidth, Height).At(Anchor.Bottom, 0, RestingY).Add<Painted>().Painting = Face.Card(radius: 64);
        Object.Add(new HorizontalLayout { FitsWidth = true, Padding = new Padding(Tokens.Space.L, 0) });

        // The shop tab has no sign for offers or free coins: the coin counter shows those.
        TapArea shop = AddTab("OpenShop", Icons.Shop, "HOME/TAB/SHOP");
        // The sign must exist before the button, which takes it as a property.
        shop.Object.Add(new OpenShopButton { NoWifiIcon = AddOfflineSign(shop) });
        AddDivider();
        TapArea leaders = AddTab("OpenLeaderboard", Icons.Trophy, "HOME/TAB/LEADERBOARD");
        leaders.Object.Add(new OpenLeaderboardButton { Notification = AddBadge(leaders), NoWifiIcon = AddOfflineSign(leaders) });
        AddDivider();
        TapArea map = AddTab("OpenMap", Icons.Map, "HOME/TAB/MAP");
        map.Object.Add(new OpenChapterButton { Notification = AddBadge(map) });
    }

    // The season may have changed since the last visit.
    protected override void OnEnabled() => _icons.ForEach(icon => icon.Tint = ThemeHandler.Season.AccentText);

    private static Badge AddBadge(TapArea tab) => tab.Body.AddBadge().At(Anchor.Centre, 52, -58);

    private static SceneObject AddOfflineSign(TapArea tab) =>
        tab.Body.AddMedallion(Icons.Offline, size: 46, ButtonLook.Quiet).At(Anchor.Centre, -52, -54).Object;

    private TapArea AddTab(string name, Icon icon, LocalizeKey title)
    {
        TapArea tab = Object.AddTapArea(name, Outline.Rounded(Tokens.Radius.Card)).Sized(TabWidth, Height - Tokens.Space.M);
        _icons.Add(tab.Body.AddIcon(icon, 80).At(Anchor.Centre, 0, -26));
        tab.Body.AddLabel("Label", title, Tokens.Type.ButtonSmall with { Size = 36 }).At(Anchor.Centre, 0, 46)
            .Sized(TabWidth - Tokens.Space.M, 52);
        return tab;
    }

    private void AddDivider() => Object.AddRule().Sized(3, Height / 2);
}
