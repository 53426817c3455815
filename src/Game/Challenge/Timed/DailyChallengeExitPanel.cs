/*
 * Asks whether to leave the running attempt, and either hides itself so that play goes on, or ends
 * the attempt and returns to the calendar view.
 */
using Quorvanta.Game.Challenge.Widgets;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>The view "DailyChallengeExit": leave the running attempt, or go on?</summary>
public sealed class DailyChallengeExitPanel : Component
{
    private const string Popup = "monthly_challenge_exit";

    private IUiManager _uiManager = null!;
    private ChallengeExit _exit = null!;

    public void Construct(IUiManager uiManager, ChallengeExit exit) => (_uiManager, _exit) = (uiManager, exit);

    protected override void Build()
    {
        Panel panel = Object.AddPanel("CHALLENGE/EXIT/TITLE");
        // The panel's own close handler is replaced, so that the cross counts and is tracked as
        // the answer "continue".
        panel.CloseButton.Button.ClearHandlers();
        panel.CloseButton.Button.AddHandler(ContinueButtonClicked);

        SceneObject column = panel.Content;
        column.AddShowpiece("hourglass", 240);
        column.AddParagraph("Warning", null).Localize(() => string.Join(
            ' ', LocalizationUtils.GetLocalizedString(LocalizeStringKey.Menu.DailyChallengeLeaveNotCompletedDescription),
            LocalizationUtils.GetLocalizedString("CHALLENGE/EXIT/STARS")));
        column.AddButton("Continue", LocalizeStringKey.Common.Continue, ButtonLook.Primary, Icons.Play, onTapped: ContinueButtonClicked);
        column.AddButton("Exit", LocalizeStringKey.Common.Exit, ButtonLook.Quiet, onTapped: ExitButtonClicked);
    }

    private void ContinueButtonClicked()
    {
        ChallengeAnalytics.TrackAnswer(Popup, "continue");
        Object.Get<UiView>().Hide();
    }

    private void ExitButtonClicked()
    {
        // Turned off first, so that a second tap cannot track the answer or end the attempt again.
        Object.Interactable = false;
        ChallengeAnalytics.TrackAnswer(Popup, "exit");
        // Ended before leaving, because DailyChallengeController, when disabled with its attempt
        // still active, only clears it and leaves the closing to the service.
        _exit.EndRunningAttempt();
        _uiManager.LeaveFor(ViewNames.DailyStreak).Forget();
    }
}
