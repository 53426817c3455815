/*
 * Opens the chapter view on a click, and at each enabling sets its attention sign by whether a
 * season reward is due.
 */
namespace Quorvanta.Game.Home;

public sealed class OpenChapterButton : NotificationButton
{
    private IUiManager _uiManager = null!;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public override void OnButtonClick()
    {
        base.OnButtonClick();
        _uiManager.OpenAsync(ViewNames.Chapter).Forget();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SetAttention(Prefs.ShouldHaveSeasonReward);
    }
}
