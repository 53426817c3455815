/*
 * Puts broken requests to LocalServices without a network and checks the status and a part of the
 * answer. Each row has its own in-memory store, so no row depends on what another has sent.
 */
using System.Text;
using Quorvanta.Services;
using static Quorvanta.Backend.Tests.ClientRig;

namespace Quorvanta.Backend.Tests;

public sealed class LocalBackendTests
{
    private const string Events = "/v1/events";
    /// <summary>
    /// The braces are left out so that a row can add members of its own before closing the object.
    /// </summary>
    private const string Event = """ "event_id":"0123456789abcdef0123456789abcdef","name":"abc","ts":"now" """;

    [Theory]
    [InlineData(Events, "pk_other", "{}", 401, "ERR_AUTH_INVALID_KEY")]
    [InlineData(Events, Key, "[", 400, "ERR_VALIDATION")]
    [InlineData(Events, Key, """{"sent_at":"now","events":[]}""", 400, "ERR_VALIDATION")]
    [InlineData(Events, Key, $$$"""{"sent_at":"now","events":[{ {{{Event}}},"props":{"a":"\ud800"}}]}""", 400, "ERR_VALIDATION")]
    [InlineData(Events, Key, $$$"""{"sent_at":"now","events":[{ {{{Event}}},"props":{},"player_id":"x"}]}""", 401, "EXPIRED_TOKEN")]
    [InlineData(Events, Key, $$$"""{"sent_at":"now","events":[7,null,{ {{{Event}}},"props":{}}]}""", 200, "\"accepted\":1")]
    [InlineData(NorvekClient.SignInPath, Key, """{"device_id":"\ud800","installation_secret":7}""", 400, "ERR_VALIDATION")]
    [InlineData(NorvekClient.SignInPath, Key, """{"\ud800":1}""", 400, "ERR_VALIDATION")]
    public void A_broken_request_gets_an_answer(string path, string key, string body, long status, string answerPart)
    {
        using var store = ServiceStore.InMemory();
        // Every setting asked for yields Key, so a request with pk_other cannot match.
        var services = new LocalServices(new ServiceContext(store, TimeProvider.System, _ => Key, ""));
        var headers = new Dictionary<string, string> { ["X-Api-Key"] = key };

        NorvekHttpResponse response = Ask(services, new NorvekHttpRequest("POST", Origin + path, headers, Encoding.UTF8.GetBytes(body)));

        Assert.Equal(status, response.Status);
        Assert.Contains(answerPart, response.Text);
    }
}
