/*
 * Gives the challenge tests a prepared player and short helpers for moving through the game. A
 * derived test calls Start first, which sets the preferences, launches the headless game and fixes
 * the coin balance that Gained is measured from. State is read anew from the running service on
 * each use, while GivePast and EditMonth write to the saved record directly. The waiting helpers
 * let game time pass, which matters to tests that watch the clock.
 */
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Challenge.Rules.Saving;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Play;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Challenge;

/// <summary>A player at level 33, on the home screen. Unless told otherwise it is noon on 15 July 2026, which is 24 Tir 1405.</summary>
public abstract class ChallengeRig(bool scriptsAds = true) : IDisposable
{
    private readonly TestMachine _machine = scriptsAds ? new TestMachine().ScriptAds() : new TestMachine();
    private int _startCoins;

    /// <summary>
    /// Null until Start has run; the members that read it, Dispose included, rely on that.
    /// </summary>
    protected HeadlessGame Game { get; private set; } = null!;

    protected IMonthlyChallengeService Service => Game.Get<IMonthlyChallengeService>();

    protected IUiManager Ui => Game.Get<IUiManager>();

    /// <summary>
    /// Asked for anew each time, so it follows the game into a new month or through a restart.
    /// </summary>
    protected MonthlyChallengePanelModel Month => Service.GetPanelModel(0);

    /// <summary>The live rules, for a test to bend.</summary>
    protected MonthlyChallengeTrackConfig Track => Month.TrackConfig;

    protected int Gained => CurrencyController.GetBalance() - _startCoins;

    protected string Clock => Game.TextIn("DailyChallenge/Timer");

    /// <summary>
    /// Evaluated lazily against the rows shown at that moment, so First() gives the next unfound
    /// word after each swipe. Answers are folded to match the form the rows keep.
    /// </summary>
    protected IEnumerable<string> MissingWords => Game.Level.AnswerWords.Where(word =>
        !Game.Get<GameplaySession>().WordRegion!.Lines.Any(row => row.IsShown && row.NormalizedAnswer == LevelInPlay.Fold(word)));

    public void Dispose()
    {
        Game.Dispose();
        _machine.Dispose();
        GC.SuppressFinalize(this);
    }

    protected void Start(string language = "English", int levelNumber = 33, bool seenTutorials = true, int coins = 500)
    {
        _machine.PointsAtChallenge = !seenTutorials;
        _machine.Prepare = _ =>
        {
            Prefs.Language = Prefs.CurrentLanguage = language;
            Prefs.FirstAskLanguage = true;
            Prefs.SetPlayedGame();
            // Stored levels are one lower than the number given: 33 is saved as 32.
            Prefs.UnlockedLevel = Prefs.LastPlayedLevel = levelNumber - 1;
            Prefs.SeenDailyChallengeStreakTutorial = Prefs.SeenDailyChallengeGameplayTutorial = seenTutorials;
            // These tutorials are marked as seen whatever seenTutorials says; that flag governs
            // only the challenge's own.
            Array.ForEach(Enum.GetNames<Phase>(), phase => Prefs.SetSeenTutorial(phase));
        };
        Game = HeadlessGame.Start(_machine);
        Game.Advance(2);
        // Sets balance and baseline together, after the start, so Gained begins at zero.
        CurrencyController.RestoreBalanceFromServer(_startCoins = coins);
    }

    /// <summary>Before the start. The game's own clips play then.</summary>
    protected void SellOutAdNetworks() => _machine.Settings.With("Ads.TapsellPlus.SoldOut", "true").With("Ads.Adivery.SoldOut", "true");

    protected void SetTime(string utc) => _machine.Clock.SetUtcNow(DateTimeOffset.Parse($"{utc}Z"));

    /// <summary>Stars that were earned and paid earlier in this month.</summary>
    protected void GivePast(params (int Day, int Stars)[] days) => EditMonth(month => month.Days.AddRange(days.Select(day =>
        new MonthlyChallengeDaySaveData
        {
            Day = day.Day,
            Stars = day.Stars,
            StarsRewarded = day.Stars,
            Status = day.Stars == 3 ? MonthlyChallengeStoredDayStatus.Completed : MonthlyChallengeStoredDayStatus.NotStarted,
        })));

    /// <summary>
    /// The month must already be in the saved record. GivePast only appends days, so it should be
    /// given days that have no entry yet.
    /// </summary>
    protected void EditMonth(Action<MonthlyChallengeMonthSaveData> edit)
    {
        MonthlyChallengePanelModel month = Month;
        MonthlyChallengeSaveData record = PlayerPrefsMonthlyChallengeRepository.Load();
        edit(record.FindMonth(month.TrackId, month.CalendarId, month.CalendarYear, month.CalendarMonth)!);
        PlayerPrefsMonthlyChallengeRepository.Save(record);
    }

    protected void OpenCalendar()
    {
        Game.Tap("Home/Challenge");
        AwaitCalendar();
    }

    protected void AwaitCalendar()
    {
        Game.WaitFor("DailyStreak/Sheet");
        Game.Advance(0.8);
    }

    protected void PlayToday()
    {
        OpenCalendar();
        Game.Tap("DailyStreak/Start");
        AwaitPlay();
    }

    protected void AwaitPlay()
    {
        // On a retry the challenge is already the main view, so the finish panel must be gone as
        // well before play counts as begun.
        Game.AdvanceUntil(() => Ui.CurrentMain == ViewNames.DailyChallenge && !Ui.IsPanelOpen(ViewNames.DailyChallengeFinish));
        Game.Advance(0.7);
    }

    protected void FindWordsFor(int stars)
    {
        int day = Service.GetActiveAttempt()!.Day;
        // Swipes nothing if the day already has that many stars, so a replay must aim higher than
        // the last result. An attempt must be active.
        while (Month.Days[day - 1].Stars < stars)
            Game.Swipe(MissingWords.First());
    }

    /// <summary>Waits until it can be clicked.</summary>
    protected void Click(string what, double mostSeconds = 30)
    {
        Game.AdvanceUntil(() => Game.CanTap(what), mostSeconds, awaited: what);
        // The extra 0.4 seconds also run on the game's clock; tests that count seconds tap
        // directly.
        Game.Advance(0.4);
        Game.Tap(what);
    }

    /// <summary>
    /// One entry per event in the order sent; an event without the property gives an empty text, so
    /// positions still match.
    /// </summary>
    protected string[] Reported(string eventName, string property) =>
        [.. Game.Events.Where(sent => sent.Name == eventName).Select(sent => $"{sent.Properties.GetValueOrDefault(property)}")];
}
