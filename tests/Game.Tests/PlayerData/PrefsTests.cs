/*
 * Checks the rules of the static Prefs over a real store: defaults, saving by whole frames,
 * progress by language, old value formats and the account name. Most tests start a game on the
 * machine, set or read Prefs, and compare. Where something must survive, several games run one
 * after another on the same machine, whose medium and data folder carry the state across.
 * Disposing a game without Quit stands for a kill.
 */
using System.Globalization;
using System.Reflection;
using Quorvanta.Engine.Storage;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.PlayerData;

public sealed class PrefsTests : IDisposable
{
    private readonly TestMachine _machine = new();

    public void Dispose() => _machine.Dispose();

    [Fact]
    public void A_fresh_profile_has_its_defaults_and_reading_writes_nothing()
    {
        using var game = HeadlessGame.StartEmpty(_machine);
        Prefs.CurrentLanguage = "Persian";
        // Left out of the sweep below, so the rule that reading writes nothing is not checked for
        // these four.
        string[] needDeviceId = [nameof(Prefs.DeviceID), nameof(Prefs.Username), nameof(Prefs.UserPassword), nameof(Prefs.RunName)];

        foreach (PropertyInfo property in typeof(Prefs).GetProperties().ExceptBy(needDeviceId, property => property.Name))
            property.GetValue(null);
        // Changes are saved by the frame, so one has to pass before an empty medium proves
        // anything. The language set above must not leave a row either.
        game.Frame();

        Assert.Equal((290, 5, 3, true), (Prefs.Coins, Prefs.ExtraTarget, Prefs.FreeRewardHint, Prefs.IsThisChapterUnlocked(0)));
        Assert.Equal("2026-7-12", Prefs.LastDailyChallengeDate);
        Assert.Empty(((MemoryMedium)_machine.Medium).Rows);
    }

    [Fact]
    public void Saving_never_splits_a_frame_and_quitting_keeps_the_last_one()
    {
        using (var killed = HeadlessGame.StartEmpty(_machine))
        {
            Prefs.Coins = 300;
            killed.Frame();
            Prefs.Coins = 400;
            // The frame that set 400 has not ended, so even an explicit Save must leave it out;
            // the next start finds 300.
            killed.App.Store.Save();
        }

        using (var closed = HeadlessGame.StartEmpty(_machine))
        {
            Assert.Equal(300, Prefs.Coins);
            // Quit has to wait for this handler and save after it, or the 500 set a second later
            // would be lost.
            closed.App.OnQuit(async cancel =>
            {
                await Wait.RealSeconds(1, cancel);
                Prefs.Coins = 500;
            });
            closed.Quit();
        }

        using var game = HeadlessGame.StartEmpty(_machine);
        Assert.Equal(500, Prefs.Coins);
    }

    [Fact]
    public void A_store_that_cannot_be_opened_ends_the_game_with_its_reason()
    {
        // A directory in the place of the database file makes SQLite fail to open it, whatever
        // rights the test runs with.
        Directory.CreateDirectory(Path.Combine(_machine.DataFolder, SqliteMedium.FileName));
        _machine.Medium = new SqliteMedium(_machine.DataFolder, _ => { });
        using var game = HeadlessGame.Launch(_machine);

        // Waiting for an exit code comes first, because a null one would also pass as not equal to
        // 0.
        game.AdvanceUntil(() => game.App.ExitCode is not null, realTime: true);

        Assert.NotEqual(0, game.App.ExitCode);
        Assert.Contains(game.Errors, error => error.Contains("unable to open database file", StringComparison.Ordinal));
    }

    [Fact]
    public void Each_language_keeps_its_own_progress()
    {
        using var game = HeadlessGame.StartEmpty(_machine);
        Prefs.SetLevelsBaseOnLanguage([10, 20, 30, 40, 50]);
        Prefs.SetTotalScore("Turkish", 30);
        Prefs.SetExtraWords(["a", "b"], "English", 3);
        Prefs.SetExtraWords(["b", "c"], "English", 4);

        Prefs.CurrentLanguage = "Persian";
        Prefs.UnlockedLevel = 11;
        Prefs.TotalScoreOfCurrentLanguages = 120;
        Prefs.PreservePendingMainLevel(99);
        // The pending level 99 is beyond what is unlocked, so the start is held to level 11.
        Assert.Equal(11, Prefs.GetStartupRequestedMainLevel());

        Prefs.CurrentLanguage = "Arabic";
        Assert.Equal((30, 30, -1), (Prefs.UnlockedLevel, Prefs.LastPlayedLevel, Prefs.PendingMainLevel));
        // Arabic has no score of its own; the total is 30 from Turkish and 120 from Persian.
        Assert.Equal((0, 150), (Prefs.TotalScoreOfCurrentLanguages, Prefs.TotalScoreOfAllLanguages));
        // The words of levels 3 and 4 are joined, and "b", found in both, is listed once.
        Assert.Equal(["a", "b", "c"], Prefs.GetExtraWords("English"));
    }

    [Fact]
    public void An_old_value_waits_for_a_language_and_then_moves_there_once()
    {
        using var game = HeadlessGame.StartEmpty(_machine);
        game.App.Store.Encrypted.SetInt("lastPlayedLevel", 7);

        // The order of reads is the test: with no language the old 7 stays where it is, Persian
        // takes it over, English then finds nothing, and Persian still has it.
        int[] seen = [.. new[] { "", "Persian", "English", "Persian" }.Select(language =>
        {
            Prefs.CurrentLanguage = language;
            return Prefs.LastPlayedLevel;
        })];

        Assert.Equal([0, 7, 0, 7], seen);
    }

    /// <summary>
    /// The same moment may be stored in a fixed form or in that of the device's culture: 1404/1/1
    /// in the Persian calendar is 21 March 2025, and 3.04.2025 in Turkish is 3 April. A date in
    /// 1999 and an unreadable one both give 10 July 2026 at noon, while one in 2027 is brought back
    /// to 15 July 2026.
    /// </summary>
    [Theory]
    [InlineData("fa-IR", "2025-03-21T08:30:00.0000000", "2025-03-21 08:30")]
    [InlineData("fa-IR", "1404/1/1 8:30:00", "2025-03-21 08:30")]
    [InlineData("tr-TR", "3.04.2025 08:30:00", "2025-04-03 08:30")]
    [InlineData("en-US", "1/1/1999", "2026-07-10 12:00")]
    [InlineData("en-US", "soon", "2026-07-10 12:00")]
    [InlineData("en-US", "2027-07-15T08:30:00.0000000", "2026-07-15 12:00")]
    public void The_first_open_date_is_read_in_any_form_it_was_written_in(string culture, string stored, string expected)
    {
        _machine.Adjust = options => options with { Device = new DeviceFacts { Culture = new CultureInfo(culture) } };
        using var game = HeadlessGame.StartEmpty(_machine);
        DateTime date = DateTime.Parse(expected, CultureInfo.InvariantCulture);

        Prefs.FirstOpenTime = stored;
        Prefs.SetNotificationDateTime(1, "Coin", date);

        Assert.Equal(date, Prefs.GetNewFirstOpenAsDateTime());
        Assert.Equal(date, Prefs.GetNotificationDateTime(1, "Coin"));
    }

    [Fact]
    public void The_account_name_outlives_the_loss_of_the_store_or_of_the_id_file()
    {
        (string Name, string Password) first = Login();
        Assert.Matches("^[0-9A-F]{6}$", first.Name);
        Assert.EndsWith(first.Name + _machine.Settings.Get("Account.PasswordSuffix"), first.Password, StringComparison.OrdinalIgnoreCase);

        File.Delete(Path.Combine(_machine.DataFolder, DeviceIdentity.FileName));
        // This login takes the name from the store and must also write the id file again, since
        // the next one has nothing but that file to go by.
        Assert.Equal(first, Login());
        _machine.Medium = new MemoryMedium();
        Assert.Equal(first, Login());

        _machine.Medium = new MemoryMedium();
        File.Delete(Path.Combine(_machine.DataFolder, DeviceIdentity.FileName));
        Assert.NotEqual(first, Login());
        Assert.Equal("ffe9aaeaa2a2d5048174df0b80599ef0197ec024c4b051bc9860cff58ef7f9f3", Prefs.GetHashSha256("a"));

        (string, string) Login()
        {
            using var game = HeadlessGame.StartEmpty(_machine);
            var login = (Prefs.Username, Prefs.UserPassword);
            // Lets the store keep a new name; without a finished frame, disposing the game would
            // drop it.
            game.Frame();
            return login;
        }
    }
}
