namespace Quorvanta.Shell;

/// <summary>A button with two states, shown by the switch it sits on or by two objects that take turns.</summary>
public class TButton : MyButton
{
    public SceneObject? OnSection { get; init; }

    public SceneObject? OffSection { get; init; }

    public bool IsOn
    {
        get;
        set
        {
            field = value;
            if (IsAttached)
                UpdateButtons();
        }
    }

    public override void OnButtonClick()
    {
        base.OnButtonClick();
        IsOn = !IsOn;
    }

    protected override void Build()
    {
        base.Build();
        UpdateButtons();
    }

    private void UpdateButtons()
    {
        OnSection?.SetActive(IsOn);
        OffSection?.SetActive(!IsOn);
        Object.Find<Toggle>()?.SetSilently(IsOn);
    }
}
