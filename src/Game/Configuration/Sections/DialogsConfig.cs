/*
 * Groups the settings of two dialogs, each null when its section is absent.
 */
namespace Quorvanta.Game.Configuration;

public sealed record DialogsConfig
{
    public SettingDialogConfig? Setting { get; set; }
    public RateConfig? RateConfig { get; set; }
}
