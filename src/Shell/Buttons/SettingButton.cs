namespace Quorvanta.Shell;

public sealed class SettingButton() : ButtonOpenPanel("Settings");
