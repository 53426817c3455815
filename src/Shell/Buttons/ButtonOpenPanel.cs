namespace Quorvanta.Shell;

public class ButtonOpenPanel(string viewName) : MyButton
{
    private IUiManager _uiManager = null!;

    public ShowOrder ShowOrder { get; init; } = ShowOrder.OVERRIDE_CURRENT;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public override void OnButtonClick()
    {
        base.OnButtonClick();
        _uiManager.ShowPanel(viewName, ShowOrder).Forget();
    }
}
