/*
 * Checks that every way a request can end arrives as an HttpResult, apart from cancelling by the
 * caller, which throws. The constructor scripts a simulated network by path, and the requests run
 * on the game's clock, so delays and timeouts pass without real waiting. One test uses a real
 * socket handler instead and therefore waits in real time.
 */
using Quorvanta.Engine.Net;
using Quorvanta.Headless;

namespace Quorvanta.Engine.Tests.Net;

public sealed class HttpTests : IDisposable
{
    /// <summary>
    /// Above the 2 seconds of the late answer, which must still succeed; the silent address runs
    /// into it.
    /// </summary>
    private static readonly TimeSpan Limit = TimeSpan.FromSeconds(3);

    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();

    public HttpTests()
    {
        _game.Machine.Network.Answer("/fine", body: "سلام");
        _game.Machine.Network.Answer("/late", body: "at last", afterSeconds: 2);
        _game.Machine.Network.Answer("/missing", 404, "no such page");
        _game.Machine.Network.Refuse("/refused");
        _game.Machine.Network.StaySilent("/silent");
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("https://a.example/fine", HttpOutcome.Success, 200, "سلام", 0)]
    [InlineData("https://a.example/late", HttpOutcome.Success, 200, "at last", 2)]
    [InlineData("https://a.example/missing", HttpOutcome.ProtocolError, 404, "no such page", 0)]
    [InlineData("https://a.example/refused", HttpOutcome.ConnectionError, 0, "", 0)]
    [InlineData("https://a.example/silent", HttpOutcome.ConnectionError, 0, "", 3)]
    [InlineData("file:///fine", HttpOutcome.ConnectionError, 0, "", 0)]
    [InlineData("", HttpOutcome.ConnectionError, 0, "", 0)]
    public void A_request_ends_as_a_result_on_the_game_clock(string url, HttpOutcome outcome, int status, string text, double seconds)
    {
        _game.App.MakeCurrent();
        Task<HttpResult> request = _game.App.Http.GetAsync(url, Limit);
        // Even an empty or unsupported address does not complete within the call, so callers meet
        // one order of events.
        Assert.False(request.IsCompleted);

        HttpResult result = _game.Await(request);

        // A row that takes exactly the limit of 3 seconds is the one expected to report a timeout;
        // the refused one has the same outcome without it.
        Assert.Equal((outcome, status, text, seconds == Limit.TotalSeconds), (result.Outcome, result.StatusCode, result.Text, result.TimedOut));
        Assert.InRange(_game.App.Time.RealNow, seconds, seconds + 0.1);
    }

    [Fact]
    public void A_host_name_that_cannot_be_encoded_is_a_result_too()
    {
        using var sockets = new SocketsHttpHandler { UseProxy = false };

        // A zero width joiner alone makes no valid host name.
        HttpResult result = _game.Await(new Http(sockets, _game.App.Clock).HeadAsync("http://\u200d.example/", Limit), realTime: true);

        Assert.Equal((HttpOutcome.ConnectionError, false), (result.Outcome, result.TimedOut));
    }

    [Fact]
    public void Only_the_caller_cancels()
    {
        _game.App.MakeCurrent();
        using var abort = new CancellationTokenSource();
        Task<HttpResult> request = _game.App.Http.GetAsync("https://a.example/silent", Limit, abort.Token);

        abort.Cancel();

        // Left alone, the request would end after 3 seconds as a timed-out result. Waiting for at
        // most 0.1 shows that the cancelling itself ends it, and with an exception.
        Assert.ThrowsAny<OperationCanceledException>(() => _game.Await(request, mostSeconds: 0.1));
    }
}
