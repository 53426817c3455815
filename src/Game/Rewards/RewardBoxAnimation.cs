namespace Quorvanta.Game.Rewards;

/// <summary>The gift box: it fidgets while it waits, then crouches and throws its lid open.</summary>
public sealed class RewardBoxAnimation : Component
{
    /// <summary>From the tap until the lid flies open.</summary>
    public const float CrouchSeconds = 0.1f;

    // The box stands on this point of its picture.
    private static readonly Vector2 Foot = new(0.5f, 0.88f);

    private SceneObject _chestBox = null!;
    private LargePicture _closed = null!;
    private LargePicture _open = null!;

    /// <summary>Ranks 1 to 3 are red, blue and green; all others orange.</summary>
    public static string PictureOf(int rank, bool isOpen) =>
        $"gift-{rank switch { 1 => "red", 2 => "blue", 3 => "green", _ => "orange" }}-{(isOpen ? "open" : "closed")}";

    public void SetupBoxTheme(int chestIndex) =>
        (_closed.Picture, _open.Picture) = (PictureOf(chestIndex, isOpen: false), PictureOf(chestIndex, isOpen: true));

    public void PlayIdleBox()
    {
        StandClosed();
        Tween.Sequence().AppendInterval(2).Append(_chestBox.PunchRotation(4, 0.63f)).Looped().WithTarget(this).BoundTo(WhileEnabled);
    }

    public Tween PlayOpenBox()
    {
        StandClosed();
        Sound.Instance.Play(Sound.Others.Gift);
        return Tween.Sequence()
            .Append(_chestBox.ScaleTo(new Vector2(1.1f, 0.86f), CrouchSeconds, Ease.OutQuad))
            .AppendCallback(() => ShowLid(isOpen: true))
            .Append(_chestBox.ScaleTo(1.06f, 0.36f, Ease.OutBackBy(3)));
    }

    protected override void Build()
    {
        _chestBox = Object.AddChild("Chest").Pivoted(Foot).Stretch();

        // Both pictures are loaded from the start, so that the open box is ready when the lid flies up.
        _closed = _chestBox.AddLargePicture("gift-red-closed", Object.Width);
        _open = _chestBox.AddLargePicture("gift-red-open", Object.Width);
    }

    private void StandClosed()
    {
        Tween.KillAll(this);
        _chestBox.Rotation = 0;
        _chestBox.Scale = Vector2.One;
        ShowLid(isOpen: false);
    }

    private void ShowLid(bool isOpen) => (_closed.Object.Alpha, _open.Object.Alpha) = isOpen ? (0, 1) : (1, 0);
}
