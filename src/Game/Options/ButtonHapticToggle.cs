/*
 * Ties a settings switch to haptics by reading and writing HapticController.
 */
namespace Quorvanta.Game.Options;

public sealed class ButtonHapticToggle : SettingToggle
{
    protected override bool Setting
    {
        get => HapticController.IsEnabled;
        set => HapticController.SetEnable(value);
    }
}
