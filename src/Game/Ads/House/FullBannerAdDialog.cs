/*
 * Presents the promotion in the manager's full banner slot. Build makes the controls once and ties
 * Show to the view's showing; Show then fills them from the slot each time, or hides the view
 * again when the slot is not ready. SeeingFullBanner on the manager is true from a successful Show
 * until the view hides. Construct has to come first, since Show reads the manager.
 */
namespace Quorvanta.Game.Ads.House;

/// <summary>The view "FullBannerAd": one of the makers' own promotions, for a player who comes back to the window.</summary>
public sealed class FullBannerAdDialog : Component
{
    private const float SceneWidth = 780;

    private AdManager _adManager = null!;
    private UiPanel _view = null!;
    private SceneObject _cross = null!;
    private Image _bgImage = null!;
    private Image _mainImage = null!;
    private Image _titleImage = null!;
    private Text _title = null!;
    private Text _description = null!;
    private Text _downloadBtnText = null!;
    private ButtonOpenURL _downloadBtn = null!;

    public void Construct(AdManager adManager) => _adManager = adManager;

    protected override void Build()
    {
        Panel panel = Object.AddPanel(HouseText.Tag);
        _cross = panel.CloseButton.Object;

        SceneObject scene = panel.Content.AddChild("Scene").Sized(SceneWidth, 600);
        SceneObject window = scene.AddInset("Window", SceneWidth, 470).Pivoted(Anchor.Top).At(Anchor.Top);
        (window.ClipsChildren, window.ClipCornerRadius) = (true, Tokens.Radius.Card);
        _bgImage = window.AddChild("Background").Stretch().Add(new Image { Fit = ImageFit.Cover });
        _mainImage = scene.AddChild("Main").Sized(560, 300).Add<Image>().Docked(Anchor.Bottom);
        _titleImage = panel.Content.AddChild("TitlePicture").Sized(SceneWidth, 110).Add<Image>();
        _title = panel.Content.AddLabel("Name", null, Tokens.Type.Title);
        _description = panel.Content.AddParagraph("Description", null);

        // The lambda reads _downloadBtn only when tapped, so the next line can still assign it
        // from the button made here.
        FaceButton download = panel.Content.AddButton("Download", null, ButtonLook.Primary, Icons.Link, () => _downloadBtn.OpenURL());
        (_downloadBtnText, _downloadBtn) = (download.Label, download.Object.Add<ButtonOpenURL>());

        _view = Object.Get<UiPanel>();
        _view.When(DisplayableLayoutStateEnum.Showing, Show);
        _view.When(DisplayableLayoutStateEnum.Hiding, () => _adManager.SeeingFullBanner = false);
    }

    /// <summary>
    /// Sets the label's activity both ways, because a later showing may bring a text where the last
    /// one had none.
    /// </summary>
    private static void Fill(Text label, string configured)
    {
        label.ShowConfigured(configured);
        label.Object.SetActive(configured != "");
    }

    private void Show()
    {
        RemoteAdHandler slot = _adManager.FullBannerAdHandler;
        // Leaves before anything is recorded: no impression goes out and the time of the last
        // banner stays unchanged.
        if (!slot.IsReady())
        {
            _view.HideImmediately();
            return;
        }

        (_titleImage.Picture, _mainImage.Picture, _bgImage.Picture) = (slot.TitleImage, slot.MainImage, slot.BgImage);
        _titleImage.Object.SetActive(slot.TitleImage is not null);
        Fill(_title, slot.Title);
        Fill(_description, slot.Description);
        // "Play now" is shown as it stands, while a name like "SHOP/NEW" that the tables lack
        // gives way to the game's own entry, as does an empty text.
        _downloadBtnText.ShowConfigured(slot.ButtonText != "" && HouseText.IsReadable(slot.ButtonText) ? slot.ButtonText : "HOUSE/VISIT");
        _downloadBtn.Url = slot.URL;
        _downloadBtn.Object.SetActive(slot.URL != "");

        // These are ticks of local time, so whatever they are compared with must be local too.
        Prefs.LastSeenFullBannerAd = TimeController.GetCurrentTime(DateTimeKind.Local).Ticks;
        slot.SendImpression();
        _adManager.SeeingFullBanner = true;

        // The click that brought the window to the front was not meant for this dialog.
        _view.IgnoreDoubleClick();
        _cross.SetActive(false);
        Timer.Schedule(this, 0, () => _cross.SetActive(true));
    }
}
