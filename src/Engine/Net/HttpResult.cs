using System.Text;

namespace Quorvanta.Engine.Net;

/// <summary>A finished request. The status code is 0 when no answer came; the error text is empty on success.</summary>
public sealed record HttpResult(HttpOutcome Outcome, int StatusCode, byte[] Body, string Error)
{
    public bool IsSuccess => Outcome == HttpOutcome.Success;

    public bool TimedOut { get; init; }

    public string Text => Encoding.UTF8.GetString(Body).TrimStart('\uFEFF');
}
