/*
 * Hands the settings view's name to its base and adds nothing.
 */
namespace Quorvanta.Shell;

public sealed class SettingButton() : ButtonOpenPanel(ViewNames.Settings);
