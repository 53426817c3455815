namespace Quorvanta.Game.Ads;

/// <summary>One paid impression, in the network's own words.</summary>
public sealed record AdRevenueData(
    string? ImpressionId, string? AdFormat, string? MediationProvider, string? AdProvider, string? Placement,
    double Revenue, string? Currency, string? Precision, string? AdUnitId, string? CreativeId, int ImpressionDepth);
