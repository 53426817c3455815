/*
 * Draws one season as stacked parts, and shows a status by setting their alpha instead of
 * switching them on and off, so that the animations can fade between states. Build creates the
 * parts, and Initialize puts them into the resting picture of a status. UnlockSeasonAnimation
 * plays from the locked picture to the one in progress and ends in Initialize, while
 * CompleteSeasonAnimation stamps the check mark over the picture that is there. The pulse and both
 * animations scale the same object, so running tweens are killed before a new state is set.
 */
namespace Quorvanta.Game.Chapters;

/// <summary>One season on a chapter's card, in that season's colour and with its emblem. Add it to a <see cref="TapArea"/>.</summary>
/// <param name="seasonIndex">Counted from 1.</param>
public sealed class SeasonButton(int seasonIndex) : MyButton
{
    private const float SignSize = 44;

    private SceneObject _lockedSign = null!;
    private SceneObject _face = null!;
    private SceneObject _emblem = null!;
    private SceneObject _inProgressRing = null!;
    private SceneObject _completedSign = null!;
    private Particles _sparks = null!;

    /// <summary>Raised with the season's number. A locked season plays the click but raises nothing.</summary>
    public event Action<int>? OnClicked;

    public LevelStatus Status { get; private set; }

    public void Initialize(LevelStatus status)
    {
        Status = status;
        Object.SetActive(true);
        Object.KillTweens();
        // Undoes what an animation may have left behind, such as a locked sign at 0.72, an emblem
        // at 0.82 or a check mark at 2.
        Object.Scale = _lockedSign.Scale = _emblem.Scale = _completedSign.Scale = Vector2.One;
        _lockedSign.Alpha = status == LevelStatus.Locked ? 1 : 0;
        // The face and emblem are the exact opposite of the locked sign: one is at 1 while the
        // other is at 0.
        _face.Alpha = _emblem.Alpha = 1 - _lockedSign.Alpha;
        _inProgressRing.Alpha = status == LevelStatus.InProgress ? 1 : 0;
        _completedSign.Alpha = status == LevelStatus.Completed ? 1 : 0;
        if (status == LevelStatus.InProgress)
            Pulse();
    }

    public void InactiveButton() => Object.SetActive(false);

    public override void OnButtonClick()
    {
        base.OnButtonClick();
        if (Status != LevelStatus.Locked)
            OnClicked?.Invoke(seasonIndex);
    }

    public async Task UnlockSeasonAnimation()
    {
        // Gives the sequence a known start: locked sign visible, face, emblem and ring at alpha 0,
        // no pulse running.
        Initialize(LevelStatus.Locked);
        // Set before the animation plays, so a tap during it already raises OnClicked.
        Status = LevelStatus.InProgress;
        _emblem.Scale = new Vector2(0.82f);
        // Joined steps start together, and the longest sets the length of the group. The lock goes
        // in 0.2 s, Celebrate comes at 0.25 s, the reveal lasts until the punch ends at 0.57 s,
        // and the closing bounce runs from 0.65 to 0.95 s.
        await Tween.Sequence()
            .Append(_lockedSign.FadeTo(0, 0.2f, Ease.InQuad))
            .Join(_lockedSign.ScaleTo(0.72f, 0.2f, Ease.InBack))
            .AppendInterval(0.05f)
            .AppendCallback(Celebrate)
            .Append(_face.FadeTo(1, 0.26f, Ease.OutQuad))
            .Join(_inProgressRing.FadeTo(1, 0.26f, Ease.OutQuad))
            .Join(_emblem.FadeTo(1, 0.22f, Ease.OutQuad))
            .Join(_emblem.ScaleTo(1, 0.26f, Ease.OutBack))
            .Join(Object.PunchScale(0.12f, 0.32f, vibrato: 1, elasticity: 0.6f))
            .AppendInterval(0.08f)
            .Append(Object.ScaleTo(1.05f, 0.14f, Ease.OutQuad))
            .Append(Object.ScaleTo(1, 0.16f, Ease.OutBack))
            .WithTarget(Object).BoundTo(WhileEnabled);
        // Sets the exact resting values and starts the pulse, which the sequence itself does not
        // do.
        Initialize(LevelStatus.InProgress);
    }

    /// <summary>The check mark is stamped on.</summary>
    public void CompleteSeasonAnimation()
    {
        // The pulse may be stopped at any size up to 1.1, so the scale has to be put back to 1 by
        // hand.
        Object.KillTweens();
        Object.Scale = Vector2.One;
        _completedSign.Alpha = 0;
        _completedSign.Scale = new Vector2(2);
        Tween.Sequence()
            .Append(_completedSign.FadeTo(1, 0.4f))
            .Join(_completedSign.ScaleTo(1, 0.4f, Ease.OutBack))
            .Join(_inProgressRing.FadeTo(0, 0.4f))
            .WithTarget(Object).BoundTo(WhileEnabled);
    }

    protected override void Build()
    {
        base.Build();
        SceneObject body = Object.Get<TapArea>().Body;
        // The four themes repeat: season 1 gives 0, season 4 gives 3 and season 5 gives 0 again.
        SeasonTokens season = Tokens.Of((ThemeType)((seasonIndex - 1) % 4));
        // Read once, and the lock, emblem and sparks are sized from it, so the object needs its
        // width before Build runs.
        float size = Object.Width;

        _lockedSign = body.AddPainted("Locked", new Face(Tokens.Button.Disabled, Outline.Scalloped) { Shadow = null }).Object.Stretch();
        _lockedSign.AddIcon(Icons.Lock, size * 0.4f, Tokens.Color.InkSoft.WithOpacity(0.75f));
        _inProgressRing = body.AddRing(Outline.Scalloped, gap: 11).Object;
        _inProgressRing.Position = new Vector2(0, Tokens.Size.LipSmall / 2);
        _face = body.AddPainted("Face", new Face(season.Accent, Outline.Scalloped) { Shadow = Tokens.Shadow.Cell }).Object.Stretch();
        _emblem = body.AddPicture(season.EmblemPicture, size * 0.62f).Object;

        // A child of the face, so the number appears and fades with it and needs no alpha of its
        // own.
        SceneObject number = _face.AddPainted("Number", Face.Flat(Tokens.Color.White, Outline.Pill)).Object.Sized(SignSize)
            .At(Anchor.BottomStart, 18, -16);
        number.AddLabel("Label", null, Tokens.Type.Number with { Size = Tokens.Type.Label.Size }, season.AccentText)
            .Stretch().Value = $"{seasonIndex}";

        _completedSign = body.AddPainted("Completed", Face.Flat(Tokens.Color.White, Outline.Pill)).Object.Sized(SignSize + 4)
            .At(Anchor.BottomEnd, -18, -16);
        _completedSign.AddCheckMark("Disc", SignSize - 4);
        _sparks = Object.AddChild("Sparks").Sized(size / 2).Add(new Particles(Sparks.Twinkle with
        {
            Burst = 26,
            Speed = new Spread(450, 900),
            LifeSeconds = new Spread(0.45f, 0.7f),
        }));
    }

    private void Celebrate()
    {
        _sparks.Play();
        Sound.Instance.Play(Sound.Others.Star);
    }

    /// <summary>
    /// Swings between 1 and 1.1, taking 0.8 s each way, until the tweens are killed or the button
    /// is disabled.
    /// </summary>
    private void Pulse() => Object.ScaleTo(1.1f, 0.8f, Ease.InOutSine).Looped(kind: LoopKind.Yoyo).BoundTo(WhileEnabled);
}
