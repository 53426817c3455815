/*
 * Opens the named panel on a click without waiting for it to finish; Construct must have supplied
 * the manager first.
 */
namespace Quorvanta.Shell;

public class ButtonOpenPanel(string viewName) : MyButton
{
    public ShowOrder ShowOrder { get; init; } = ShowOrder.OVERRIDE_CURRENT;

    protected IUiManager UiManager { get; private set; } = null!;

    public void Construct(IUiManager uiManager) => UiManager = uiManager;

    public override void OnButtonClick()
    {
        base.OnButtonClick();
        UiManager.ShowPanel(viewName, ShowOrder).Forget();
    }
}
