/*
 * Plays the calendar's opening as one cancellable sequence. Play starts PlayAsync, which sends the
 * entrance wave over the sheet, lets RevealAsync land the stars of a play that has just ended, and
 * then offers each pending milestone through CelebrateAsync. Disabling the component cancels the
 * sequence at its next wait or check. Until the bar has caught up, PendingStarGain holds the
 * difference between what the month has and what the track shows.
 */
using Quorvanta.Game.Challenge.Widgets;
using Quorvanta.Game.Rewards;

namespace Quorvanta.Game.Challenge.CalendarScreen;

/// <summary>
/// What the calendar plays when it opens. After a play it shows the month as it was before: then the day's new stars land, the bar
/// counts up, and the prizes that are due open in turn.
/// </summary>
public sealed class CalendarCelebration(MonthSheet sheet, MilestoneTrack track, DayEntryButton start) : Component
{
    private IMonthlyChallengeService _service = null!;
    private IUiManager _uiManager = null!;

    /// <summary>Stars that the month has, but the bar does not show yet.</summary>
    public int PendingStarGain { get; private set; }

    public void Construct(IMonthlyChallengeService service, IUiManager uiManager) => (_service, _uiManager) = (service, uiManager);

    /// <param name="refresh">Runs once prizes have been claimed.</param>
    public void Play(MonthlyChallengePanelModel month, MonthlyChallengeAttemptContext? finished, Action refresh) =>
        RunWhileEnabled(disabled => PlayAsync(month, finished, refresh, disabled));

    /// <summary>
    /// A cancelled sequence does not reach its own reset, so the gain is cleared here.
    /// </summary>
    protected override void OnDisabled() => PendingStarGain = 0;

    private async Task PlayAsync(
        MonthlyChallengePanelModel month, MonthlyChallengeAttemptContext? finished, Action refresh, CancellationToken disabled)
    {
        // Without a finished play the left side is all nulls and does not match, which is why
        // finished can be used below without a null test.
        bool isOfThisMonth = (finished?.CalendarId, finished?.CalendarYear, finished?.CalendarMonth)
            == (month.CalendarId, month.CalendarYear, month.CalendarMonth);
        // Only a better result counts: 1 star before and 3 now is a gain, while a replay that
        // leaves the day at 3 gives null and skips the reveal.
        MonthlyChallengeDayPresentation? gained =
            month.Days.FirstOrDefault(day => isOfThisMonth && day.Day == finished!.Day && day.Stars > finished.StarsBefore);
        // The gained day is left out of the wave because RevealAsync animates its cell.
        sheet.PlayEntranceWave(spared: gained?.Day);
        if (gained is not null)
            await RevealAsync(month, gained, finished!.StarsBefore, disabled);

        await Wait.Seconds(0.35, disabled);
        // Asked for only after the reveal, so the prizes come after the stars that earned them.
        IReadOnlyList<MonthlyChallengeRewardMilestoneConfig> pending = _service.GetPendingMilestones();
        foreach (MonthlyChallengeRewardMilestoneConfig milestone in pending)
        {
            if (!await CelebrateAsync(month, milestone, disabled))
                break;
        }

        // Depends on what was pending, not on what was taken, so it also runs when the player
        // declined the first prize.
        if (pending.Count > 0)
            refresh();
    }

    private async Task RevealAsync(
        MonthlyChallengePanelModel month, MonthlyChallengeDayPresentation day, int starsBefore, CancellationToken disabled)
    {
        // If the day went from 1 star to 3 and the month now has 40, the gain is 2, and the bar
        // starts at 38 and later counts up to 40.
        PendingStarGain = day.Stars - starsBefore;
        track.Show(month, month.StarCount - PendingStarGain);
        // When another day is selected, its cell holds back its selection until the stars have
        // landed. If the played day is the selected one, there is nothing to hold.
        MonthlyChallengeDayItemView? held = day.IsSelected ? null : sheet.CellOf(month.SelectedDay.Day);
        held?.HoldSelection();
        await sheet.CellOf(day.Day).RevealAsync(starsBefore);

        // The cell's animation takes no token, so a calendar closed meanwhile is noticed only
        // here.
        disabled.ThrowIfCancellationRequested();
        // The button's breathing rests until the punch below has ended and starts it again.
        start.Breathe.Stop();
        await Wait.RealSeconds(0.2, disabled);

        // The player may have picked another day meanwhile.
        if (held is { Day.IsSelected: true })
            held.PlaySelectReveal();
        _ = DailyChallengeMotion.Punch(start.Object, 0.08f, 0.35f).OnComplete(start.Breathe.Play);
        await Wait.RealSeconds(0.4, disabled);
        await track.CountUpAsync(month.StarCount);
        PendingStarGain = 0;
    }

    /// <summary>Answers whether the player took the prize. One that was not taken waits for the next visit.</summary>
    private async Task<bool> CelebrateAsync(
        MonthlyChallengePanelModel month, MonthlyChallengeRewardMilestoneConfig milestone, CancellationToken disabled)
    {
        // Without a view the prize counts as not taken, which also ends the loop in PlayAsync.
        if (await _uiManager.GetView(ViewNames.Prize) is not { } popup)
            return false;

        disabled.ThrowIfCancellationRequested();
        string id = milestone.MilestoneId;
        // The count shown for this month comes first; the milestone's own is used when the month
        // does not list it.
        int stars = month.Rewards.FirstOrDefault(reward => reward.MilestoneId == id)?.RequiredStars ?? milestone.RequiredStars;
        bool isTaken = false;
        // Two separate callbacks: beforeRewardPresentation claims the milestone from the service,
        // while claimReward only sets the flag that the wait below looks at.
        popup.Object.Get<ClaimRewardPanel>().InitializeGrantedReward(
            milestone.RewardAmount,
            LocalizationUtils.GetLocalizedStringWithParameters(LocalizeStringKey.Menu.MonthlyMilestoneTitle, stars),
            LocalizationUtils.GetLocalizedStringWithParameters(LocalizeStringKey.Menu.MonthlyMilestoneSubtitle, month.StarCount),
            claimReward: () => isTaken = true, MilestoneTrack.RankOf(month, id), revealImmediately: true,
            beforeRewardPresentation: () => _service.ClaimPendingMilestone(id));
        await _uiManager.ShowPanel(popup.ViewName, ShowOrder.OVERRIDE_CURRENT);
        // Closing the panel without taking the prize ends the wait too, with isTaken still false.
        await Wait.Until(() => isTaken || !_uiManager.IsPanelShowing, disabled);
        if (!isTaken)
            return false;

        // With the pause after the haptic, about a second passes before the next prize opens, and
        // the track marks this one in between.
        await Wait.Seconds(0.55, disabled);
        track.PlayClaimed(id);
        HapticController.WordCorrect();
        await Wait.Seconds(0.45, disabled);
        return true;
    }
}
