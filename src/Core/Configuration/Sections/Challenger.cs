namespace Quorvanta.Core.Configuration;

/// <summary>A variant of one section, for a share of the players.</summary>
public sealed record Challenger
{
    public string ChallengerId { get; set; } = "";
    public string KeyToChallenge { get; set; } = "";

    /// <summary>The replacing section, as JSON text.</summary>
    public string StringConfig { get; set; } = "";

    public string ActivationEvent { get; set; } = "";
    public double PercentInWholeUsers { get; set; }
}
