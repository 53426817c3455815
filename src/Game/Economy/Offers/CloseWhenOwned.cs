using Quorvanta.Game.Economy.Store;

namespace Quorvanta.Game.Economy.Offers;

/// <summary>
/// Closes an offer's popup once the player has what it offers: the purchase of an earlier run may be settled while the popup is on its way
/// or open. Add this component last, so that the popup's own Showing handlers run before it hides the popup.
/// </summary>
public sealed class CloseWhenOwned(Func<bool> isOwned) : Component
{
    private UiView _view = null!;

    protected override void Build()
    {
        _view = Object.Get<UiView>();
        _view.When(DisplayableLayoutStateEnum.Showing, () =>
        {
            if (isOwned())
                _view.HideImmediately();
        });
    }

    protected override void OnEnabled() => StoreEventHandler.OnPurchased += OnPurchased;

    protected override void OnDisabled() => StoreEventHandler.OnPurchased -= OnPurchased;

    private void OnPurchased(string itemId)
    {
        if (isOwned())
            _view.Hide();
    }
}
