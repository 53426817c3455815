using Quorvanta.Game.Economy.Offers;

namespace Quorvanta.Game.Economy.Store;

/// <summary>The view "TestPurchase": the sandbox store's till. It shows what is bought, and says that no money is charged.</summary>
public sealed class TestPurchasePanel : Component
{
    private UiPanel _view = null!;
    private Panel _panel = null!;
    private OfferPicture _picture = null!;
    private OfferContents _contents = null!;
    private Text _price = null!;
    private FaceButton _buy = null!;
    private FaceButton _cancel = null!;
    private WaitingSign _waiting = null!;
    private Action? _onBuy;
    private int _sales;

    /// <param name="onBuy">Runs at most once. From then on the panel waits, until it is hidden.</param>
    public void Initialize(ShopItemModel item, Action onBuy)
    {
        _onBuy = onBuy;
        _sales++;
        _picture.Show(item.Icon);
        _contents.Show(item);
        PriceButton.Write(_price, item);
        ShowWaiting(false);
    }

    protected override void Build()
    {
        _view = Object.Get<UiPanel>();
        _panel = Object.AddPanel("SHOP/TEST_PURCHASE/TITLE");
        SceneObject column = _panel.Content;
        column.Get<VerticalLayout>().Spacing = Tokens.Space.M;
        _picture = column.AddOfferPicture(340);
        _contents = column.AddOfferContents(96);
        column.AddPicture("divider", 200, 72);
        _price = column.AddLabel("Amount", null, Tokens.Type.Title);
        column.AddParagraph("Notice", "SHOP/TEST_PURCHASE/NOTICE");

        SceneObject answers = column.AddAnswerRow();
        _buy = answers.AddAnswer("Buy", "SHOP/TEST_PURCHASE/BUY", ButtonLook.Primary, Buy);
        _cancel = answers.AddAnswer("Cancel", "COMMON/BUTTON/CANCEL", ButtonLook.Quiet, _view.Hide);
        _waiting = _buy.Body.AddWaitingSign(size: 80, colour: Tokens.Color.Ink);
        _waiting.Object.SetActive(false);

        // The second half of a double click on a price must neither buy nor cancel.
        _view.IgnoreDoubleClickWhenShowing();
        _view.When(DisplayableLayoutStateEnum.Shown, () => RunWhileEnabled(WakeAsync));
    }

    private async Task WakeAsync(CancellationToken disabled)
    {
        int sale = _sales;
        await Wait.Seconds(UiPanel.DoubleClickSeconds, disabled);

        // The panel may have been asked for again while it was still closing.
        if (sale == _sales)
            _buy.Button.Interactable = _onBuy is not null;
    }

    private void Buy()
    {
        (Action? onBuy, _onBuy) = (_onBuy, null);
        ShowWaiting(true);
        onBuy?.Invoke();
    }

    private void ShowWaiting(bool isWaiting)
    {
        _waiting.Object.SetActive(isWaiting);
        _buy.Label.Object.SetActive(!isWaiting);
        _buy.Button.Interactable = false;
        _cancel.Button.Interactable = _panel.CloseButton.Button.Interactable = !isWaiting;
    }
}
