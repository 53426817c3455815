/*
 * Ties SettingToggle's read on enabling and write on click to Prefs.IsSpinnerInDevModeOn.
 */
namespace Quorvanta.Game.Options;

public sealed class SpinnerDevToggle : SettingToggle
{
    protected override bool Setting
    {
        get => Prefs.IsSpinnerInDevModeOn;
        set => Prefs.IsSpinnerInDevModeOn = value;
    }
}
