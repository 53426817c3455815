/*
 * Plays the account features over real sockets, where connections stall, answers break off and
 * processes die. The server is either a process of its own, started by Serve with a folder, or the
 * scripted service of the rig behind a loopback server. Join points a game at the address and
 * returns once the first answers are in. KillAndRestart ends a separate game process at a chosen
 * call and opens its data folder in a new game, which must then put things right. Waits here run
 * in real time, because the other side does not follow the game's clock.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Account;
using Quorvanta.Headless;
using Quorvanta.Services;

namespace Quorvanta.Game.Tests.Account;

public sealed class AccountSocketTests : AccountRig
{
    /// <summary>
    /// Limits the real waits, so a hung server fails the test and does not block the run.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    [Fact]
    public void Two_games_meet_on_the_shared_server_and_one_redeems_the_others_code()
    {
        using var host = new TestMachine();
        using Process serve = Serve(host.DataFolder);
        try
        {
            // The server picks a free port and prints its address as the last word of its first
            // line.
            var address = new Uri(Within(Task.Run(serve.StandardOutput.ReadLine))!.Split(' ')[^1]);
            using var stalled = new TcpClient(address.Host, address.Port);
            // Announces 100 bytes but sends one and keeps the connection open. The server has to
            // go on serving the two games meanwhile.
            stalled.GetStream().Write(Encoding.ASCII.GetBytes(
                $"POST /Client/GetTime HTTP/1.1\r\nHost: {address.Authority}\r\nContent-Length: 100\r\n\r\n{{"));

            HeadlessGame inviter = Join(address);
            // Read before the second game exists, because the static facades mean the game that
            // was used last.
            string code = PlayFabController.ActiveInviteCode;
            HeadlessGame friend = Join(address);
            friend.TapThrough("OpenProfile", "EnterCode", "ReferralCode/Code");
            friend.Type(code);
            friend.Press(Key.Enter);
            WaitForText(friend, LocalizeStringKey.Alert.ReferralCodeSubmittedAlert, realTime: true);

            GoHome(inviter);
            inviter.AdvanceUntil(() => inviter.Shows("Message"), realTime: true);
            inviter.TapThrough("Message/Action");
            // The 290 coins of a new player and the reward of 300. GoHome has made the inviter the
            // current game again.
            Assert.Equal(590, Coins);

            GoHome(inviter);
            inviter.SignInWithGoogle();
            Assert.True(PlayFabController.IsGoogleOidcAccountLinked);
        }
        finally
        {
            serve.Kill();
            // The process must have let go of the folder before the machine that owns it is
            // disposed.
            serve.WaitForExit();
        }
    }

    [Fact]
    public void A_server_that_cannot_write_its_folder_says_so_and_ends()
    {
        using var host = new TestMachine();
        // A folder in the place of the store's file makes it impossible to open.
        Directory.CreateDirectory(Path.Combine(host.DataFolder, ServiceStore.FileName));
        using Process serve = Serve(host.DataFolder);
        try
        {
            // Null means that the output ended without an address having been printed.
            Assert.Null(Within(serve.StandardOutput.ReadLineAsync()));
            Assert.StartsWith("Cannot use the folder", Within(serve.StandardError.ReadToEndAsync()), StringComparison.Ordinal);
        }
        finally
        {
            serve.Kill();
        }
    }

    [Fact]
    public void Slow_cut_and_failing_answers_are_errors_and_the_next_call_works()
    {
        List<Exception> reported = [];
        LoopbackServer server = Serve(onFailure: reported.Add);
        HeadlessGame game = Join(server.Address);

        Service.Script = (_, _) => throw new InvalidDataException();
        Assert.Equal(PlayFabErrorCode.ServiceUnavailable, AskTime());
        Assert.NotEmpty(reported);
        // Half of a surrogate pair is well-formed as a JSON escape but is not valid text, so
        // reading it must end in an error too.
        Service.Script = (_, _) => ServiceResponse.Json("""{"data":{"Time":"\ud800"}}""");
        Assert.Equal(PlayFabErrorCode.ServiceUnavailable, AskTime());

        using var gate = new ManualResetEventSlim();
        // Holds the answer back while the game's clock jumps 30 seconds, so the game gives up
        // without a real wait. Opening the gate then lets the server's thread finish.
        Service.Script = (_, _) => gate.Wait(Patience) ? null : AccountService.Down;
        Assert.Equal(PlayFabErrorCode.ConnectionError, AskTime(() => game.Machine.Clock.Advance(TimeSpan.FromSeconds(30))));
        gate.Set();

        using var cutter = new TcpListener(IPAddress.Loopback, 0);
        cutter.Start();
        game.Machine.Settings.With("Account.Address", $"http://{cutter.LocalEndpoint}");
        // The listener promises 99 bytes, sends only a few and closes the connection.
        Assert.Equal(PlayFabErrorCode.ConnectionError, AskTime(() =>
        {
            using TcpClient caller = Within(cutter.AcceptTcpClientAsync());
            _ = caller.GetStream().Read(new byte[4096]);
            caller.GetStream().Write("HTTP/1.1 200 OK\r\nContent-Length: 99\r\n\r\n{\"data\":{"u8);
        }));

        game.Machine.Settings.With("Account.Address", server.Address.ToString());
        // The last script still stands, but its gate is open, so it returns null at once and the
        // service answers.
        Assert.Null(AskTime());

        // Null stands for success. The extra action runs after the request has been made and
        // before the wait for its answer.
        PlayFabErrorCode? AskTime(Action? meanwhile = null) => Ask<PlayFabErrorCode?>(game, answer =>
        {
            PlayFabController.GetPlayFabTime(_ => answer(null), error => answer(error));
            meanwhile?.Invoke();
        }, realTime: true);
    }

    [Theory]
    [InlineData("SubtractUserVirtualCurrency")]
    [InlineData("UpdateVirtualCurrency")]
    public void A_process_killed_while_coins_move_has_them_once(string lastCall)
    {
        Service.Script = (call, answer) =>
        {
            // The service answers first, because the account has to exist before it can be given
            // the 300.
            ServiceResponse response = answer();
            if (call.Name == "RegisterPlayFabUser")
                Service.Change(Service.Book.All.Single().Id, account => account.Grant("RG", 300));
            return response;
        };

        // An upload of the opening 290 is not the one to stop at. A call without an amount gives
        // null, which differs from 290 and therefore counts.
        HeadlessGame game = KillAndRestart(AccountErrands.Collect, call => call.Name == lastCall && (int?)call.Arguments!["amount"] != 290);
        GoHome(game);
        // Depending on where the process died, the reward is already in the balance or still
        // offered by a message. With 290 coins it has yet to be collected.
        game.AdvanceUntil(() => game.Shows("Message") || Coins > 290, realTime: true);
        if (Coins == 290)
            game.TapThrough("Message/Action");

        // 290 and 300 make 590. More would mean paid twice, and a remainder in either of the other
        // two would be paid again later.
        Assert.Equal((590, 0, 0), (Coins, Prefs.PendingReferralReward, Service.Currency(Id, "RG")));
    }

    [Theory]
    [InlineData("LinkCustomID", false)]
    [InlineData("GetPlayerProfile", true)]
    public void A_process_killed_during_a_switch_has_one_account_with_that_accounts_progress(string lastCall, bool hasSwitched)
    {
        // Gives the Google account level 20 and 290 + 10 = 300 coins. Its id is noted now, because
        // the static facades will soon mean another game.
        Earn(InstallLinked([20, 0, 0, 0], 900), 10);
        string google = Id;

        HeadlessGame game = KillAndRestart(AccountErrands.Switch, call => call.Name == lastCall);

        // Either everything is the Google account's or everything is a new player's. A mixture,
        // such as its id with 290 coins, is what must not happen.
        Assert.Equal(
            hasSwitched ? (true, "20,0,0,0 900", 300, 20) : (false, "0,0,0,0 0", 290, 0),
            (Id == google, Progress, Coins, Prefs.MaxUnlockedLevel));
        Assert.Equal(("20,0,0,0 900", 300, false), (ProgressOf(google), Service.Currency(google), game.Shows("LoadLevel")));
    }

    /// <summary>
    /// Port 0 lets the system choose a free one, so test runs do not collide. Both outputs are
    /// redirected because the tests read the address and the error from them.
    /// </summary>
    private static Process Serve(string folder) => Process.Start(new ProcessStartInfo(
        Environment.GetEnvironmentVariable("DOTNET_HOST_PATH") ?? "dotnet",
        [Path.Combine(AppContext.BaseDirectory, "Quorvanta.Serve.dll"), "http://127.0.0.1:0", folder])
    {
        RedirectStandardOutput = true,
        RedirectStandardError = true,
    })!;

    private static T Within<T>(Task<T> task) => task.WaitAsync(Patience).GetAwaiter().GetResult();

    private HeadlessGame Join(Uri address, TestMachine? machine = null)
    {
        UseAddress(machine ??= new TestMachine(), address);
        HeadlessGame game = Install(machine: machine);
        // Both callbacks answer, so a failed connection shows up here at once and not as a timeout
        // in a later step.
        Assert.True(Ask<bool>(game, answer => PlayFabController.GetPlayFabTime(_ => answer(true), _ => answer(false)), realTime: true));
        Ask<string>(game, PlayFabController.RefreshActiveInviteCode, realTime: true);
        return game;
    }

    /// <summary>The service carries out the last call, but the process is dead before the answer leaves.</summary>
    private HeadlessGame KillAndRestart(string errand, Func<AccountService.Call, bool> isLast)
    {
        // Setting the result succeeds only once, so just the first matching call is held and the
        // restarted game can repeat it freely. Continuations run elsewhere, as the thread that
        // sets it blocks right afterwards.
        var reached = new TaskCompletionSource<bool>(TaskCreationOptions.RunContinuationsAsynchronously);
        using var dead = new ManualResetEventSlim();
        var script = Service.Script;
        Service.Script = (call, answer) =>
        {
            // The answer is fetched before the wait, so the service has already made its change
            // when the process dies.
            ServiceResponse response = script?.Invoke(call, answer) ?? answer();
            if (isLast(call) && reached.TrySetResult(true))
                dead.Wait(Patience);
            return response;
        };

        LoopbackServer server = Serve();
        var machine = new TestMachine();
        Directory.CreateDirectory(machine.DataFolder);
        File.WriteAllText(Path.Combine(machine.DataFolder, Settings.FileName), $$"""{"Account.Address":"{{server.Address}}"}""");
        // Leaving the block ends the process, and that happens only after the chosen call was
        // reached. Releasing the answer any earlier could let the process receive it.
        using (new HeadlessProcess(errand, machine.DataFolder))
            Within(reached.Task);
        dead.Set();

        // The new game opens the folder just as the dead process left it.
        machine.Medium = new SqliteMedium(machine.DataFolder, Assert.Fail);
        return Join(server.Address, machine);
    }
}
