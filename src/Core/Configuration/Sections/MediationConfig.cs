/*
 * Holds the preferred networks, single ones and a ranked list, and sorts that list on request.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>Which advertising networks are asked, and in which order.</summary>
public sealed record MediationConfig
{
    public string PreferredMediation { get; set; } = "";
    public List<MediationWithOrder> PreferredMediations { get; set; } = [];
    public int ParallelMediations { get; set; }
    public string PreferredBanner { get; set; } = "";
    public string PreferredInterstitial { get; set; } = "";
    public string PreferredRewarded { get; set; } = "";

    /// <summary>
    /// The lowest Order comes first and equal orders keep their list position: A, B, C with orders
    /// 2, 1, 2 give B, A, C. The stored list stays as it is.
    /// </summary>
    public List<string> GetSortedPreferredMediations() =>
        [.. PreferredMediations.OrderBy(entry => entry.Order).Select(entry => entry.Name)];
}
