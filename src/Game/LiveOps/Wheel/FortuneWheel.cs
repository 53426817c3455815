/*
 * Draws the wheel from stacked pictures and plays a WheelTurn on it. TurnAsync drives the disc,
 * the pointer and the lamps together, and CelebrateAsync follows once the disc has stopped. The
 * turn decides the sector beforehand, so the motion merely shows a result that PrizeOf can already
 * tell. OnEnabled puts disc and pointer back to their start.
 */
namespace Quorvanta.Game.LiveOps.Wheel;

/// <summary>The wheel on its stand, and how it moves. It is the same in every language: never mirrored.</summary>
internal sealed class FortuneWheel(IReadOnlyList<int> prizes) : Component
{
    private const float Diameter = 900;
    private const float FlickDegrees = 25;
    private const float QuietLastSeconds = 1;
    private const double LeastSecondsBetweenTicks = 1.0 / 12;

    private WheelDisc _disc = null!;
    private SceneObject _pointer = null!;
    private LampRing _lamps = null!;
    private Particles _sparks = null!;
    private int _flicks;
    private double _tickedAt = double.NegativeInfinity;

    /// <summary>
    /// WheelTurn.Sector runs from 0 to 7, so the list needs at least eight prizes.
    /// </summary>
    public int PrizeOf(int sector) => prizes[sector];

    public async Task TurnAsync(WheelTurn turn, CancellationToken cancel)
    {
        _lamps.ChaseSlowingDown(turn.Seconds);
        bool isFlicking = true;
        // The pointer settles during the last second: a turn of 3000 degrees lasts 7 s, so
        // flicking ends after 6. The flag has to fall first, or Flick would overwrite the
        // pointer's way back to 0.
        _ = Tween.After(turn.Seconds - QuietLastSeconds, () =>
        {
            isFlicking = false;
            _pointer.RotateTo(0, seconds: 0.2f).BoundTo(cancel);
        }).BoundTo(cancel);

        await Tween.Float(0, turn.Degrees, turn.Seconds, degrees =>
        {
            ShowTurned(degrees);
            if (isFlicking)
                Flick(degrees);
        }, Ease.OutQuart).BoundTo(cancel);
    }

    /// <summary>Plays sparks and blinking lamps, for long enough to see where the wheel has stopped.</summary>
    public Task CelebrateAsync(CancellationToken cancel)
    {
        _sparks.Play();
        Sound.Instance.Play(Sound.Others.Star);
        return _lamps.BlinkAsync(cancel);
    }

    protected override void Build()
    {
        Object.Sized(Diameter).KeepsDirection = true;
        Object.AddLargePicture("fortune-stand", Diameter, 560).At(Anchor.Centre, 0, 448);
        _disc = Object.AddChild("Disc").Sized(Diameter).Add(new WheelDisc(prizes));
        Object.AddLargePicture("fortune-rim", Diameter);
        _lamps = Object.AddChild("Lamps").Add(new LampRing(radius: 419));
        Object.AddLargePicture("fortune-hub", 240);

        // The pointer's pivot is the jewel in its picture.
        _pointer = Object.AddLargePicture("fortune-pointer", 140, 180).Pivoted(new Vector2(0.5f, 0.33f)).At(Anchor.Centre, 0, -456).Object;
        _sparks = Object.AddChild("Sparks").Sized(60).At(Anchor.Centre, 0, -456)
            .Add(new Particles(Sparks.Twinkle with { Burst = 26, Direction = new Spread(-100, 100) }));
    }

    protected override void OnEnabled()
    {
        ShowTurned(0);
        (_pointer.Rotation, _flicks) = (0, 0);
    }

    /// <summary>
    /// At 0 degrees AngleAfter gives 22.5, so the wheel starts with the middle of its first sector
    /// under the pointer.
    /// </summary>
    private void ShowTurned(float degrees) => _disc.Angle = -WheelTurn.AngleAfter(degrees);

    private void Flick(float degrees)
    {
        // The rim drags the pointer's tip along and lets it snap back.
        _pointer.Rotation = -(degrees % FlickDegrees);
        int flicks = (int)(degrees / FlickDegrees);
        double now = App.Current.Time.Now;
        // A fast wheel passes more flicks than the ear can use, so ticks are at least 1/12 s
        // apart.
        if (flicks != _flicks && now - _tickedAt >= LeastSecondsBetweenTicks)
        {
            _tickedAt = now;
            Sound.Instance.Play(Sound.Others.Tick);
        }

        // Stored even when the tick was left out, so that it is not made up for later.
        _flicks = flicks;
    }
}
