/*
 * Reads and changes the haptics setting through HapticController on behalf of SettingToggle.
 */
using Quorvanta.Game.Haptics;

namespace Quorvanta.Game.Shell;

public sealed class ButtonHapticToggle : SettingToggle
{
    protected override bool Setting
    {
        get => HapticController.IsEnabled;
        set => HapticController.SetEnable(value);
    }
}
