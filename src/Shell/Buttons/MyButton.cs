namespace Quorvanta.Shell;

/// <summary>
/// What a button does. Add one to a widget's object, a button or a switch; on its own it only gives the click its sound and haptic.
/// A subclass that overrides a step calls the base's too.
/// </summary>
public class MyButton : Component
{
    public bool HaveSound { get; set; } = true;

    /// <summary>The face takes the colour of the current level's difficulty whenever the button appears.</summary>
    public bool UpdateBackgroundByLevelDifficulty { get; init; }

    public virtual void OnButtonClick()
    {
        if (HaveSound)
            Sound.Instance.PlayButton();
    }

    protected override void Build()
    {
        if (Object.Find<Toggle>() is { } toggle)
            toggle.ValueChanged += _ => OnButtonClick();
        else
            Object.Get<Button>().Clicked += OnButtonClick;
    }

    protected override void OnEnabled()
    {
        if (UpdateBackgroundByLevelDifficulty)
            Object.Get<FaceButton>().Look = ImageKeeper.Instance.GetButtonBackgroundByLevelDifficulty();
    }
}
