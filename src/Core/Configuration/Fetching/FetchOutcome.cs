namespace Quorvanta.Core.Configuration;

/// <summary>How one request for the configuration ended. Stage and reason are the words that analytics knows.</summary>
internal sealed record FetchOutcome(bool IsSuccess, string Stage, string Reason)
{
    /// <summary>The version that was applied or kept for the next launch.</summary>
    public int Version { get; init; }

    /// <summary>The server, not the game, is to blame.</summary>
    public bool IsHostFailure { get; init; }

    public string Country { get; init; } = "";
    public string Host { get; init; } = "";
    public int HttpStatus { get; init; }
    public string Error { get; init; } = "";

    public static FetchOutcome Success(int version) => new(true, "", "") { Version = version };

    public static FetchOutcome Failure(string stage, string reason) => new(false, stage, reason);

    public static FetchOutcome HostFailure(string stage, string reason) => new(false, stage, reason) { IsHostFailure = true };
}
