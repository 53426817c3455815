/*
 * Opens the "Settings" panel, leaving all behaviour to ButtonOpenPanel.
 */
namespace Quorvanta.Game.Shell;

public sealed class SettingButton() : ButtonOpenPanel("Settings");
