using R3;

namespace Quorvanta.Shell;

/// <summary>Opens a panel that needs a network, and says so when there is none.</summary>
public abstract class OnlinePanelButton(string viewName) : NotificationButton
{
    private IUiManager _uiManager = null!;
    private IInternetConnectivityService _connectivity = null!;

    public SceneObject? NoWifiIcon { get; init; }

    protected bool IsOnline => !_connectivity.IsOffline;

    public void Construct(IUiManager uiManager, IInternetConnectivityService connectivity) =>
        (_uiManager, _connectivity) = (uiManager, connectivity);

    public override void OnButtonClick()
    {
        base.OnButtonClick();
        if (IsOnline)
            _uiManager.ShowPanel(viewName, ShowOrder.DONT_SHOW_IF_OTHER_SHOWING, onHidden: RefreshIfShown).Forget();
        else
            _uiManager.Complain(LocalizeStringKey.Alert.UnavailableNetworkAlert);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        _connectivity.Status.Subscribe(_ => RefreshIfShown()).RegisterTo(WhileEnabled);
    }

    /// <summary>Brings the badge up to date: when the button appears, the network changes or the panel has closed.</summary>
    protected abstract void RefreshSigns();

    private void RefreshIfShown()
    {
        if (!IsActiveAndEnabled)
            return;
        NoWifiIcon?.SetActive(!IsOnline);
        RefreshSigns();
    }
}
