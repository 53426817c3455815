/*
 * Names the kinds of coin movement as they appear in reports.
 */
namespace Quorvanta.Core.Tracking;

public static class EconomyItemTypes
{
    public const string Reward = "reward";
    public const string AdReward = "ad_reward";
    public const string Purchase = "purchase";
    public const string Hint = "hint";
    public const string Spend = "spend";
    public const string Retry = "retry";
    public const string Continue = "continue";

    /// <summary>
    /// Kept by hand: a new constant must be added here too.
    /// </summary>
    public static IReadOnlyList<string> All { get; } = [Reward, AdReward, Purchase, Hint, Spend, Retry, Continue];
}
