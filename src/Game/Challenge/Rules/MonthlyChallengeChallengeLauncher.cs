namespace Quorvanta.Game.Challenge.Rules;

public sealed class MonthlyChallengeChallengeLauncher(IUiManager uiManager)
{
    public void Launch(MonthlyChallengeAttemptContext context)
    {
        MonthlyChallengeRuntimeContext.SetActiveAttempt(context);
        uiManager.OpenAsync(ViewNames.DailyChallenge).Forget();
    }
}
