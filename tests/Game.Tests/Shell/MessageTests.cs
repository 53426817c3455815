/*
 * Tests dialogs, toasts and video offers by what the player sees and which callbacks run. The
 * constructor starts a game without ads, moves it to an empty screen and closes whatever opened by
 * itself. Ask then shows the message panel and fills it, with callbacks that write into the shared
 * list of answers. Tests compare that list as a whole, so a missing, repeated or wrong answer
 * fails them. The nested offer opens up protected parts of the video view so that a reward can be
 * reported without an ad.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Rewards;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Shell;

public sealed class MessageTests : IDisposable
{
    /// <summary>
    /// With no ads on this machine, a request for a reward video is refused, which the test of the
    /// dimmed button depends on.
    /// </summary>
    private readonly TestMachine _machine = new TestMachine().WithoutAds();
    private readonly HeadlessGame _game;
    private readonly List<string> _answers = [];

    public MessageTests()
    {
        _game = HeadlessGame.Start(_machine);
        // Whatever the home screen has to say comes first.
        _game.ShowEmptyScreen();
        _game.Advance(1);
        Ui.HideAllViews();
    }

    private IUiManager Ui => _game.Get<IUiManager>();

    public void Dispose()
    {
        _game.Dispose();
        _machine.Dispose();
    }

    /// <summary>
    /// With hideOnAction false, only the answer Yes leaves the dialog open. In the last row the
    /// buttons are swapped, so Ignore shows Yes and the dialog stays; in the fourth, Ignore shows
    /// No and closes it.
    /// </summary>
    [Theory]
    [InlineData("", false, true, "Action", "Yes", false)]
    [InlineData("", false, false, "Action", "Yes", true)]
    [InlineData("No", false, true, "Accept", "Yes", false)]
    [InlineData("No", false, false, "Ignore", "No", false)]
    [InlineData("No", true, false, "Accept", "No", false)]
    [InlineData("No", true, false, "Ignore", "Yes", true)]
    public void A_button_gives_the_answer_it_shows(
        string second, bool swap, bool hideOnAction, string button, string answer, bool staysOpen)
    {
        UiView dialog = Ask(second, swap, hideOnAction);
        Assert.Equal(answer, _game.TextIn(button));
        // A dialog with a single answer gets a close button; one with two answers does not.
        Assert.Equal(second == "", _game.Shows("Message/Card/Close"));

        _game.Tap(button);

        Assert.Equal([answer], _answers);
        Assert.Equal(staysOpen, dialog.IsOpen);
    }

    [Fact]
    public void Escape_closes_a_dialog_only_if_it_has_a_close_button_and_gives_no_answer()
    {
        UiView dialog = Ask("No");
        _game.Press(Key.Escape);
        Assert.True(dialog.IsOpen);

        // Refills the same panel with a single answer, which brings the close button that Escape
        // needs.
        Ask("");
        _game.Advance(0.5);
        _game.Press(Key.Escape);
        Assert.False(dialog.IsOpen);
        Assert.Empty(_answers);
    }

    [Fact]
    public void A_dialog_that_was_asked_twice_and_pushed_aside_answers_a_double_tap_once()
    {
        // The first call swaps the buttons and the second does not. If the second call added its
        // callbacks to the earlier ones instead of replacing them, Accept would give No as well as
        // Yes.
        Ask("No", swap: true);
        UiView dialog = Ask("No");
        // Stacking the settings puts the dialog aside; hiding them brings it back, and its
        // callbacks must not have been attached twice on the way.
        UiView other = _game.Await(Ui.ShowPanel(ViewNames.Settings, ShowOrder.STACK))!;
        _game.Advance(1);
        Assert.False(dialog.IsOpen);
        other.Hide();
        _game.Advance(2);

        Vector2 accept = _game.Find("Accept").WorldCentre;
        _game.TapAt(accept);
        _game.TapAt(accept);

        Assert.Equal(["Yes"], _answers);
    }

    [Fact]
    public void A_double_click_does_not_answer_the_question_that_its_first_half_brought_up()
    {
        MessagePanel dialog = Ask("").Object.Get<MessagePanel>();
        // Replaces the callbacks from Ask. The answer to this question asks for the same panel
        // again, as a chain of questions would.
        dialog.Initialize(new MessageModel("Tea", "A glass?", "Yes"), () => Ui.ShowPanel("Message", ShowOrder.OVERRIDE_CURRENT).Forget());
        _game.Advance(0.6);
        Vector2 yes = _game.Find("Action").WorldCentre;

        _game.TapAt(yes);
        dialog.Initialize(new MessageModel("Tea", "With sugar?", "Yes"), () => _answers.Add("Sugar"));
        // 0.3 seconds after the new question the tap is ignored; after another 0.3 it is taken as
        // the answer to that question.
        _game.Advance(0.3);
        _game.TapAt(yes);
        Assert.Empty(_answers);

        _game.Advance(0.3);
        _game.TapAt(yes);
        Assert.Equal(["Sugar"], _answers);
    }

    [Fact]
    public void A_toast_lets_the_player_play_on_and_is_gone_in_time_also_when_it_came_back_while_leaving()
    {
        // The dialog stays open after its answer, so the toast still has a panel beneath it while
        // the times are measured.
        Ask("", hideOnAction: false);
        _game.Await(Ui.ShowErrorToast("First"));
        _game.Advance(1);
        _game.Tap("Action");
        Assert.Equal(["Yes"], _answers);
        UiView toast = Ui.CurrentPanelView!;
        _game.AdvanceUntil(() => toast.State == DisplayableLayoutStateEnum.Hiding);

        // Asked for while the toast is leaving, so the same view has to turn round and get its
        // full time again.
        _game.Await(Ui.ShowAlertToast("Second"));
        _game.Advance(1.95);
        Assert.True(toast.IsOpen && _game.Shows("Second"));
        // A new text starts the time afresh: the toast is still up 1.9 seconds after this call and
        // hidden at 2.3, although the second text had already used 1.95.
        _game.Await(Ui.ShowAlertToast("Third"));
        _game.Advance(1.9);
        Assert.True(toast.IsOpen && _game.Shows("Third"));
        _game.Advance(0.4);
        Assert.Equal(DisplayableLayoutStateEnum.Hidden, toast.State);
    }

    [Fact]
    public void A_notice_that_cannot_be_formatted_is_logged_and_shown_as_it_is()
    {
        var toast = _game.Await(Ui.ShowPanel("ErrorToast", ShowOrder.OVERRIDE_CURRENT))!.Object.Get<ErrorToast>();
        _game.Advance(0.3);

        toast.ShowErrorMessage("{0} and {1}", "tea", "dates");
        Assert.True(_game.Shows("tea and dates"));

        // Two places but one argument: the pattern is shown unchanged, and a single error line
        // holds both the pattern and the argument.
        toast.ShowErrorMessage("{0} and {1}", "tea");
        Assert.Equal("{0} and {1}", toast.Object.FindInChildren<Text>().Single().Value);
        Assert.Single(_game.Errors, line => line.Contains("  =======  {0} and {1} ---- tea"));
    }

    [Fact]
    public void Without_a_video_its_button_is_dimmed_and_says_why()
    {
        var offer = _game.App.Stage.Root.AddChild("Offer").Add<VideoOffer>();
        offer.VideoError += () => _answers.Add("error");

        Assert.False(offer.PlayRewardVideo(AdPlace.FreeCoin, 25));
        _game.Advance(0.3);

        Assert.Equal(0.4f, _game.Find("Video").Alpha);
        Assert.Equal(["error"], _answers);
        Assert.True(_game.Shows(LocalizationUtils.GetLocalizedString(LocalizeStringKey.Alert.VideoUnavailableAlert)));
    }

    [Theory]
    [InlineData(true, false, 25, "finished")]
    [InlineData(true, true, 0, "own reward")]
    [InlineData(false, false, 0, "")]
    public void A_video_pays_coins_or_the_popups_own_reward_unless_the_popup_has_closed(bool isOpen, bool hasOwn, int coins, string told)
    {
        // Hangs the offer straight on the stage, without the view manager, so the test alone
        // decides whether it counts as open.
        var offer = _game.App.Stage.Root.AddChild("Offer").Add<VideoOffer>();
        offer.VideoFinished += () => _answers.Add("finished");
        int before = CurrencyController.GetBalance();
        offer.PlayRewardVideo(AdPlace.FreeCoin, 25, hasOwn ? () => _answers.Add("own reward") : null);

        // An inactive object stands for a popup that closed while the video ran. It must get
        // neither coins nor a callback.
        offer.Object.SetActive(isOpen);
        // Reports the reward directly, so the outcome does not depend on an ad having played.
        offer.ReportReward();

        Assert.Equal((before + coins, told), (CurrencyController.GetBalance(), string.Concat(_answers)));
    }

    /// <summary>
    /// An open message panel is filled again rather than doubled. The wait at the end matters,
    /// because a tap that follows the opening too closely is ignored.
    /// </summary>
    private UiView Ask(string second, bool swap = false, bool hideOnAction = true)
    {
        UiView dialog = _game.Await(Ui.ShowPanel("Message", ShowOrder.OVERRIDE_CURRENT))!;
        dialog.Object.Get<MessagePanel>().Initialize(
            new MessageModel("Tea", "Another glass?", "Yes", second), () => _answers.Add("Yes"), () =>
                _answers.Add("No"), true, swap, hideOnAction);
        _game.Advance(0.4);
        return dialog;
    }

    private sealed class VideoOffer : VideoContainView
    {
        protected override bool InGameRv => false;

        public void ReportReward() => OnVideoRewarded();

        protected override void Build() => VideoButton = Object.AddButton("Video", null, ButtonLook.Lapis, Icons.Video);

        protected override void SetVideoButtonListener()
        {
        }

        /// <summary>
        /// Loading and a usable button exclude each other, so the flag is passed on inverted.
        /// </summary>
        protected override void SetLoadingActive(bool active) => SetVideoBtnActive(!active);
    }
}
