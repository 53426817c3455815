/*
 * Chooses the haptic backend and carries the Android limits.
 */
namespace Quorvanta.Core.Configuration;

public sealed record HapticConfig
{
    public string Backend { get; set; } = "legacy";
    public int MinAndroidApi { get; set; } = 24;
    public List<string> AndroidBlocklist { get; set; } = [];

    /// <summary>
    /// Case is ignored, so "NEW" counts; other text, the default "legacy" included, gives false.
    /// </summary>
    public bool UseNewBackend => Backend.Equals("new", StringComparison.OrdinalIgnoreCase);
}
