namespace Quorvanta.Game.Challenge.Rules;

public sealed class MonthlyChallengeChallengeLauncher(IUiManager uiManager)
{
    public void Launch(MonthlyChallengeAttemptContext context)
    {
        MonthlyChallengeRuntimeContext.SetActiveAttempt(context);
        OpenAsync().Forget();
    }

    private async Task OpenAsync()
    {
        if (await uiManager.GetView(ViewNames.DailyChallenge) is not null)
        {
            await uiManager.OpenAsync(ViewNames.DailyChallenge);
            return;
        }

        // No screen could end the attempt. No longer running, it is closed by the calendar, and its day can be started again.
        MonthlyChallengeRuntimeContext.Clear();
        await uiManager.LeaveFor(ViewNames.DailyStreak);
        uiManager.Complain(LocalizeStringKey.Alert.GeneralProblemAlert);
    }
}
