/*
 * Ties a settings switch to the Music singleton's enabled state.
 */
namespace Quorvanta.Game.Options;

public sealed class ButtonMusicToggle : SettingToggle
{
    protected override bool Setting
    {
        get => Music.Instance.IsEnabled;
        set => Music.Instance.SetEnabled(value);
    }
}
