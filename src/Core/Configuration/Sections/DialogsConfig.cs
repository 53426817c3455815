/*
 * Groups the settings and rating dialogs; either is null until configured.
 */
namespace Quorvanta.Core.Configuration;

public sealed record DialogsConfig
{
    public SettingDialogConfig? Setting { get; set; }
    public RateConfig? RateConfig { get; set; }
}
