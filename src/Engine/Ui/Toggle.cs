namespace Quorvanta.Engine.Ui;

public sealed class Toggle : Control
{
    /// <summary>Switched by the player or through <see cref="IsOn"/>.</summary>
    public event Action<bool>? ValueChanged;

    /// <summary>Any change, also a silent one: for the toggle's look.</summary>
    public event Action? Moved;

    private bool _isOn;

    public bool IsOn
    {
        get => _isOn;
        set
        {
            if (value == _isOn)
                return;
            SetSilently(value);
            ValueChanged?.Invoke(value);
        }
    }

    public void SetSilently(bool isOn)
    {
        _isOn = isOn;
        Moved?.Invoke();
    }

    protected override void OnTapped() => IsOn = !IsOn;
}
