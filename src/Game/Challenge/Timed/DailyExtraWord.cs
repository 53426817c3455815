using System.Globalization;
using Quorvanta.Game.Challenge.Widgets;
using Quorvanta.Game.Play.Extras;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>
/// The challenge's extra words. They are kept by the date on which they were found, so that a retry does not score them again.
/// </summary>
public sealed class DailyExtraWord(FaceButton star) : BaseExtraWord(star)
{
    private static string Today => TimeController.GetCurrentTime(DateTimeKind.Utc).Date.ToString(CultureInfo.InvariantCulture);

    protected override IEnumerable<string> LoadExtraWords() => Prefs.GetExtraWordsOfDailyChallenge(Today);

    protected override void StoreNewExtraWord() => Prefs.SetExtraWordsOfDailyChallenge(Today, ExtraWords);

    protected override void UpdateUi() => DailyChallengeMotion.Punch(Star.Object, 0.15f, 0.35f);
}
