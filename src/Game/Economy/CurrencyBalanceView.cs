/*
 * Shows the display balance, which leaves out coins still in flight, and listens to the wallet
 * only while enabled. A gain replaces the number at once, while a spend runs a tween from the
 * number on screen.
 */
namespace Quorvanta.Game.Economy;

/// <summary>Writes the balance into the text on its object. Gains arrive coin by coin and show at once; a spend counts down.</summary>
public sealed class CurrencyBalanceView : Component
{
    private const float CountSeconds = 0.73f;

    private Text _currencyText = null!;
    private int _shownBalance;
    private Tween? _counting;

    protected override void Build() => _currencyText = Object.Get<Text>().Localize(Compose);

    protected override void OnEnabled()
    {
        CurrencyController.OnBalanceChanged += OnBalanceChanged;
        SetCurrencyText(CurrencyController.GetDisplayBalance());
    }

    protected override void OnDisabled() => CurrencyController.OnBalanceChanged -= OnBalanceChanged;

    private void OnBalanceChanged(bool increased)
    {
        // An older countdown would otherwise go on writing over the new number.
        _counting?.Kill();
        int balance = CurrencyController.GetDisplayBalance();
        if (increased)
            SetCurrencyText(balance);
        else
            _counting = Tween.Int(_shownBalance, balance, CountSeconds, SetCurrencyText, Ease.Linear).BoundTo(WhileEnabled);
    }

    private void SetCurrencyText(int value)
    {
        // Updated at each tween step, so a countdown from 500 that is interrupted at 460 goes on
        // from 460.
        _shownBalance = value;
        _currencyText.Value = Compose();
    }

    private string Compose() =>
        LocalizationUtils.GetLocalizedStringWithParameters(LocalizeStringKey.Common.CoinDisplay, _shownBalance);
}
