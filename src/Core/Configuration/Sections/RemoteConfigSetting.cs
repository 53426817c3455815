/*
 * Holds limits for failures and retries, with defaults for unset values.
 */
namespace Quorvanta.Core.Configuration;

public sealed record RemoteConfigSetting
{
    public int GeneratedURLFailureCountLimit { get; set; } = -1;
    public int DCButtonRetryAttempts { get; set; } = 3;
}
