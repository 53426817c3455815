namespace Quorvanta.Engine.Net;

public enum HttpOutcome
{
    Success,

    /// <summary>No answer came: no route, no such host, a malformed address or a time-out.</summary>
    ConnectionError,

    /// <summary>The server answered with an error status.</summary>
    ProtocolError,

    /// <summary>An answer came, but its body could not be read.</summary>
    DataProcessingError,
}
