namespace Quorvanta.Engine.Ui;

/// <summary>A value from 0 at the start side of its rectangle to 1 at the end side.</summary>
public sealed class Slider : Control
{
    private const float KeyStep = 0.1f;

    private float _value;

    /// <summary>Moved by the player or through <see cref="Value"/>.</summary>
    public event Action<float>? ValueChanged;

    /// <summary>Any change, also a silent one: for the slider's look.</summary>
    public event Action? Moved;

    /// <summary>Room for half the knob at each end of the track.</summary>
    public float EndInset { get; set; }

    public float Value
    {
        get => _value;
        set
        {
            if (Math.Clamp(value, 0, 1) == _value)
                return;
            SetSilently(value);
            ValueChanged?.Invoke(_value);
        }
    }

    private int Forwards => Object.IsMirrored ? -1 : 1;

    public void SetSilently(float value)
    {
        _value = Math.Clamp(value, 0, 1);
        Moved?.Invoke();
    }

    protected override void OnHeldAt(Vector2 point) => Value = 0.5f + Forwards * Object.ToLocal(point).X / (Object.Width - 2 * EndInset);

    protected override bool OnKey(KeyPress press)
    {
        if (press.Key is not (Key.Left or Key.Right))
            return false;
        Value += Forwards * (press.Key == Key.Right ? KeyStep : -KeyStep);
        return true;
    }
}
