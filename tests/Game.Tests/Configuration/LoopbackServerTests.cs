/*
 * Starts a LoopbackServer on real sockets and questions it through an ordinary HttpClient, then
 * starts and disposes thousands more of them. One token from Signer is good and the others are
 * not, and the status code tells how each request was judged. Both tests run through Game.Await in
 * real time, because sockets keep to the wall clock.
 */
using System.Net;
using Quorvanta.Services;

namespace Quorvanta.Game.Tests.Configuration;

public sealed class LoopbackServerTests : ConfigurationRig
{
    [Fact]
    public void Over_real_sockets_the_server_answers_signed_requests_only()
    {
        string token = Signer.GetJWT([]);
        string forged = Signer.Sign([], new byte[64], "another key", Machine.Settings.Get("Signing.Issuer"));
        Serve("""{"version": 3}""");

        Game.Await(Task.Run(AskAsync), realTime: true);

        async Task AskAsync()
        {
            await using var server = new LoopbackServer(Machine.Services);
            using var client = new HttpClient(new SocketsHttpHandler { UseProxy = false }) { BaseAddress = server.Address };
            Assert.Equal("""{"version": 3}""", await client.GetStringAsync($"{FetchPath}?data={token}"));
            // The empty string leaves "?data=" with nothing behind it, so a blank token must earn
            // the same 401 as a forged or a shapeless one.
            foreach (string bad in new[] { forged, "a.b.c", "" })
                Assert.Equal(HttpStatusCode.Unauthorized, (await client.GetAsync($"{FetchPath}?data={bad}")).StatusCode);
            Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync("/nothing")).StatusCode);

            // As a browser posts for any page that is open in it.
            client.DefaultRequestHeaders.Add("Origin", "http://elsewhere.test");
            // The token is the one that was accepted above, so it cannot be the cause of the
            // refusal. The Origin header stays on the client for each later request, which is why
            // this step comes last.
            Assert.Equal(HttpStatusCode.Forbidden, (await client.PostAsync($"{FetchPath}?data={token}", null)).StatusCode);
        }
    }

    /// <summary>So many, because a server that never closed was one in some hundreds.</summary>
    [Fact]
    public void Every_one_of_ten_thousand_servers_closes()
    {
        // One server that hangs in DisposeAsync keeps the whole loop from completing, so the time
        // limit is what turns a hang into a failure.
        Game.Await(
            Parallel.ForAsync(0, 10_000, async (_, _) => await new LoopbackServer(Machine.Services).DisposeAsync()),
            mostSeconds: 120, realTime: true);
    }
}
