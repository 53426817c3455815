namespace Quorvanta.Game.Account;

/// <param name="HttpStatus">0 when no answer came.</param>
public sealed record PlayFabError(PlayFabErrorCode Code, string Message, int HttpStatus = 0)
{
    /// <summary>For the log. The service has names for more codes than <see cref="PlayFabErrorCode"/>, and sends them along.</summary>
    public string Name { get; init; } = Code.ToString();

    public string Report => $"{Name}: {Message}";

    public GoogleCloudLinkFailureReason Reason => Code switch
    {
        PlayFabErrorCode.ConnectionError or PlayFabErrorCode.ServiceUnavailable or PlayFabErrorCode.DownstreamServiceUnavailable
            or PlayFabErrorCode.GoogleAPIServiceUnavailable => GoogleCloudLinkFailureReason.Network,
        PlayFabErrorCode.AccountAlreadyLinked or PlayFabErrorCode.LinkedIdentifierAlreadyClaimed =>
            GoogleCloudLinkFailureReason.AlreadyRegistered,
        _ => GoogleCloudLinkFailureReason.PlayFab,
    };
}
