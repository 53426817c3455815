/*
 * Shows the promotion in the manager's mini slot as a card that fades in. Build lays out the
 * parts, ShowBanner fills them afresh from the slot on each call, and CloseBanner switches the
 * object off. Construct has to run before ShowBanner, which reads the manager.
 */
namespace Quorvanta.Game.Ads.House;

/// <summary>A small card with one of the makers' own promotions.</summary>
public sealed class MiniBannerAd : Component
{
    public const float Width = 880;
    public const float Height = 156;

    /// <summary>
    /// The icon starts at 20 and is 116 wide, so a gap of 20 remains before the text. The text ends
    /// at 726, short of the button, which begins at 752.
    /// </summary>
    private const float TextStart = 156;
    private const float TextWidth = 570;

    private AdManager _adManager = null!;
    private Image _icon = null!;
    private Text _title = null!;
    private Text _description = null!;
    private ButtonOpenURL _link = null!;
    private SceneObject _download = null!;

    public void Construct(AdManager adManager) => _adManager = adManager;

    public void ShowBanner()
    {
        // Closing first means that a call that returns early leaves no earlier promotion on
        // screen.
        CloseBanner();
        RemoteAdHandler slot = _adManager.MiniAdHandler;
        // IsReady is content with one picture of the three, but this card can show only the main
        // one.
        if (_adManager.IsRemovedAds || !slot.IsReady() || slot.MainImage is null)
            return;

        (_icon.Picture, _link.Url) = (slot.MainImage, slot.URL);
        _download.SetActive(slot.URL != "");
        _title.ShowConfigured(slot.Title);
        _description.ShowConfigured(slot.Description);
        slot.SendImpression();
        Object.SetActive(true);
        // The fade is bound to the object being enabled, so the object is switched on before it
        // starts.
        Object.Alpha = 0;
        Object.FadeTo(1, Tokens.Motion.PanelIn.Seconds).BoundTo(WhileEnabled);
    }

    public void CloseBanner() => Object.SetActive(false);

    protected override void Build()
    {
        SceneObject card = Object.AddCard("Card", Width, Height, radius: 40);
        // The card and its button share this one link, so ShowBanner sets a single URL for both.
        _link = card.Add<ButtonOpenURL>();
        _icon = card.AddChild("Icon").Sized(116).Add<Image>().Docked(Anchor.Start, 20);
        _title = card.AddLabel("Title", null, Tokens.Type.ButtonSmall, alignment: TextAlignment.Start)
            .Sized(TextWidth, 60).Docked(Anchor.Start, TextStart, -24);
        _description = card.AddLabel("Description", null, Tokens.Type.Small, Tokens.Color.InkSoft, TextAlignment.Start)
            .Sized(TextWidth, 48).Docked(Anchor.Start, TextStart, 30);
        _download = card.AddIconButton("Download", Icons.Link, ButtonLook.Soft, size: 100, onTapped: _link.OpenURL)
            .Docked(Anchor.End, -28, -3).Object;

        card.AddPainted("Tag", Face.Flat(Tokens.Color.InkSoft, Outline.Pill)).Sized(130, 42).Docked(Anchor.TopEnd, -150, -21).Object
            .AddLabel("Label", HouseText.Tag, Tokens.Type.Small, Tokens.Color.InkOnDark).Sized(116, 42);
    }
}
