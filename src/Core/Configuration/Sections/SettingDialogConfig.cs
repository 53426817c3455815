/*
 * Groups five contact buttons. A null button was not configured, which differs from one that is
 * present with Enable false.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>The contact links of the settings.</summary>
public sealed record SettingDialogConfig
{
    public SettingButtonConfig? InstagramBtn { get; set; }
    public SettingButtonConfig? EmailBtn { get; set; }
    public SettingButtonConfig? Support { get; set; }
    public SettingButtonConfig? WebsiteBtn { get; set; }
    public SettingButtonConfig? PrivacyPolicyBtn { get; set; }
}
