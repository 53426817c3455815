/*
 * Keeps the toggle in Prefs.VerboseLog and copies each change to
 * DiagnosticsPreferences.UserDebugMode.
 */
namespace Quorvanta.Game.Options;

public sealed class VerboseLogTBtn : SettingToggle
{
    protected override bool Setting
    {
        get => Prefs.VerboseLog;
        set => DiagnosticsPreferences.UserDebugMode = Prefs.VerboseLog = value;
    }
}
