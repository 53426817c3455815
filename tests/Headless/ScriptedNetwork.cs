using System.Net;

namespace Quorvanta.Headless;

/// <summary>Stands between the game and the local services: records every request, and answers those it has a script for.</summary>
public sealed class ScriptedNetwork(HttpMessageHandler services, TimeProvider clock) : DelegatingHandler(services)
{
    private readonly List<(string UrlPart, Func<CancellationToken, Task<HttpResponseMessage?>> Answer)> _scripts = [];
    private readonly List<Uri> _requests = [];

    public IReadOnlyList<Uri> Requests
    {
        get
        {
            lock (_requests)
                return [.. _requests];
        }
    }

    /// <summary>Answers every request whose address holds the text. The latest script for an address wins.</summary>
    public void Answer(string urlPart, int status = 200, string body = "", double afterSeconds = 0) =>
        Answer(urlPart, status, System.Text.Encoding.UTF8.GetBytes(body), afterSeconds);

    public void Answer(string urlPart, int status, byte[] body, double afterSeconds = 0) =>
        Script(urlPart, TimeSpan.FromSeconds(afterSeconds),
            () => new HttpResponseMessage((HttpStatusCode)status) { Content = new ByteArrayContent(body) });

    /// <summary>The services answer as usual, but late.</summary>
    public void Delay(string urlPart, double seconds) => Script(urlPart, TimeSpan.FromSeconds(seconds), () => null);

    public void StaySilent(string urlPart = "") => Script(urlPart, Timeout.InfiniteTimeSpan, () => null);

    /// <summary>Fails as a machine without a network does.</summary>
    public void Refuse(string urlPart = "") =>
        Script(urlPart, TimeSpan.Zero,
            () => throw new HttpRequestException(HttpRequestError.NameResolutionError, "Cannot resolve destination host"));

    /// <summary>Rewrites the body of every answer that the services give.</summary>
    public Func<byte[], byte[]>? Distort { get; set; }

    /// <summary>How long an answer of the services is on its way, after they have done what was asked.</summary>
    public double AnswerSeconds { get; set; }

    /// <summary>Draws for each address how long request and answer are on their way, so that answers come out of order.</summary>
    public Func<Uri, double>? SecondsOnTheWay { get; set; }

    public void ClearScripts()
    {
        _scripts.Clear();
        AnswerSeconds = 0;
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        lock (_requests)
            _requests.Add(request.RequestUri!);
        var script = _scripts.FindLast(script => request.RequestUri!.AbsoluteUri.Contains(script.UrlPart, StringComparison.Ordinal));
        if (script.Answer is not null && await script.Answer(cancellationToken) is { } scripted)
            return scripted;

        TimeSpan halfTheWay = TimeSpan.FromSeconds((SecondsOnTheWay?.Invoke(request.RequestUri!) ?? 0) / 2);
        await Task.Delay(halfTheWay, clock, cancellationToken);
        HttpResponseMessage answer = await base.SendAsync(request, cancellationToken);
        if (Distort is { } distort)
            answer.Content = new ByteArrayContent(distort(await answer.Content.ReadAsByteArrayAsync(cancellationToken)));
        await Task.Delay(halfTheWay + TimeSpan.FromSeconds(AnswerSeconds), clock, cancellationToken);
        return answer;
    }

    private void Script(string urlPart, TimeSpan delay, Func<HttpResponseMessage?> answer)
    {
        _scripts.Add((urlPart, AnswerAsync));

        async Task<HttpResponseMessage?> AnswerAsync(CancellationToken cancellation)
        {
            await Task.Delay(delay, clock, cancellation);
            return answer();
        }
    }
}
