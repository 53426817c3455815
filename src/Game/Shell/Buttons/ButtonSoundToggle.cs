/*
 * Reads and changes the sound setting through Sound.Instance on behalf of SettingToggle.
 */
using Quorvanta.Game.Sounds;

namespace Quorvanta.Game.Shell;

public sealed class ButtonSoundToggle : SettingToggle
{
    protected override bool Setting
    {
        get => Sound.Instance.IsEnabled;
        set => Sound.Instance.SetEnabled(value);
    }
}
