/*
 * Calls attention to the leaderboard button while the weekly challenge reward is above zero,
 * following changes of that value while enabled.
 */
using Quorvanta.Game.PlayerData;
using R3;

namespace Quorvanta.Game.Shell;

public sealed class OpenLeaderboardButton() : OnlinePanelButton("Leaderboard")
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        Prefs.WeeklyChallengeRewardProperty.Subscribe(_ => RefreshSigns()).RegisterTo(WhileEnabled);
    }

    protected override void RefreshSigns() => SetAttention(Prefs.WeeklyChallengeReward > 0);
}
