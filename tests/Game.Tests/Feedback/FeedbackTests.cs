/*
 * Follows a player's rating and written feedback from the popup to the service or the store page.
 * The tests prepare a TestMachine, start a game on it, tap through the views, and then compare
 * toasts, reported events and the messages that the feedback endpoint kept. A recurring rule is
 * that typed text survives a failed sending and that a message arrives once. Network, storage and
 * platform settings belong to the machine, and those needed at start must be set before the game
 * is created.
 */
using System.Net;
using System.Net.Sockets;
using System.Text.Json.Nodes;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Feedback;
using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Game.Tests.LiveOps;
using Quorvanta.Headless;
using Quorvanta.Services;
using Quorvanta.Services.Feedback;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Tests.Feedback;

public sealed class FeedbackTests : IDisposable
{
    /// <summary>
    /// Persian letters and quotation marks, so the text has to survive both encoding and JSON
    /// escaping.
    /// </summary>
    private const string Comment = "چراغ‌ها \"روشن‌تر\" باشند";

    private readonly TestMachine _machine = HomeRig.AtLevel(3, language: "Persian");
    /// <summary>
    /// Assigned by each test once its machine is prepared; Dispose relies on that.
    /// </summary>
    private HeadlessGame _game = null!;

    private IReadOnlyList<string> Received => _machine.Services.Endpoint<FeedbackEndpoint>().Messages;

    public void Dispose()
    {
        // The game runs on the machine, so it is closed first.
        _game.Dispose();
        _machine.Dispose();
    }

    [Fact]
    public void Two_stars_and_a_comment_reach_the_service_at_the_second_try()
    {
        // The form comes late: the rating popup is gone by then.
        OpenRating();
        _game.App.Assets.BeforeLoad = key => key == "Views/Criticism" ? Wait.Frames(40) : Task.CompletedTask;
        _game.Tap("Star 2");
        _game.Tap("Submit");
        // Sent with no comment written, which fails at once with its own toast and accounts for
        // the first of the two reported failures.
        _game.TapWhenReady("Send");
        _game.Advance(0.5);
        Assert.True(_game.Toasts(Alert.FeedbackFailedAlert));

        _game.Tap("Comment");
        _game.Type(Comment);
        _machine.Network.Answer("/feedback/", status: 500);
        _game.Tap("Send");
        _game.Advance(0.5);
        // The comment must still stand in the form after the server error, since the next sending
        // does not type it again.
        Assert.True(_game.Toasts(Alert.ServerUnAvailableAlert) && _game.Shows(Comment));
        _game.SavePicture("liveops/feedback-failed");

        _machine.Network.ClearScripts();
        _game.Tap("Send");
        _game.Advance(0.5);
        Assert.Equal((true, false), (_game.Toasts(Alert.FeedbackThanksAlert), _game.Shows("Criticism")));
        // Compares names, values and their order in the JSON, and Single shows that neither failed
        // attempt left a message behind.
        Assert.Equal(
            ["language=Persian", $"game_user={Prefs.FullPlayFabId}", "package_name=com.example.quorvanta", "rate=2", $"comment={Comment}"],
            JsonNode.Parse(Assert.Single(Received))!.AsObject().Select(member => $"{member.Key}={member.Value}"));
        Assert.Equal(["fail", "fail", "success"], _game.Reported("feedback_submitted", "result"));
        Assert.Equal(["rate 2"], _game.Reported(AnalyticsEventNames.RateUsResponded, "response", "star_count"));
    }

    /// <summary>
    /// No answer at all leads to the slow network toast. A connection closed without a word, a body
    /// cut after 1 of 100 bytes, an error status and a redirect all count as an unavailable server.
    /// </summary>
    [Theory]
    [InlineData(null, false)]
    [InlineData("", true)]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n{", true)]
    [InlineData("HTTP/1.1 500 Oops\r\nContent-Length: 0\r\n\r\n", false)]
    [InlineData("HTTP/1.1 302 Found\r\nContent-Length: 0\r\n\r\n", false)]
    public void The_text_outlasts_a_real_server_that_is_slow_cut_or_broken(string? answer, bool hangsUp)
    {
        // Port 0 lets the system pick a free port, which is why the address is read back from the
        // listener.
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        _machine.Settings.With("Feedback.CommentUrl", $"http://{server.LocalEndpoint}/feedback/comments/");
        // Lets requests leave through real sockets without a proxy. It is set before
        // WriteFromSettings, which starts the game.
        _machine.Adjust = options =>
            options with { HttpHandler = new InProcessHandler(_machine.Services, () => new SocketsHttpHandler { UseProxy = false }) };
        WriteFromSettings();
        _game.Tap("Send");
        // A second tap on the same spot while the first request is under way; the single reported
        // failure at the end shows that it sent nothing more.
        _game.TapAt(_game.Find("Send").WorldCentre);
        // The socket works in real time, so advancing the game's clock alone would not bring the
        // connection in.
        _game.AdvanceUntil(server.Pending, realTime: true);
        Assert.True(_game.Shows("Send/Waiting"));

        using Socket connection = server.AcceptSocket();
        if (answer is not null)
            connection.Send(System.Text.Encoding.ASCII.GetBytes(answer));
        else
            _game.Advance(30);
        // Without an answer, 30 game seconds pass so that the request runs into its time limit.
        if (hangsUp)
            connection.Close();

        _game.AdvanceUntil(
            () => _game.Toasts(answer is null ? Alert.SlowNetworkAlert : Alert.ServerUnAvailableAlert), realTime: true);
        Assert.True(_game.Shows(Comment) && _game.Find("Send").Get<Button>().CanBeUsed);
        Assert.Equal(["fail"], _game.Reported("feedback_submitted", "result"));
    }

    [Fact]
    public void A_service_that_takes_its_time_has_the_message_once()
    {
        WriteFromSettings();
        // The answer takes 8 seconds. The game must wait that long without giving up or sending
        // the message again.
        _machine.Network.AnswerSeconds = 8;
        _machine.Network.Answer(".probe.");
        _game.Tap("Send");
        _game.Advance(8.5);
        Assert.True(_game.Toasts(Alert.FeedbackThanksAlert));
        Assert.Single(Received);
    }

    [Fact]
    public void A_form_closed_while_it_sends_says_nothing_and_opens_empty()
    {
        WriteFromSettings();
        _machine.Network.Delay("/feedback/", seconds: 2);
        _game.Tap("Send");
        _game.Tap("Criticism/Close");
        // Three seconds exceed the delay of two, so a request that was still alive would have
        // arrived by now. Closing the form cancelled it, without a report.
        _game.Advance(3);
        Assert.Equal("Settings", _game.Prompt());
        Assert.Empty(Received);
        Assert.Empty(_game.Reported("feedback_submitted"));

        _game.Tap("Feedback");
        Assert.Equal(("Criticism", false, false), (_game.Prompt(), _game.Shows(Comment), _game.Shows("Send/Waiting")));
    }

    [Fact]
    public void The_text_outlasts_the_toast_about_a_full_disk()
    {
        WriteFromSettings();
        ((MemoryMedium)_machine.Medium).RefusesWrites = true;
        // Changing a stored value makes the game write to the disk that refuses, and this brings
        // up the error toast over the form.
        Prefs.LastLevelScore++;
        _game.WaitFor("ErrorToast/Message");
        _game.Advance(1);
        // Typed while the toast is up, to show that the form keeps both its text and the input.
        _game.Type("!");

        _game.Advance(3);
        Assert.True(_game.Shows(Comment + "!"));
    }

    [Fact]
    public void The_service_keeps_nothing_that_comes_without_its_token()
    {
        _game = HeadlessGame.StartEmpty(_machine);
        // Asks the service directly, past the game's own client, so the token is the one thing
        // that differs between the two requests.
        HttpStatusCode Post(string token) => _machine.Services.Answer(new ServiceRequest(
            HttpMethod.Post, new Uri(_machine.Settings.Get("Feedback.CommentUrl")),
            new Dictionary<string, string> { ["Authorization"] = $"Token {token}" }, """{"comment":"Hello"}"""u8.ToArray())).Status;

        Assert.Equal((HttpStatusCode.Unauthorized, HttpStatusCode.Created), (Post("guess"), Post(_machine.Settings.Get("Feedback.Token"))));
        Assert.Single(Received);
    }

    [Fact]
    public void Five_stars_open_the_store_once_and_closing_means_later()
    {
        OpenRating();
        // Leaving by Escape is reported as "later" and does not prevent the popup from being
        // opened again.
        _game.Press(Key.Escape);
        _game.Advance(1);
        _game.Open(tester => tester.ShowRateGame());
        _game.Tap("Star 5");
        // The position is taken beforehand because the first tap closes the popup; the second then
        // hits the bare spot and must not open the store again.
        Vector2 submit = _game.Find("Submit").WorldCentre;
        _game.TapAt(submit);
        _game.TapAt(submit);

        Assert.Equal("", _game.Prompt());
        Assert.Equal(["https://play.stores.example/store/apps/details?id=com.example.quorvanta"], _machine.Platform.OpenedUrls);
        Assert.Equal(["later", "rate 5"], _game.Reported(AnalyticsEventNames.RateUsResponded, "response", "star_count"));
    }

    /// <summary>
    /// If the application takes the link, nothing more is opened. If it refuses, the web page
    /// follows, so both addresses are recorded. An unknown store opens nothing.
    /// </summary>
    [Theory]
    [InlineData("CafeBazaar", true, "bazaar://details?id=ID")]
    [InlineData("Myket", false, "myket://comment?id=ID https://myket.stores.example/app/ID")]
    [InlineData("Unknown", true, "")]
    public void A_store_is_tried_by_its_application_first(string buildType, bool isInstalled, string opened)
    {
        _game = HeadlessGame.Start(_machine);
        _machine.Settings.With("Signing.Issuer", "ID");
        _machine.Platform.TakesLinks = isInstalled;
        _game.Await(StorePage.OpenAsync(_game.Get<IUiManager>(), buildType));
        Assert.Equal(opened, string.Join(' ', _machine.Platform.OpenedUrls));
    }

    private void OpenRating()
    {
        _game = HeadlessGame.Start(_machine);
        _game.Open(tester => tester.ShowRateGame());
    }

    /// <summary>
    /// Leaves the feedback form open with Comment typed and not yet sent. The pauses let each view
    /// finish appearing before the next tap.
    /// </summary>
    private void WriteFromSettings()
    {
        _game = HeadlessGame.Start(_machine);
        _game.Advance(1);
        _game.Tap("OpenSettings");
        _game.Advance(1);
        _game.Tap("Feedback");
        _game.Advance(1);
        _game.Type(Comment);
    }
}
