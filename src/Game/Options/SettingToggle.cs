namespace Quorvanta.Game.Options;

/// <summary>Shows one of the player's switches and flips it.</summary>
public abstract class SettingToggle : TButton
{
    protected abstract bool Setting { get; set; }

    public override void OnButtonClick()
    {
        base.OnButtonClick();
        Setting = IsOn;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        IsOn = Setting;
    }
}
