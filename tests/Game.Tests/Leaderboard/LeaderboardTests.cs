/*
 * Drives the leaderboard panel as a player would and checks what the screen shows against the
 * account service, the preferences and the coins. A test calls Begin to set up the player and the
 * rivals, then Open, and after that taps, scrolls, switches tabs or moves the clocks. Animations
 * and network answers need time, so the waits between an action and its check are part of the
 * test. RankAndPrize reads a card, and Claim walks through the prize screen.
 */
using Quorvanta.Game.Account;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Leaderboard;

public sealed class LeaderboardTests : LeaderboardRig
{
    [Fact]
    public void A_week_among_120_players_is_won_and_its_prize_is_paid_once_days_later()
    {
        Begin(rivals: 119, place: 2);
        Open();
        Assert.Equal("نیلوفر 18.2K +1,000 1", Game.TextIn("Step 1"));
        Assert.Equal($"{Say("LEADERBOARD/YOU")} {Id[..6]} 18.2K +700 2", Game.TextIn("Step 2"));
        // Place 10 is the last with a prize, so row 11 gives its rank alone.
        Assert.Equal(("10 +200", "11"), (RankAndPrize("Row 10"), RankAndPrize("Row 11")));
        // Fifteen rows are made at first and scrolling adds the rest. No card is pinned, since the
        // player already stands on a step.
        Assert.Equal((15, false), (RowCount, Game.Shows("Pinned")));
        Assert.Equal(CountdownTimer.Format(new TimeSpan(2, 8, 29, 0)), Game.TextIn("WeeklyTimer"));

        SwitchTo("AllTime", seconds: 3);
        Assert.Equal(($"2 {Id[..6]} 181.5K", false), (Game.TextIn("Row 2"), Game.Shows("Step 1")));
        for (int turn = 0; turn < 20; turn++)
            Scroll(notches: 8, seconds: 0.2);
        // The list ends at 100 although 120 players take part.
        Assert.True(RowCount == 100 && IsInView(100));
        Assert.Equal(["weekly", "global"], Game.Events.Where(e => e.Name == "tab_selected").Select(e => e.Properties["tab_name"]));
        Close();
        Assert.False(Game.Shows("OpenLeaderboard/Badge"));

        // The login ends only after the home screen has appeared, as with a service far away.
        SetClocks(WeekEnd.AddDays(3));
        Game.Machine.Network.Delay("/Client/Login", seconds: 2);
        Restart(Game);
        Game.WaitFor("OpenLeaderboard/Badge");
        // Read before the panel opens, so that the difference after the claim is the prize alone.
        int before = Coins;
        Open();
        Claim();
        Assert.Equal((before + 700, false, true), (Coins, Game.Shows("Prize"), Game.Shows(Say("LEADERBOARD/NOBODY/HEADING"))));

        // A killed game must not pay again: the coins stay at before + 700, and nothing is left of
        // the currency at the service.
        Restart(Game, kill: true);
        Game.Advance(3);
        Open();
        Assert.Equal((before + 700, false, 0), (Coins, Game.Shows("Prize"), Service.Currency(Id, "WG")));
    }

    /// <summary>
    /// A prize of 200 waits in the preferences while the tutorial is still unseen, so the panel
    /// shows the tutorial first and the prize only after its OK.
    /// </summary>
    [Fact]
    public void The_prize_comes_after_the_tutorial_and_one_that_arrives_meanwhile_is_not_lost()
    {
        Begin(rivals: 2);
        (Prefs.SeenWeeklyLeaderboardTutorial, Prefs.WeeklyChallengeReward) = (false, 200);
        int before = Coins;
        Open();
        Assert.False(Game.Shows("Prize"));
        Game.Tap("LeaderboardTutorial/OK");
        Game.WaitFor("Prize");

        // Added while the prize of 200 is on screen. The first claim takes only the 200 it showed
        // from the stored sum, 700 - 200 = 500, and the rest comes up as a second prize.
        Prefs.WeeklyChallengeReward += 500;
        Claim();
        Assert.Equal((before + 200, 500), (Coins, Prefs.WeeklyChallengeReward));
        Claim();
        Assert.Equal((before + 700, false), (Coins, Game.Shows("Prize")));

        Close();
        Open();
        Assert.False(Game.Shows("LeaderboardTutorial"));
        Game.Tap("Leaderboard/Help");
        Game.WaitFor("LeaderboardTutorial");
    }

    [Fact]
    public void The_list_goes_to_place_18_whose_pinned_card_gives_way_to_the_row_and_returns()
    {
        Begin(rivals: 40, place: 18);
        // After 0.2 seconds the scroll to the player's place has hardly begun: row 4 is still in
        // view, and neither row 18 nor the pinned card shows.
        Open(seconds: 0.2);
        Assert.Equal((15, false, false), (RowCount, Game.Shows("Pinned"), Game.Shows("Row 18")));
        Assert.True(Game.Shows("Row 4"));

        Game.Advance(2.5);
        Assert.Equal((true, false), (IsInView(18), Game.Shows("Pinned")));
        // Negative notches go towards the top and push row 18 out of view, which brings the card
        // back. Place 18 wins nothing, so the card reads its rank alone.
        Scroll(notches: -3);
        Assert.Equal("18", RankAndPrize("Pinned"));
        Scroll(notches: 3);
        Assert.False(Game.Shows("Pinned"));
    }

    /// <summary>
    /// The rows made at first stop short of place 57, so the panel cannot scroll there until the
    /// player's own scrolling has made that row.
    /// </summary>
    [Fact]
    public void A_row_that_is_made_later_is_scrolled_to_without_pulling_the_list_away()
    {
        Begin(rivals: 80, place: 57);
        Open();
        SwitchTo("AllTime");
        // All-time rows count from place 1, so 57 rows mean that the player's row exists. Until
        // then no card may be pinned.
        while (RowCount < 57)
        {
            Assert.False(Game.Shows("Pinned"));
            Scroll(notches: 1, seconds: 0.25);
        }

        Game.Advance(2.5);
        Assert.True(IsInView(57));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_players_own_scrolling_ends_the_scroll_and_the_card_is_pinned_all_the_same(bool byWheel)
    {
        Begin(rivals: 30, place: 18);
        // After 0.9 seconds the panel is still scrolling to place 18 by itself, and the input
        // below interrupts it.
        Open(seconds: 0.9);
        // The drag passes through ten points, with y running from 1000 to 1000 + 80 * 9 = 1720.
        // Like the ten notches back, it takes the list to its top.
        if (byWheel)
            Scroll(notches: -10);
        else
            Game.Drag([.. Enumerable.Range(0, 10).Select(step => new Vector2(540, 1000 + 80 * step))]);

        Assert.True(Game.Shows("Pinned"));
        Game.Advance(3);
        // Still at the top three seconds later, so the interrupted scroll has not resumed.
        Assert.Equal(0, List.Offset);
    }

    [Fact]
    public void Outside_the_first_hundred_the_pinned_card_stays_and_a_missing_name_is_not_stored()
    {
        Begin(rivals: 110, place: 105);
        // The account has no name at the service, so the card shows the first six characters of
        // the id. These must not overwrite the stored name.
        Prefs.UserDisplayName = "Kept";
        Prefs.SetUserAvatar("Fox");
        Open();
        for (int turn = 0; turn < 20; turn++)
            Scroll(notches: 8, seconds: 0.2);
        Assert.Equal(($"105 {Id[..6]} 7.9K", true), (Game.TextIn("Pinned"), IsInView(100)));
        Assert.Equal(("Kept", "Fox"), (Prefs.UserDisplayName, Prefs.UserAvatar));

        // Once the service knows a name and an avatar, the answer that comes with the other tab
        // replaces the stored ones.
        Service.Change(Id, account => (account.DisplayName, account.AvatarUrl) = ("Roya", "Owl"));
        SwitchTo("AllTime");
        Assert.Equal(("Roya", "Owl"), (Prefs.UserDisplayName, Prefs.UserAvatar));
    }

    [Fact]
    public void Tabs_wait_for_the_answer_and_a_closed_page_says_nothing_more()
    {
        Begin(rivals: 5);
        // The failure takes four seconds, far longer than the 0.1 given to the tab switch, so the
        // panel is caught loading with the weekly steps still on show.
        Game.Machine.Network.Answer("GetLeaderboard", status: 503, afterSeconds: 4);
        Open();
        SwitchTo("AllTime", seconds: 0.1);
        Assert.True(IsLoading && Game.Shows("Step 1"));

        // Hidden and back within a frame, so that it is the same page that the failure must not touch.
        Game.Machine.Network.ClearScripts();
        IUiManager ui = Game.Get<IUiManager>();
        ui.HideAllViews();
        Game.Await(ui.ShowPanel(ViewNames.Leaderboard, ShowOrder.OVERRIDE_CURRENT));
        Game.Advance(1);
        // With the stored board emptied, a failure that reached the page would have nothing to
        // fall back on and would show the error toast.
        Prefs.CacheLeaderBoard(LeaderboardPageType.WeekTopPlayers, "");
        // Thirteen checks a second apart outlast the four-second delay, so the failure comes due
        // while the reopened page is being watched.
        for (int second = 0; second < 13; second++)
        {
            Assert.Equal((2, false), (RowCount, Game.Shows("ErrorToast")));
            Game.Advance(1);
        }
    }

    [Fact]
    public void Without_the_weekly_board_the_panel_opens_on_all_time_where_only_the_pinned_card_has_a_prize()
    {
        Begin(rivals: 20, place: 10);
        RemoteConfigController.Instance.WeeklyLeaderboardConfig.IsWeeklyLeaderboardEnabled = false;
        Open(seconds: 3);
        Assert.False(Game.Shows("Tabs/Weekly") || Game.Shows("WeeklyTimer") || Game.Shows("Help"));
        // Place 10 is worth 200 in the week, but an all-time row carries no amount. The +200 is
        // therefore looked for in the list's parent, which holds the pinned card too.
        Assert.Equal("10", RankAndPrize("Row 10"));
        Assert.Contains(List.Object.Parent!.Branch(), shown => shown.Name == "Amount" && shown.Get<Text>().Value == "+200");

        Game.Tap("Leaderboard/Share");
        Game.WaitFor("ShareSheet");
    }

    [Fact]
    public void A_week_that_ends_under_the_players_eyes_gives_way_to_the_next()
    {
        Begin(rivals: 5);
        SetClocks(WeekEnd.AddSeconds(-3));
        Open();
        Assert.Equal(2, RowCount);
        // The service is put exactly on the boundary, and three seconds let the panel notice it.
        // The new week has no scores yet, and its seven days have already lost a few seconds,
        // hence 6 days, 23 hours and 59 minutes.
        Service.Clock.SetUtcNow(WeekEnd);
        Game.Advance(3);
        Assert.Equal((0, CountdownTimer.Format(new TimeSpan(6, 23, 59, 0))), (RowCount, Game.TextIn("WeeklyTimer")));
    }

    /// <summary>
    /// Takes one player through boards that grow from empty to full and then get no answer. The
    /// states build on each other, so the Look calls must keep their order.
    /// </summary>
    [Theory]
    [InlineData("Persian")]
    [InlineData("English")]
    public void Boards_of_every_size_keep_each_name_on_one_line(string language)
    {
        Begin(rivals: 0, language: language);
        Look("empty", Say(LocalizeStringKey.Alert.LeaderboardEmptyAlert));

        ScoreHandler.SetTotalScore(4300);
        ScoreHandler.SetTotalWeekScore(Rival.ScoreAt(28) + 50);
        PlayFabController.UpdatePlayerLevel();
        Look("alone");
        Rival.Crowd(1);
        Look("two");
        Rival.Crowd(102);
        Service.Change(Id, account => account.DisplayName = language == "Persian" ? "رویا" : "Roya");
        Look("full");

        // A refused request alone is not enough for the error. The stored boards of both tabs are
        // emptied too, so that nothing can be shown in place of an answer.
        Game.Machine.Network.Refuse("GetLeaderboard");
        Prefs.CacheLeaderBoard(LeaderboardPageType.WeekTopPlayers, "");
        Prefs.CacheLeaderBoard(LeaderboardPageType.TopPlayers, "");
        Look("no-answer", Say(LocalizeStringKey.Alert.GeneralProblemAlert));

        // Checks both tabs in one state and closes the panel, so that the next state begins with a
        // new opening. A null toast means that none may show.
        void Look(string name, string? toast = null)
        {
            Open(seconds: 0.6);
            foreach (string tab in (string[])["Weekly", "AllTime"])
            {
                SwitchTo(tab, seconds: 0.6);
                Assert.Equal(toast, Game.Shows("ErrorToast") ? Game.TextIn("ErrorToast") : null);
                Game.Advance(2.5);
                Game.SavePicture($"leaderboard/{language}-{name}-{tab}");
                // A name may shrink to fit, but not below 27. Its height must stay under 1.5 times
                // its size, for example under 60 at size 40, which a second line would exceed.
                Assert.All(Game.FindAll("NameBox/Name").Select(shown => shown.Get<Text>()), text => Assert.True(
                    !text.Overflows && text.ShownSize >= 27 && text.PreferredHeight < 1.5f * text.Size, text.Value));
            }

            Close();
        }
    }

    /// <summary>
    /// The board is as empty as for a new player, yet somebody who has signed out must read the
    /// sign-out text and neither the alert nor the description of an empty board.
    /// </summary>
    [Theory]
    [InlineData("Persian")]
    [InlineData("English")]
    public void Who_has_signed_out_is_not_promised_a_place(string language)
    {
        Begin(rivals: 0, language: language);
        Game.SignInWithGoogle();
        SignOut(Game);
        Open(seconds: 0.6);
        Assert.False(Game.Shows(Say(LocalizeStringKey.Alert.LeaderboardEmptyAlert)));
        Game.Advance(4);
        Game.SavePicture($"leaderboard/{language}-signed-out");
        Assert.Equal((false, true), (Game.Shows(Say("LEADERBOARD/NOBODY/DESC")), Game.Shows(Say("POPUP/SAVE/SIGN_OUT_DESC"))));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void While_the_service_does_not_say_where_an_account_belongs_only_who_has_signed_out_reads_so(bool hasSignedOut)
    {
        Begin(rivals: 0);
        if (hasSignedOut)
        {
            Game.SignInWithGoogle();
            SignOut(Game);
        }

        // Set before the restart, so that the new start gets no account details and the text
        // depends on what the game itself remembers about signing out.
        Service.Fail("GetAccountInfo");
        Restart(Game);
        Game.Advance(1);
        Open(seconds: 4);
        Assert.True(Game.Shows(Say(hasSignedOut ? "POPUP/SAVE/SIGN_OUT_DESC" : "LEADERBOARD/NOBODY/DESC")));
    }

    [Theory]
    [InlineData("Persian")]
    [InlineData("English")]
    public void A_cut_name_has_its_dots_where_it_was_cut(string language)
    {
        (string Name, bool EndsOnTheLeft)[] names =
            [("Christopher Alexanderson", false), ("عبدالرحمن بن عبدالعزیز", true), ("Alexander the Great کبیر", false)];
        // Six rivals share three names by index % 3: indices 0 and 3 get the first, 1 and 4 the
        // second, 2 and 5 the third. Hence the two cards expected for a name.
        Rival[] rivals = Begin(rivals: 6, language: language);
        foreach ((int index, Rival rival) in rivals.Index())
            Service.Change(rival.Id, account => account.DisplayName = names[index % 3].Name);
        Open(seconds: 2);
        Game.SavePicture($"leaderboard/{language}-cut-names");

        Assert.All(names, name =>
        {
            // The end of the name is cut off, so its cards are found by the first character, which
            // differs between the three names.
            Text[] cards =
                [.. Game.FindAll("NameBox/Name").Select(shown => shown.Get<Text>()).Where(text => text.Value[0] == name.Name[0])];
            Assert.Equal(2, cards.Length);
            // The dots are the last three characters of the text, but where they appear depends on
            // its direction. A name that begins in Arabic script has them left of its first
            // character; one that begins in Latin script has them on the right, even if it ends in
            // Arabic script.
            Assert.All(cards, text => Assert.Equal(
                ("...", name.EndsOnTheLeft),
                (text.Value[^3..], text.CharacterBounds(text.Value.Length - 1).Left < text.CharacterBounds(0).Left)));
        });
    }

    /// <summary>
    /// Gives "10 +200" for a card with a prize and "11" for one without. The amount is read only if
    /// it is shown.
    /// </summary>
    private string RankAndPrize(string card) =>
        Game.TextIn($"{card}/Rank") + (Game.Shows($"{card}/Amount") ? " " + Game.TextIn($"{card}/Amount") : "");

    /// <summary>
    /// Pays the one prize on screen, checking on the way that neither the tabs nor the play button
    /// show behind it. The last second gives a further prize time to appear.
    /// </summary>
    private void Claim()
    {
        Game.TapThrough("Prize/Open");
        Assert.False(Game.Shows("Leaderboard/Tabs") || Game.Shows("Home/Play"));
        Game.TapThrough("Prize/Claim");
        Game.Advance(1);
    }
}
