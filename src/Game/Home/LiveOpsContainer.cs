using Quorvanta.Game.Economy.Store;
using Quorvanta.Game.LiveOps;
using Quorvanta.Game.LiveOps.Wheel;

namespace Quorvanta.Game.Home;

/// <summary>The live offers on both sides of the pavilion. It also tells the flow director which offers and which gift wait.</summary>
public sealed class LiveOpsContainer : Component
{
    private readonly Dictionary<string, LiveOpsButton> _liveOpsButtons = [];
    private IFlowSetter _flowSetter = null!;
    private IFreeBundleClaimService _freeBundleClaimService = null!;
    private WheelPrize _wheelPrize = null!;
    private SceneObject _startColumn = null!;
    private SceneObject _endColumn = null!;
    private bool _firstOpen = true;

    public void Construct(IFlowSetter flowSetter, IFreeBundleClaimService freeBundleClaimService, WheelPrize wheelPrize) =>
        (_flowSetter, _freeBundleClaimService, _wheelPrize) = (flowSetter, freeBundleClaimService, wheelPrize);

    /// <summary>Called at every visit to the home screen, just before the flow director chooses its prompt.</summary>
    public void Initialize()
    {
        // Something is owed here only if the process died while the wheel turned.
        if (_firstOpen)
            _wheelPrize.PayNormal();

        RemoteConfigController config = RemoteConfigController.Instance;
        List<LiveOpsModel> active = LiveOpsRules.Choose(config, Prefs.CompletedLevel);
        Prefs.CompletedLevel = false;
        ShowButtons(active);

        _flowSetter.ClearLiveOpsFlow();
        string? welcomePack = config.OccasionalBundles?.WelcomePack?.Uuid;
        foreach (LiveOpsModel liveOps in active.OrderByDescending(liveOps => liveOps.Uuid == welcomePack))
        {
            if (LiveOpsRules.PopsUp(liveOps, _firstOpen))
                _flowSetter.SetLiveOpsFlow(liveOps);
        }

        _firstOpen = false;

        // A configuration applied anew brings the same gift as another object, which would wait beside the old one and pay again.
        _flowSetter.ClearRemoteGift();
        if (config.StaticBundles?.Gifts?.FirstOrDefault(gift => gift is { IsValid: true }) is { } waiting)
            _flowSetter.SetRemoteGift(waiting);
    }

    protected override void Build()
    {
        _startColumn = AddColumn("Start", Anchor.TopStart, Tokens.Space.M);
        _endColumn = AddColumn("End", Anchor.TopEnd, -Tokens.Space.M);
    }

    protected override void OnEnabled()
    {
        StoreEventHandler.OnPurchased += StorePurchased;
        _freeBundleClaimService.Claimed += StorePurchased;
    }

    protected override void OnDisabled()
    {
        StoreEventHandler.OnPurchased -= StorePurchased;
        _freeBundleClaimService.Claimed -= StorePurchased;
    }

    private void StorePurchased(string productId) => Initialize();

    private SceneObject AddColumn(string name, Vector2 corner, float x)
    {
        SceneObject column = Object.AddChild(name).Sized(LiveOpsButton.Width, 0).Pivoted(corner).At(corner, x);
        column.Add(new VerticalLayout { Spacing = Tokens.Space.M, FitsHeight = true });
        return column;
    }

    private void ShowButtons(List<LiveOpsModel> active)
    {
        foreach ((string id, LiveOpsButton button) in _liveOpsButtons)
        {
            if (!active.Exists(liveOps => liveOps.LiveOpsId == id))
                button.Object.SetActive(false);
        }

        foreach (LiveOpsModel liveOps in active)
        {
            if (!_liveOpsButtons.TryGetValue(liveOps.LiveOpsId, out LiveOpsButton? button))
            {
                SceneObject column = liveOps.RightAlign ? _endColumn : _startColumn;
                _liveOpsButtons[liveOps.LiveOpsId] = button = column.AddChild(liveOps.LiveOpsId).Add<LiveOpsButton>();
            }

            button.Initialize(liveOps);
        }
    }
}
