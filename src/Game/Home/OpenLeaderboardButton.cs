/*
 * Marks the leaderboard button while the weekly challenge reward is above zero, checking again
 * whenever it changes.
 */
using R3;

namespace Quorvanta.Game.Home;

public sealed class OpenLeaderboardButton() : OnlinePanelButton(ViewNames.Leaderboard)
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        Prefs.WeeklyChallengeRewardProperty.Subscribe(_ => RefreshSigns()).RegisterTo(WhileEnabled);
    }

    protected override void RefreshSigns() => SetAttention(Prefs.WeeklyChallengeReward > 0);
}
