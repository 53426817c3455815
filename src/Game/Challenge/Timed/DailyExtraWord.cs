using System.Globalization;
using Quorvanta.Game.Challenge.Widgets;
using Quorvanta.Game.Play.Extras;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>
/// The challenge's extra words. They are kept by the date on which they were found, so that a retry does not score them again, and
/// by the day in play where that is another one.
/// </summary>
public sealed class DailyExtraWord(FaceButton star) : BaseExtraWord(star)
{
    private static string Key
    {
        get
        {
            DateTime today = TimeController.GetCurrentTime(DateTimeKind.Utc).Date;
            return MonthlyChallengeRuntimeContext.TryGetSelectedGregorianDate(out DateTime day) && day != today
                ? string.Create(CultureInfo.InvariantCulture, $"{today} {day}")
                : today.ToString(CultureInfo.InvariantCulture);
        }
    }

    protected override IEnumerable<string> LoadExtraWords() => Prefs.GetExtraWordsOfDailyChallenge(Key);

    protected override void StoreNewExtraWord() => Prefs.SetExtraWordsOfDailyChallenge(Key, ExtraWords);

    protected override void UpdateUi() => DailyChallengeMotion.Punch(Star.Object, 0.15f, 0.35f);
}
