/*
 * Runs the connectivity service against a scripted network and the game's own clock, so that
 * timeouts and pauses pass without real waiting. A test sets up the network, calls Start, and then
 * advances the game; the service's status and the list of requests show what it did. One further
 * test checks the callbacks of a single request sent through NetworkUtility.
 */
using Quorvanta.Headless;
using R3;

namespace Quorvanta.Game.Tests.Connectivity;

public sealed class ConnectivityTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();
    private readonly InternetConnectivityService _service = new();

    private ScriptedNetwork Network => _game.Machine.Network;

    public void Dispose()
    {
        // The service goes first, while the game whose clock and network it uses is still there.
        _service.Dispose();
        _game.Dispose();
    }

    /// <summary>
    /// The count shows that the second home address is asked only when the first is silent.
    /// "first.home" silent makes two home probes and one abroad, 3 in all; "home" silences both
    /// home addresses; in Domestic mode the one abroad is not asked.
    /// </summary>
    [Theory]
    [InlineData(NetworkConnectionType.Both, "nothing", NetworkStatus.FullAccess, 2)]
    [InlineData(NetworkConnectionType.Automatic, "nothing", NetworkStatus.FullAccess, 2)]
    [InlineData(NetworkConnectionType.Both, "first.home", NetworkStatus.FullAccess, 3)]
    [InlineData(NetworkConnectionType.Both, "abroad", NetworkStatus.DomesticOnly, 2)]
    [InlineData(NetworkConnectionType.Both, "home", NetworkStatus.InternationalOnly, 3)]
    [InlineData(NetworkConnectionType.Domestic, "home", NetworkStatus.NoInternet, 2)]
    public void The_status_tells_which_side_answers(NetworkConnectionType mode, string silent, NetworkStatus status, int probes)
    {
        Network.StaySilent(silent);

        Start(mode);
        _game.AdvanceUntil(() => _service.FirstChecked, mostSeconds: 6.5);

        Assert.Equal((status, probes), (_service.NetworkStatus, Network.Requests.Count));
    }

    [Fact]
    public void Probing_slows_down_without_a_network_and_outlives_a_failing_observer()
    {
        _game.ExpectsFailures = true;
        List<NetworkStatus> seen = [];
        // Skip(1) passes over the value that a subscriber gets at once. This observer subscribes
        // before the recording one, so its exception must not keep later observers from hearing of
        // the change.
        _service.Status.Skip(1).Subscribe(_ => throw new InvalidOperationException("An observer that fails."));
        _service.Status.Skip(1).Subscribe(seen.Add);
        // Only the first check finds no network, which is enough to lengthen the pause before the
        // next one from 3 to 6 seconds.
        _game.Machine.IsNetworkReachable = false;
        Start(NetworkConnectionType.Both);
        _game.Machine.IsNetworkReachable = true;

        _game.Advance(5.9);
        Assert.Empty(Network.Requests);
        _game.Advance(3.5);
        // Checks at 6 and at 9 seconds send two probes each. Success has brought the pause back to
        // 3 seconds, or there would be only 2 requests by now.
        Assert.Equal(4, Network.Requests.Count);
        Network.Refuse();
        _game.Advance(3);

        Assert.Equal([NetworkStatus.FullAccess, NetworkStatus.NoInternet], seen);
        // Two changes and two errors: the failing observer stays subscribed after its first
        // exception.
        Assert.Equal(2, _game.Errors.Count(error => error.Contains("An observer that fails.")));

        _service.Dispose();
        int asked = Network.Requests.Count;
        // Longer than the longest pause of 6 seconds, so a loop that was still running would have
        // probed again.
        _game.Advance(10);
        Assert.Equal(asked, Network.Requests.Count);
    }

    [Theory]
    [InlineData("https://abroad.probe.example/", true)]
    [InlineData("https://nobody.example/", false)]
    [InlineData("no address", false)]
    public void A_request_that_nobody_waits_for_calls_back_once(string url, bool isSuccess)
    {
        List<bool> outcomes = [];

        // "no address" cannot be sent at all, yet must end in the failure callback like an address
        // that does not answer, not in an exception.
        NetworkUtility.SendGetRequest(url, () => outcomes.Add(true), () => outcomes.Add(false));
        _game.Advance(1);

        Assert.Equal([isSuccess], outcomes);
    }

    private void Start(NetworkConnectionType mode) => _service.Initialize(
        ["https://first.home.probe.example/", "https://second.home.probe.example/"], ["https://abroad.probe.example/"], mode,
        baseIntervalSeconds: 3, maxIntervalSeconds: 6, backoffFactor: 2, quickRecoverySeconds: 5);
}
