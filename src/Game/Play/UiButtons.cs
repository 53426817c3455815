using Quorvanta.Game.Economy;
using Quorvanta.Game.Play.Hints;
using Quorvanta.Game.Play.Wheel;

namespace Quorvanta.Game.Play;

/// <summary>The buttons of the play screen. Each appears from the level on which it is taught, and slides in from its edge.</summary>
public sealed class UiButtons(Action goBack) : Component
{
    /// <summary>The middle of the row along the top edge.</summary>
    public const float TopLine = 86;

    private const float IntroOffsetX = 400;
    private const float IntroSeconds = 0.35f;
    private const float IntroStaggerSeconds = 0.05f;
    private const float OutroSeconds = 0.25f;

    // Each button stands on a stage-sized sheet of its own, which slides: the button's own place and motion are never touched.
    private readonly List<(SceneObject Sheet, Func<int> FirstLevel)> _sheets = [];
    private IFlowDirector _flowDirector = null!;

    /// <summary>Against the clock there are no settings and no video, and the star only catches words.</summary>
    public bool IsTimed { get; init; }

    public FaceButton ExtraWordButton { get; private set; } = null!;

    public void Construct(IFlowDirector flowDirector) => _flowDirector = flowDirector;

    public void PlayIntro()
    {
        Tween.KillAll(this);
        foreach ((int index, SceneObject sheet) in ShownSheets().Index())
        {
            (sheet.Position, sheet.Alpha) = (OffStage(sheet), 0);
            Slide(sheet, Vector2.Zero, alpha: 1, IntroSeconds, Ease.OutCubic).Delayed(IntroStaggerSeconds * index);
        }
    }

    public void PlayOutro()
    {
        Tween.KillAll(this);
        foreach (SceneObject sheet in ShownSheets())
            Slide(sheet, OffStage(sheet), alpha: 0, OutroSeconds, Ease.InCubic);
    }

    protected override void Build()
    {
        SheetFrom(() => 1).AddIconButton("Button-Back", Icons.Back).At(Anchor.TopStart, 88, TopLine).Button.Clicked += goBack;
        if (!IsTimed)
        {
            SheetFrom(() => 1).AddIconButton("Button-Settings", Icons.Settings).At(Anchor.TopStart, 206, TopLine)
                .Object.Add<SettingButton>();
        }

        ExtraWordButton = SheetFrom(() => _flowDirector.FirstLevelOf("extra_word_tutorial")).AddExtraWordButton();
        SheetFrom(() => _flowDirector.FirstLevelOf("hint_tutorial")).AddHintButton().Object.Add<HintBtn>();
        SheetFrom(() => _flowDirector.FirstLevelOf("shuffle_tutorial")).AddShuffleButton().Object.Add<ShuffleButton>();
        CoinCounter.AddTo(SheetFrom(() => 2), shopFrom: "Gameplay");
        if (IsTimed)
        {
            ExtraWordButton.Button.Enabled = false;
            return;
        }

        ExtraWordButton.Object.Add(new ButtonOpenPanel(ViewNames.ExtraWord));
        SheetFrom(() => RemoteConfigController.Instance.AdsConfig.FirstLevelWithCoinVideos).AddSpecialRewardButton()
            .Object.Add<SpecialRewardAdButton>();
    }

    protected override void OnEnabled()
    {
        foreach ((SceneObject sheet, Func<int> firstLevel) in _sheets)
        {
            (sheet.Position, sheet.Alpha) = (Vector2.Zero, 1);
            sheet.SetActive(GameState.MaxUnlockedLevel + 1 >= firstLevel());
        }
    }

    private static Vector2 OffStage(SceneObject sheet) => new(sheet.Children[0].AnchorMin.X < 0.5f ? -IntroOffsetX : IntroOffsetX, 0);

    // A sheet fades as it slides: in a wide window it would still be in sight beyond the stage's edge.
    private Tween Slide(SceneObject sheet, Vector2 to, float alpha, float seconds, Ease ease) =>
        Tween.Sequence().Join(sheet.MoveTo(to, seconds, ease)).Join(sheet.FadeTo(alpha, seconds, ease)).WithTarget(this)
            .BoundTo(WhileEnabled);

    private IEnumerable<SceneObject> ShownSheets() => _sheets.Select(entry => entry.Sheet).Where(sheet => sheet.ActiveSelf);

    private SceneObject SheetFrom(Func<int> firstLevel)
    {
        _sheets.Add((Object.AddChild("Sheet").Stretch(), firstLevel));
        return _sheets[^1].Sheet;
    }
}
