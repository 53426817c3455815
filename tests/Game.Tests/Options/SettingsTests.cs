/*
 * Exercises the settings panel in a headless game: its switches, links, hidden developer mode,
 * login phase and closing sound. The tests share one game field, and since xUnit builds a new
 * instance of the class for each test, none sees the game of another. A test usually changes the
 * configuration or platform first and then opens the panel through a helper, so that the panel is
 * built from the changed values.
 */
using Quorvanta.Game.Options;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Options;

public sealed class SettingsTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.Start();

    /// <summary>
    /// xUnit calls this after each test, which ends the game that the field initializer started.
    /// </summary>
    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_switch_keeps_its_position_into_the_next_run()
    {
        Open();
        _game.Tap("Settings/Music");

        _game.Restart(kill: true);
        Open();

        // Checks the stored state first and the drawn toggles next, since either could be right
        // while the other is not. Sound was not touched and shows that the switches are kept
        // apart.
        Assert.Equal((true, false), (Sound.Instance.IsEnabled, Music.Instance.IsEnabled));
        Assert.Equal((true, false), (_game.Find("Settings/Sound").Get<Toggle>().IsOn, _game.Find("Settings/Music").Get<Toggle>().IsOn));
    }

    [Fact]
    public void An_entry_shows_only_while_something_stands_behind_it()
    {
        SettingDialogConfig links = RemoteConfigController.Instance.Dialogs.Setting!;
        (links.EmailBtn, links.InstagramBtn!.Enable, links.WebsiteBtn!.Url) = (null, false, "");
        Open();

        Assert.DoesNotContain(["Email", "Instagram", "Website", "Vibration"], _game.Shows);
        Assert.True(_game.Shows("SaveGame"));
        Vector2 policy = _game.Find("PrivacyPolicy").WorldCentre;
        // Both taps land on one spot with no wait between them, yet a single address may be
        // opened.
        _game.TapAt(policy);
        _game.TapAt(policy);
        Assert.Equal([links.PrivacyPolicyBtn!.Url], _game.Machine.Platform.OpenedUrls);

        // The panel is closed before the change and opened again after it, so that the entry is
        // judged by the new value.
        _game.Press(Key.Escape);
        links.PrivacyPolicyBtn.Enable = false;
        Open();
        Assert.Equal((false, true), (_game.Shows("PrivacyPolicy"), _game.Shows("Feedback")));
    }

    /// <summary>
    /// Mail links lose their scheme and query, while web addresses are trimmed, given https where
    /// no scheme stands, and completed with a slash after a bare host. A market link leaves the
    /// clipboard empty, but the toast still appears.
    /// </summary>
    [Theory]
    [InlineData("Email", "mailto:hello@quorvanta.example?subject=Garden", "hello@quorvanta.example")]
    [InlineData("Email", "hello@quorvanta.example", "hello@quorvanta.example")]
    [InlineData("Website", "https://quorvanta.example/", "https://quorvanta.example/")]
    [InlineData("Website", " www.quorvanta.example", "https://www.quorvanta.example/")]
    [InlineData("Website", "quorvanta.example/@garden", "https://quorvanta.example/@garden")]
    [InlineData("Website", "market://details?id=quorvanta", "")]
    public void A_link_that_nothing_opens_is_answered_with_its_address_to_paste(string entry, string url, string copied)
    {
        SettingDialogConfig links = RemoteConfigController.Instance.Dialogs.Setting!;
        // Both entries get the same address, so one test body serves whichever the case taps.
        links.EmailBtn!.Url = links.WebsiteBtn!.Url = url;
        _game.Machine.Platform.TakesLinks = false;
        Open();

        _game.Tap($"Settings/{entry}");
        _game.Advance(0.6);

        _game.SavePicture($"settings/cannot-open-{entry}");
        Assert.Equal((true, true, copied), (_game.Shows("ErrorToast"), _game.Shows("Settings"), _game.Machine.Platform.ClipboardText));
    }

    [Fact]
    public void The_hidden_gesture_swaps_in_the_developer_switches_and_five_taps_swap_them_out()
    {
        Open();
        // Near misses: eight taps on Sound do not count as six, even though four on Music follow,
        // and neither do four.
        Tap(("Sound", 8), ("Music", 4), ("Sound", 4), ("Music", 4));
        Assert.False(Prefs.IsDeveloper);

        Tap(("Sound", 6), ("Music", 4));
        // Sound has been tapped 8 + 4 + 6 = 18 times and Music 4 + 4 + 4 = 12 times. Both counts
        // are even, so the switches end where they began.
        Assert.Equal((true, true, true), (Prefs.IsDeveloper, Sound.Instance.IsEnabled, Music.Instance.IsEnabled));
        Assert.False(_game.Shows("Settings/Sound") || _game.Shows("Section-Social"));
        Tap(("VerboseLog", 1), ("SpinnerInDevMode", 1), ("Development", 4));
        Assert.Equal((true, true, false), (Prefs.VerboseLog, DiagnosticsPreferences.UserDebugMode, Prefs.IsSpinnerInDevModeOn));
        // Four taps on Development are one too few; the fifth follows after the pause at the end
        // of Tap and still counts with them.
        Assert.True(Prefs.IsDeveloper);

        // Closed in the middle of the swap.
        _game.Tap("Development");
        _game.Press(Key.Escape);
        Open();
        Assert.Equal((false, false, true), (Prefs.IsDeveloper, _game.Shows("VerboseLog"), _game.CanTap("Settings/Sound")));
    }

    [Fact]
    public void The_login_phase_opens_the_login_above_the_settings()
    {
        IUiManager ui = _game.Get<IUiManager>();
        // Both views are fetched up front, and the phase is set before the settings are shown, so
        // that showing them leads on to the login.
        UiView settings = _game.Await(ui.GetView("Settings"))!;
        _game.Await(ui.GetView("LoginPanel"));

        settings.Object.Get<SettingPanel>().ChangePhase("login");
        _game.Await(ui.ShowPanel("Settings", ShowOrder.OVERRIDE_CURRENT));
        _game.Advance(1);

        Assert.Equal(("LoginPanel", true), (ui.CurrentPanelView!.ViewName, settings.IsOpen));
    }

    [Fact]
    public void Closing_clicks_once()
    {
        Open();
        // Opening the panel may have played sounds too, so the count is taken just before the
        // closing tap.
        int before = _game.App.Audio.Played.Count;

        _game.Tap("Settings/Close");

        Assert.Equal(before + 1, _game.App.Audio.Played.Count);
    }

    private void Open()
    {
        _game.Advance(1);
        _game.Tap("OpenSettings");
        _game.Advance(1);
    }

    /// <summary>
    /// Spreads the pairs into single taps in order, so ("Sound", 2), ("Music", 1) becomes Sound,
    /// Sound, Music. It lets time pass only after the last tap, which keeps one call together as
    /// one gesture.
    /// </summary>
    private void Tap(params (string Control, int Times)[] taps)
    {
        foreach (string control in taps.SelectMany(tap => Enumerable.Repeat(tap.Control, tap.Times)))
            _game.Tap($"Settings/{control}");
        _game.Advance(1.2);
    }
}
