/*
 * Shows one level of a season as a button whose look, label, lock and glow all follow from a
 * single status. Build makes the parts, Construct hands over the UI manager, and Initialize then
 * sets the index and status, so it needs the parts to exist. A tap on an unlocked level stores the
 * choice in GameState and opens the main view.
 */
namespace Quorvanta.Game.Chapters;

/// <summary>One level of a season. Add it to a scalloped <see cref="FaceButton"/>.</summary>
public sealed class LevelButton : MyButton
{
    private const float GlowReach = 14;

    private IUiManager _uiManager = null!;
    private FaceButton _face = null!;
    private SceneObject _glow = null!;
    private SceneObject _lock = null!;
    private int _levelIndex;

    public LevelStatus Status { get; private set; }

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    /// <param name="levelIndex">Counted from 0.</param>
    public void Initialize(int levelIndex, LevelStatus levelStatus)
    {
        (_levelIndex, Status) = (levelIndex, levelStatus);
        bool isLocked = Status == LevelStatus.Locked;
        Object.Name = $"Level {levelIndex + 1}";
        Object.SetActive(true);
        _face.Look = isLocked ? ButtonLook.Locked : Status == LevelStatus.Completed ? ButtonLook.Season : ButtonLook.Primary;
        _face.Label.Value = isLocked ? "" : LocalizationUtils.LevelName(levelIndex);
        _lock.SetActive(isLocked);
        _glow.SetActive(Status == LevelStatus.InProgress);
    }

    public void InactiveLevelButton() => Object.SetActive(false);

    /// <summary>Pops in; the level in progress then pulses.</summary>
    public void PlayIntroAppearance(float delay, float duration)
    {
        // A pulse left from an earlier showing would go on changing the scale that is reset here.
        Object.KillTweens();
        Object.Scale = Vector2.Zero;
        Object.Alpha = 0;
        // Pulse waits for the sequence to complete, so its loop starts from the full scale of 1
        // and does not compete with the pop-in.
        Tween.Sequence()
            .Append(Object.ScaleTo(1, duration, Ease.OutBack))
            .Join(Object.FadeTo(1, duration, Ease.OutQuad))
            .Delayed(delay).WithTarget(Object).BoundTo(WhileEnabled).OnComplete(Pulse);
    }

    public override void OnButtonClick()
    {
        // Runs before the lock check, so a locked level still gets the base class's response to a
        // tap.
        base.OnButtonClick();
        if (Status == LevelStatus.Locked)
            return;

        // Both values are in place before the main view is asked to open.
        GameState.CurrentLevel = _levelIndex;
        GameState.CurrentLevelsType = GameState.LevelsType.Normal;
        _uiManager.OpenAsync(ViewNames.Main).Forget();
    }

    protected override void Build()
    {
        base.Build();
        _face = Object.Get<FaceButton>();
        _lock = _face.Body.AddIcon(Icons.Lock, 52, Tokens.Color.InkSoft.WithOpacity(0.75f)).Object;
        // The insets come to -14, -11, -14 and -17: the glow reaches past the button on each side,
        // and the 3 shifts it without changing its size.
        _glow = Object.AddPainted("Glow", Face.Flat(Tokens.Color.GoldRing.WithOpacity(0.25f), Outline.Pill)).Object
            .Stretch(-GlowReach, 3 - GlowReach, -GlowReach, -3 - GlowReach);
        _glow.SiblingIndex = 0;
    }

    private void Pulse()
    {
        if (Status == LevelStatus.InProgress)
            Object.ScaleTo(1.2f, 0.8f, Ease.InOutSine).Looped(kind: LoopKind.Yoyo).BoundTo(WhileEnabled);
    }
}
