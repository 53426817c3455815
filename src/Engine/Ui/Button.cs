namespace Quorvanta.Engine.Ui;

public sealed class Button : Control
{
    private Action? _handlers;

    /// <summary>What the button always does, wired when its view is built. It comes first and is never cleared.</summary>
    public event Action? Clicked;

    /// <summary>What the button does this time: a dialog's answer, say.</summary>
    public void AddHandler(Action handler) => _handlers += handler;

    public void ClearHandlers() => _handlers = null;

    /// <summary>As if the player had tapped it: nothing happens while it cannot be used.</summary>
    public void Click()
    {
        if (!CanBeUsed)
            return;
        Action? handlers = _handlers;
        Clicked?.Invoke();
        handlers?.Invoke();
    }

    protected override void OnTapped() => Click();
}
