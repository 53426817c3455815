using System.Globalization;

namespace Quorvanta.Shell.Look;

/// <summary>Writes the time left until an instant into a text, once a second. It stops when it is disabled.</summary>
public sealed class CountdownTimer : Component
{
    // A wait that ends a hair early would show the same second twice.
    private const double TickMargin = 0.002;

    private int _countdown;
    private TimeSpan _shown;
    private DateTime? _startsWhenEnabled;

    public required Text TimerText { get; init; }

    /// <summary>Runs once the instant is reached, and never within the call that started the countdown.</summary>
    public Action? OnTimerFinished { get; set; }

    /// <summary>Days and hours from a day upwards, a clock's reading below.</summary>
    public static string Format(TimeSpan left) => left.Days >= 1
        ? LocalizationUtils.GetLocalizedStringWithParameters(LocalizeStringKey.Common.TimeFormatDayHour, left.Days, left.Hours)
        : LocalizationUtils.GetLocalizedStringWithParameters(
            LocalizeStringKey.Common.TimeFormatDayHourSecond, TwoDigits(left.Hours), TwoDigits(left.Minutes), TwoDigits(left.Seconds));

    /// <summary>Replaces a running countdown; ignored while the timer is hidden. A time that is not UTC is local time.</summary>
    public void StartCountdown(DateTime finishTime)
    {
        // An owner that starts it while being enabled is a step ahead of the timer itself.
        if (IsActiveAndEnabled)
            RunWhileEnabled(disabled => CountAsync(finishTime, ++_countdown, disabled));
        else if (Enabled && Object.ActiveInHierarchy)
            _startsWhenEnabled = finishTime;
    }

    /// <inheritdoc cref="StartCountdown"/>
    public void StartCountdownWithDayFormat(DateTime finishTime) => StartCountdown(finishTime);

    protected override void OnEnabled()
    {
        if (_startsWhenEnabled is { } finishTime)
            StartCountdown(finishTime);
        _startsWhenEnabled = null;
    }

    private static string TwoDigits(int number) => number.ToString("D2", CultureInfo.InvariantCulture);

    private async Task CountAsync(DateTime finishTime, int countdown, CancellationToken disabled)
    {
        TimeSpan left = Left();
        do
        {
            if (left > TimeSpan.Zero)
            {
                _shown = left;
                TimerText.Localize(() => Format(_shown));
            }

            // Real seconds, and the clock read anew: neither a minimised window nor a sleeping laptop slows it.
            await Wait.RealSeconds(Math.Max(0, left.TotalSeconds) % 1 + TickMargin, disabled);
            if (countdown != _countdown)
                return;
            left = Left();
        }
        while (left > TimeSpan.Zero);

        OnTimerFinished?.Invoke();

        TimeSpan Left() => finishTime - TimeController.GetCurrentTime(finishTime.Kind);
    }
}
