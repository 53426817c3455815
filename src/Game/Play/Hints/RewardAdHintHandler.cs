using System.Globalization;
using Quorvanta.Game.Ads;

namespace Quorvanta.Game.Play.Hints;

/// <summary>Decides when a player who is short of coins is offered a letter for watching an ad.</summary>
public sealed class RewardAdHintHandler : Component
{
    private const string DateFormat = "yyyy/M/d";

    private IUiManager _uiManager = null!;
    private AdManager _adManager = null!;
    private GameplaySession _session = null!;
    private RewardedHintConfig _config = null!;
    private float _timeFromLastHintAppear;

    private static DateTime Today => TimeController.GetCurrentTime(DateTimeKind.Utc).Date;

    private bool IsLevelReached => GameState.CurrentLevel + 1 >= _config.LevelToShow;

    private bool MayOffer => IsLevelReached && _config.IsRewardedHintEnabled
        && (Prefs.IsDeveloper || Prefs.NumberOfRvHintsUsedToday < _config.NumberOfHintsPerDay)
        && Math.Abs(GameState.CurrentLevel - Prefs.LastLevelUseRvHint) >= _config.MinLevelsInterval
        && Prefs.Coins < _config.MinRequiredCoins;

    public static void CountRewardedHint()
    {
        Prefs.LastLevelUseRvHint = GameState.CurrentLevel;
        NoteDay(Today);
        Prefs.NumberOfRvHintsUsedToday++;
    }

    public void Construct(IUiManager uiManager, AdManager adManager, GameplaySession session) =>
        (_uiManager, _adManager, _session) = (uiManager, adManager, session);

    // The day's count is checked at every level, since the screen may be kept across midnight. The wait goes on from level to level:
    // most take less time than it does.
    protected override void OnEnabled()
    {
        _config = RemoteConfigController.Instance.RewardedHintConfig;
        if (!IsLevelReached)
            return;
        if (!DateTime.TryParseExact(Prefs.LastTimeUseRvHint, DateFormat, CultureInfo.InvariantCulture, default, out DateTime last))
            NoteDay(Today);
        else if (Today > StoredMoment.Read(last, Today, NoteDay))
            Prefs.NumberOfRvHintsUsedToday = Prefs.LastLevelUseRvHint = 0;
    }

    protected override void Update()
    {
        // One offer at a time is enough.
        float wait = Math.Max(_config.TimeBetweenHints, RewardAdHintBtn.SecondsToExpire);
        if (!MayOffer || (_timeFromLastHintAppear += App.Current.Time.Delta) <= wait)
            return;

        // Behind a panel the offer would run out unseen, and its lesson would cover that panel. A solved grid has no letter to offer.
        if (_uiManager.IsPanelShowing || _session.MainWordRegion is not { IsLoaded: true } grid || !_adManager.RewardAdIsReady())
            return;
        _timeFromLastHintAppear = 0;
        grid.TurnALetterToRewardAdButtonHint();
    }

    private static void NoteDay(DateTime day) => Prefs.LastTimeUseRvHint = day.ToString(DateFormat, CultureInfo.InvariantCulture);
}
