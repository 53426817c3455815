/*
 * Shows the main view for a given scene when clicked while enabled, or through its key; Construct
 * must supply the UI manager before either.
 */
namespace Quorvanta.Shell;

public sealed class ButtonGotoMain(string sceneName) : MyButton, IKeyTarget
{
    private IUiManager _uiManager = null!;

    /// <summary>A key that presses the button while no panel is open.</summary>
    public Key? KeyCode { get; init; }

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public override void OnButtonClick()
    {
        base.OnButtonClick();
        if (Enabled)
            _uiManager.ShowMain(sceneName).Forget();
    }

    /// <summary>
    /// The key goes through the Button's click, not straight to ShowMain.
    /// </summary>
    public bool OnKey(KeyPress press)
    {
        if (press.Key != KeyCode || _uiManager.IsPanelShowing)
            return false;
        Object.Get<Button>().Click();
        return true;
    }
}
