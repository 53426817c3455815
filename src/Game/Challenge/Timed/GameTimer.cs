/*
 * Displays a countdown that is kept elsewhere: callers pass in the seconds, and the clock, colour,
 * sound, haptics and vignette follow from them. BeginCountdown sets the starting mood, SetTime
 * then takes each new value, and PlayTimeUp, PlayTimeAdded and Stop mark what may end or extend
 * the play. Moods change through Announce and Recolour, while Update turns the hand at
 * _clockSpeed. Since several animations write to the same text and objects, the running ones are
 * killed before a new state is shown.
 */
using Quorvanta.Game.Challenge.Widgets;
using SkiaSharp;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>Shows the time that it is told, ever more urgently as that runs out.</summary>
public sealed class GameTimer(LowTimeVignette vignette) : Component
{
    private const int WarningSecond = 30;
    private const int CriticalSecond = 10;
    private const int UrgentSecond = 5;
    private const float HandDegreesPerSecond = 90;
    private const float ClockSize = 64;

    // One face for each colour, faded in over the others: a colour that changed in every frame would be painted in every frame.
    private readonly Dictionary<Mood, SceneObject> _faces = [];
    private readonly AudioSource _ticks = new();
    private IUiManager _uiManager = null!;
    private Text _text = null!;
    private SceneObject _clock = null!;
    private SceneObject _hand = null!;
    private Particles _burst = null!;
    private Tween? _countUp;
    /// <summary>
    /// The colour flash for added time. BeginCountdown looks at it to see whether the flash is
    /// still running.
    /// </summary>
    private Tween? _flash;
    private Mood _mood;
    private int _lastShownSecond = -1;
    private bool _skipWarning;
    /// <summary>
    /// A factor on the hand's speed: 0 stands still, 1 is normal, 2 is set on entering the critical
    /// mood and 3 in the urgent seconds.
    /// </summary>
    private float _clockSpeed;

    private enum Mood { Calm, Warning, Critical, TimeAdded }

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    /// <summary>
    /// The limit is 30 + 5, so a countdown of 35 seconds skips the warning colour and one of 36
    /// does not.
    /// </summary>
    public void BeginCountdown(int totalSeconds)
    {
        // A countdown that is short from the start skips the warning colour, or it would show that almost at once.
        _skipWarning = totalSeconds <= WarningSecond + 5;
        (_mood, _clockSpeed) = (Mood.Calm, 1);
        // A running flash fades to the calm colour by itself; recolouring now would cut it short.
        if (_flash is not { IsActive: true })
            Recolour(Mood.Calm, seconds: 0);
    }

    public void SetTime(int secondsRemain)
    {
        // Repeated calls within one second do nothing, so the tick sounds once for each second
        // shown.
        if (secondsRemain == _lastShownSecond)
            return;
        // The count-up writes to the same text and would overwrite the real time if it went on.
        _countUp?.Kill();
        WriteTime(_lastShownSecond = secondsRemain);

        // Critical is tested first, so skipping the warning cannot hide it. 31 is Calm, 30 to 11
        // are Warning, or Calm when that is skipped, and from 10 down it is Critical.
        Mood mood = secondsRemain <= CriticalSecond ? Mood.Critical
            : secondsRemain > WarningSecond || _skipWarning ? Mood.Calm : Mood.Warning;
        if (mood != _mood)
            Announce(mood);
        // Zero makes no tick; the end of the time has its own effect in PlayTimeUp.
        if (secondsRemain is >= 1 and <= CriticalSecond)
            Tick(urgent: secondsRemain <= UrgentSecond);
    }

    public void PlayTimeUp()
    {
        // Has to come before the text is written, or a running count-up could replace the zero.
        KillTweens();
        WriteTime(0);
        (_mood, _clockSpeed) = (Mood.Critical, 0);
        Recolour(Mood.Critical, 0.12f);
        DailyChallengeMotion.Shake(Object, 12, 0.4f);
        _clock.PunchRotation(30, 0.7f, vibrato: 16, elasticity: 0.5f);
        HapticController.WordWrong();
        vignette.PlayTimeUp();
    }

    public void PlayTimeAdded(int addedSeconds)
    {
        KillTweens();
        _clockSpeed = 1;
        Recolour(Mood.TimeAdded, 0.12f);
        // The colour holds until 0.92 s and then fades for 0.5 s. The closing interval keeps the
        // sequence active during that fade, so BeginCountdown leaves it alone until 1.42 s.
        _flash = Tween.Sequence().AppendInterval(0.92f).AppendCallback(() => Recolour(Mood.Calm, 0.5f)).AppendInterval(0.5f)
            .BoundTo(WhileEnabled);
        DailyChallengeMotion.Punch(Object, 0.18f, 0.5f);
        DailyChallengeMotion.Punch(_clock, 0.3f, 0.45f);
        // Counts the added seconds up from 0, not the new total. _lastShownSecond stays as it was,
        // and the next new second given to SetTime ends the count.
        _countUp = Tween.Int(0, addedSeconds, 0.6f, WriteTime, Ease.OutCubic).BoundTo(WhileEnabled)
            .OnComplete(() => DailyChallengeMotion.Punch(_text.Object, 0.25f, 0.35f, elasticity: 0.6f));
        _burst.Play();
        HapticController.WordCorrect();
        Sound.Instance.Play(Sound.Others.Extra);
    }

    /// <summary>
    /// A last second of -1 differs from every real time, so the next SetTime writes its value even
    /// if it was shown before.
    /// </summary>
    public void ResetTimer()
    {
        KillTweens();
        (_lastShownSecond, _clockSpeed) = (-1, 1);
        Recolour(Mood.Calm, seconds: 0);
        vignette.Show(0);
    }

    /// <summary>The level is done, with time to spare.</summary>
    public void Stop()
    {
        // Speed 0 makes Update return early, which stops both the hand and the calls that keep the
        // screen awake.
        _clockSpeed = 0;
        vignette.FadeOut();
    }

    protected override void Build()
    {
        Object.Add(_ticks);
        SceneObject capsule = Object.AddChild("Capsule").Stretch();
        foreach (Mood mood in Enum.GetValues<Mood>())
            _faces[mood] = capsule.AddPainted(mood.ToString(), new BandFace(Glaze.From(ColourOf(mood)))).Stretch().Object;

        _clock = Object.AddPainted("Clock", new Dial()).At(Anchor.Start, 92).Sized(ClockSize).Object;
        _clock.KeepsDirection = true;
        // The pivot lies near one end, so the hand swings around that end and not around its
        // middle.
        _hand = _clock.AddChild("Hand").Sized(6, ClockSize * 0.36f).Pivoted(new Vector2(0.5f, 0.9f));
        _hand.Add(new Fill { Color = Tokens.Color.Ink, CornerRadius = 3 });
        _text = Object.AddLabel("Time", null, Tokens.Type.Title, Tokens.Color.White).Stretch(start: 128, end: 52);
        (_text.OutlineWidth, _text.OutlineColor) = (2, Tokens.Color.Ink);
        _burst = Object.AddChild("Burst").Sized(200, 40).Add(new Particles(Sparks.Twinkle));
    }

    protected override void Update()
    {
        // The hand stands still whenever the time does.
        if (_clockSpeed == 0 || _uiManager.IsPanelShowing)
            return;
        // At 90 degrees a second a full turn takes 4 s at speed 1 and 2 s at speed 2. The
        // remainder keeps the angle below 360.
        _hand.Rotation = (_hand.Rotation + HandDegreesPerSecond * _clockSpeed * App.Current.Time.Delta) % 360;
        App.Current.KeepAwake();
    }

    private static SKColor ColourOf(Mood mood) => mood switch
    {
        Mood.Calm => Tokens.Color.TimerCalm,
        Mood.Warning => Tokens.Color.TimerWarning,
        Mood.Critical => Tokens.Color.TimerCritical,
        _ => Tokens.Color.Turquoise,
    };

    /// <summary>
    /// 65 seconds become 1 and "05"; the seconds are padded to two digits.
    /// </summary>
    private void WriteTime(int seconds) => _text.Value = LocalizationUtils.GetLocalizedStringWithParameters(
        LocalizeStringKey.Common.TimeFormatMinuteSecond, seconds / 60, $"{seconds % 60:00}");

    private void Announce(Mood mood)
    {
        // Otherwise the flash's pending callback would later paint the calm colour over the new
        // mood.
        _flash?.Kill();
        (_mood, _clockSpeed) = (mood, mood == Mood.Critical ? 2 : 1);
        Recolour(mood, 0.35f);
        DailyChallengeMotion.Punch(Object, 0.14f, 0.4f);
        HapticController.CellLand();
    }

    private void Recolour(Mood mood, float seconds)
    {
        // The dictionary itself serves as the id of the fades, so this ends whichever face is
        // still fading in.
        Tween.KillAll(_faces);
        SceneObject face = _faces[mood];
        // The new face fades in above the old ones, which stay visible beneath it until ShowAlone
        // hides them. That also clears up faces left half faded by an interrupted change.
        face.BringToFront();
        if (seconds > 0)
            face.FadeTo(1, seconds).WithId(_faces).OnComplete(ShowAlone);
        else
            ShowAlone();

        void ShowAlone()
        {
            foreach (SceneObject other in _faces.Values)
                other.Alpha = other == face ? 1 : 0;
        }
    }

    private void Tick(bool urgent)
    {
        DailyChallengeMotion.Punch(_text.Object, urgent ? 0.28f : 0.16f, 0.32f, vibrato: 4);
        DailyChallengeMotion.Rest(_clock).PunchRotation(urgent ? 18 : 10, 0.4f, vibrato: 10, elasticity: 0.6f);
        DailyChallengeMotion.PlayTick(_ticks, urgent);
        vignette.Flash(urgent ? 0.32f : 0.18f);
        if (!urgent)
        {
            HapticController.CellLand();
            return;
        }

        // Stays at 3 until another call sets the speed, such as BeginCountdown or PlayTimeUp.
        _clockSpeed = 3;
        DailyChallengeMotion.Rest(Object);
        // A double beat of 0.4 s in all, so it is over before the next second's tick.
        Tween.Sequence()
            .Append(Object.ScaleTo(1.08f, 0.08f)).Append(Object.ScaleTo(1, 0.1f, Ease.InQuad))
            .Append(Object.ScaleTo(1.05f, 0.08f)).Append(Object.ScaleTo(1, 0.14f, Ease.InQuad)).WithTarget(Object);
        HapticController.Button();
    }

    private void KillTweens()
    {
        _countUp?.Kill();
        _flash?.Kill();
        // Killing a motion midway would leave its part enlarged or tilted, so each is also set
        // back to normal scale and rotation.
        foreach (SceneObject part in (SceneObject[])[Object, _text.Object, _clock])
            DailyChallengeMotion.Rest(part);
    }

    /// <summary>A stopwatch without its hand.</summary>
    private sealed record Dial : Painting
    {
        /// <summary>
        /// The knob begins 7 above the box, so the painting needs room beyond its edges.
        /// </summary>
        public override float Bleed => 12;

        public override void Paint(SKCanvas canvas, SKRect box)
        {
            using SKPath knob = Outline.Rounded(3).In(SKRect.Create(box.MidX - 9, box.Top - 7, 18, 12));
            using SKPath dial = Outline.Pill.In(box, inset: 3);
            canvas.Fill(knob, Tokens.Color.Gilt);
            canvas.Fill(dial, Tokens.Color.Paper);
            canvas.Stroke(dial, Tokens.Color.Gilt, 5);
            canvas.Star(box.MidX, box.MidY, 7, Tokens.Color.Ink);
        }
    }
}
