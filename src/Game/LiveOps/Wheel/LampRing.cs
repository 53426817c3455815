/*
 * Lights sixteen lamps in a ring, either as a running light or blinking together. Update moves the
 * light whenever _nextStepAt is reached; BeginChase restarts it, at a steady pace or slowing down
 * over a spin. BlinkAsync stops the chase and leaves the lamps dark until BeginChase runs again,
 * through ChaseSlowingDown or the next enabling.
 */
namespace Quorvanta.Game.LiveOps.Wheel;

/// <summary>The lamps on the wheel's rim. One pattern runs at a time; until it is told otherwise, a single light strolls round.</summary>
internal sealed class LampRing(float radius) : Component
{
    private const int Count = 16;
    private const float LampSize = 64;
    private const float IdleStepDuration = 0.18f;
    private const float SpinMinStepDuration = 0.035f;
    private const float SpinMaxStepDuration = 0.11f;
    private const int FinishBlinkCycles = 3;
    private const float FinishBlinkDuration = 0.12f;

    private readonly List<(Image Off, Image On)> _lamps = [];
    /// <summary>
    /// Null means the idle stroll; otherwise the length of the spin over which the steps grow
    /// longer.
    /// </summary>
    private float? _spinSeconds;
    private bool _isChasing;
    private int _next;
    private double _chaseBegan;
    private double _nextStepAt;

    public void ChaseSlowingDown(float seconds) => BeginChase(seconds);

    public async Task BlinkAsync(CancellationToken cancel)
    {
        // Stops Update from lighting single lamps in between the blinks.
        _isChasing = false;
        // The bound is inclusive, so there are four flashes, and no pause after the last: 4 * 0.12
        // + 3 * 0.084 = 0.732 s.
        for (int cycle = 0; cycle <= FinishBlinkCycles; cycle++)
        {
            LightAll(true);
            await Wait.Seconds(FinishBlinkDuration, cancel);
            LightAll(false);
            if (cycle < FinishBlinkCycles)
                await Wait.Seconds(0.7f * FinishBlinkDuration, cancel);
        }
    }

    protected override void Build()
    {
        for (int i = 0; i < Count; i++)
        {
            (float sin, float cos) = MathF.SinCos(MathF.Tau * (i + 0.5f) / Count);
            // Half a step off the top: the first lamp sits at 11.25 degrees clockwise, the next at
            // 33.75.
            SceneObject lamp = Object.AddChild("Lamp").At(Anchor.Centre, sin * radius, -cos * radius);
            _lamps.Add((lamp.AddPicture("lamp-off", LampSize), lamp.AddPicture("lamp-on", LampSize)));
        }

        LightAll(false);
    }

    protected override void OnEnabled() => BeginChase(spinSeconds: null);

    protected override void Update()
    {
        double now = App.Current.Time.Now;
        if (!_isChasing || now < _nextStepAt)
            return;

        LightAll(false);
        Light(_next, true);
        _next = (_next + 1) % Count;
        // Halfway through a 7 s spin a step takes 0.0725 s. The clamp holds it at 0.11 s once the
        // spin's time is over.
        float step = _spinSeconds is { } seconds
            ? float.Lerp(SpinMinStepDuration, SpinMaxStepDuration, Math.Clamp((float)(now - _chaseBegan) / seconds, 0, 1))
            : IdleStepDuration;

        // From when the step was due, so that the pace does not depend on the frame rate.
        _nextStepAt = Math.Max(_nextStepAt + step, now);
    }

    private void BeginChase(float? spinSeconds)
    {
        (_spinSeconds, _isChasing, _next) = (spinSeconds, true, 0);
        // Due at once, so the first lamp lights in the next Update.
        _chaseBegan = _nextStepAt = App.Current.Time.Now;
    }

    private void LightAll(bool isOn)
    {
        for (int i = 0; i < Count; i++)
            Light(i, isOn);
    }

    // Both pictures stay baked; only their alpha changes.
    private void Light(int index, bool isOn) => (_lamps[index].On.Object.Alpha, _lamps[index].Off.Object.Alpha) = isOn ? (1, 0) : (0, 1);
}
