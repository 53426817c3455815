/*
 * Ties a settings switch to the Sound singleton's enabled state.
 */
namespace Quorvanta.Game.Options;

public sealed class ButtonSoundToggle : SettingToggle
{
    protected override bool Setting
    {
        get => Sound.Instance.IsEnabled;
        set => Sound.Instance.SetEnabled(value);
    }
}
