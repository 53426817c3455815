/*
 * Reads and changes the music setting through Music.Instance on behalf of SettingToggle.
 */
using Quorvanta.Game.Sounds;

namespace Quorvanta.Game.Shell;

public sealed class ButtonMusicToggle : SettingToggle
{
    protected override bool Setting
    {
        get => Music.Instance.IsEnabled;
        set => Music.Instance.SetEnabled(value);
    }
}
