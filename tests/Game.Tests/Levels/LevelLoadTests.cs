/*
 * Starts the game against a scripted server and disk and checks which level pack it ends up
 * playing. A test offers a pack or a fault through the rig, calls Start, and reads the result from
 * MainPack, the stored versions, the files and the complaints. Offered levels carry names such as
 * "old" and "new", which tell where a level came from. Files and preferences outlive a Start
 * within a test, so many tests call StoreOldPacks first and change something before the next
 * start.
 */
using System.Text;
using Quorvanta.Services;
using static Quorvanta.Game.Tests.Levels.LevelsRig;

namespace Quorvanta.Game.Tests.Levels;

public sealed class LevelLoadTests : IDisposable
{
    /// <summary>
    /// A main pack is compared by the name of its levels and their count. Built-in levels have no
    /// name, so null tells them from offered ones.
    /// </summary>
    private static readonly (string?, int) BuiltIn = (null, 1250);

    /// <summary>
    /// In chunks of 100, 250 levels make three files, the last named up to 300 although it ends at
    /// 250. The main pack is kept as chunks, a meta file and its archive, the daily one as plain
    /// JSON and its archive.
    /// </summary>
    private static readonly string[] FilesOf250Levels =
    [
        "DailyLevels.json", "DailyLevels.json.gz", "MainLevels.json.gz",
        "MainLevels_0001_0100.json", "MainLevels_0101_0200.json", "MainLevels_0201_0300.json", "MainLevels_Meta.json",
    ];

    /// <summary>
    /// xUnit creates the class anew for each test, so each test has a rig of its own.
    /// </summary>
    private readonly LevelsRig _rig = new();

    private static int StoredVersion => Prefs.GetLevelVersion("English_MainLevels");
    private static int StoredDailyVersion => Prefs.GetLevelVersion("English_DailyLevels");

    /// <summary>
    /// Counts the archives requested by all starts of the test so far; fetching the main and the
    /// daily pack once makes two.
    /// </summary>
    private int PackRequests => _rig.Machine.Network.Requests.Count(url => url.AbsolutePath.EndsWith(".gz", StringComparison.Ordinal));

    public void Dispose() => _rig.Dispose();

    [Fact]
    public void A_newer_pack_is_stored_in_chunks_and_not_fetched_twice()
    {
        _rig.Offer(OldVersion, Archive("new", 250));
        _rig.Start();

        Assert.Equal(FilesOf250Levels, _rig.Files);
        Assert.Equal(
            $$"""{"TotalCount":250,"ChunkSize":100,"StorageFormatVersion":2,"LocalBuildVersion":"5.0.0","LevelsVersion":{{OldVersion}}}""",
            File.ReadAllText(Path.Combine(_rig.Folder, "MainLevels_Meta.json")));

        // The server still offers the same version, so the count of requests must stay at the two
        // of the first start.
        _rig.Start();

        Assert.Equal(("new", 250), _rig.MainPack());
        Assert.Equal(2, PackRequests);
        Assert.Empty(_rig.Complaints);
    }

    [Fact]
    public void The_local_level_service_updates_the_built_in_pack_over_a_real_socket()
    {
        // Without a network the first start leaves the versions of the built-in packs on record,
        // as the baseline that the local service then exceeds by one.
        _rig.Machine.Network.Refuse();
        _rig.Start();
        (int main, int daily) = (StoredVersion, StoredDailyVersion);
        Assert.DoesNotContain("MainLevels.json.gz", _rig.Files);

        var server = new LoopbackServer(_rig.Machine.Services);
        using var sockets = new SocketsHttpHandler { UseProxy = false };
        _rig.Machine.Adjust = options => options with { HttpHandler = sockets };
        _rig.Machine.Prepare = _ =>
        {
            RemoteConfigController.Instance.EnsureInitialized();
            RemoteConfigController.Instance.LevelsInfoConfig.Url = server.Address + "FieldOfReeds/{0}/LevelsJson/";
        };
        // Real sockets do not follow the game's simulated time, so both the start and the server's
        // shutdown run in real time.
        _rig.Start(realTime: true);
        _rig.Game.Await(server.DisposeAsync().AsTask(), realTime: true);

        Assert.Equal((main + 1, daily + 1), (StoredVersion, StoredDailyVersion));
        Assert.Contains("MainLevels.json.gz", _rig.Files);
        Assert.Equal(BuiltIn, _rig.MainPack());
    }

    /// <summary>
    /// Each case offers a newer main pack with one fault and expects the old packs, files and
    /// version to remain, with a single complaint about the main pack. For "no space" the archive
    /// itself is sound, but the disk has only 8 MiB free.
    /// </summary>
    [Theory]
    [InlineData("truncated")]
    [InlineData("html")]
    [InlineData("empty")]
    [InlineData("no levels")]
    [InlineData("no space")]
    [InlineData("null level")]
    [InlineData("another language")]
    [InlineData("one bad level")]
    [InlineData("too many answers")]
    [InlineData("unpacks without end")]
    public void A_download_that_cannot_be_used_leaves_the_old_packs_in_play(string fault)
    {
        StoreOldPacks();
        byte[] archive = Archive("new", 120);
        _rig.Disk.FreeSpace = fault == "no space" ? 8 * 1024 * 1024 : null;
        // "too many answers" takes 3 * 3 * 3 letter combinations in three rotations, which makes
        // 81 different words, all spelled from the main word. "unpacks without end" puts
        // LevelPack.MostBytes spaces into the JSON, which compress to little but unpack to more
        // than that number of bytes.
        _rig.Offer(NewVersion, fault switch
        {
            "truncated" => archive[..(archive.Length / 2)],
            "html" => "<html>Please sign in to this network</html>"u8.ToArray(),
            "empty" => [],
            "no levels" => Gzip("""{"Levels":{}}"""u8.ToArray()),
            "null level" => Gzip("""{"Levels":{"1":null}}"""u8.ToArray()),
            "another language" => Gzip(Pack("new", Enumerable.Range(1, 300), "Persian")),
            "one bad level" => Edited("\"LevelNumber\":8,", "\"LevelNumber\":8,\"MainWord\":\"DOG\","),
            "too many answers" => Edited("\"LevelNumber\":8,", $$"""
                "LevelNumber":8,"MainWord":"ABCDEFGHI","AnswerWords":["{{string.Join("\",\"",
                    from a in "ABC"
                    from b in "DEF"
                    from c in "GHI"
                    from word in new[] { $"{a}{b}{c}", $"{b}{c}{a}", $"{c}{a}{b}" }
                    select word)}}"],
                """),
            "unpacks without end" => Edited("{\"Levels\"", "{" + new string(' ', LevelPack.MostBytes) + "\"Levels\""),
            _ => archive,
        });

        _rig.Start();

        Assert.Equal(("old", 250), _rig.MainPack());
        Assert.Equal("old", _rig.Levels.GetDailyLevel()!.Name);
        Assert.Equal(FilesOf250Levels, _rig.Files);
        Assert.Equal(OldVersion, StoredVersion);
        Assert.Single(_rig.Complaints, line => line.Contains("MainLevels", StringComparison.Ordinal));

        // Makes an archive of 120 levels with one text replaced. If the text were not found, the
        // pack would stay sound, be taken as "new" and fail the test.
        static byte[] Edited(string text, string into) =>
            Gzip(Encoding.UTF8.GetBytes(Encoding.UTF8.GetString(Pack("new", Enumerable.Range(1, 120))).Replace(text, into)));
    }

    /// <summary>
    /// The offered pack must reach the player's level or the end of the pack it replaces, whichever
    /// is lower. With 250 old levels, a player at 35 needs 35 and one at 900 needs 250. Without a
    /// stored pack the built-in one is the measure, and 2 levels are too few for a player at 35.
    /// </summary>
    [Theory]
    [InlineData(true, 35, 34, false)]
    [InlineData(true, 35, 35, true)]
    [InlineData(true, 900, 249, false)]
    [InlineData(true, 900, 250, true)]
    [InlineData(false, 35, 2, false)]
    public void A_main_pack_must_reach_the_player_or_as_far_as_the_one_it_replaces(bool hasOld, int player, int offered, bool isTaken)
    {
        if (hasOld)
            StoreOldPacks();
        // Progress is stored counting from zero, so level 35 becomes 34. This is set after
        // StoreOldPacks, so that its own start is not affected.
        _rig.Machine.Prepare = _ => Prefs.SetLevelsBaseOnLanguage([player - 1, player - 1]);
        _rig.Offer(NewVersion, Archive("new", offered));

        _rig.Start();

        Assert.Equal(isTaken ? ("new", offered) : hasOld ? ("old", 250) : BuiltIn, _rig.MainPack());
        Assert.Equal((isTaken, hasOld), (StoredVersion == NewVersion, _rig.Files.Contains("MainLevels.json.gz")));
    }

    /// <summary>
    /// The damage is broken JSON, a changed word or a wrong total in the meta file. A sound archive
    /// repairs the pack without a network. With a ruined one the built-in pack plays and the stored
    /// version is given up.
    /// </summary>
    [Theory]
    [InlineData("MainLevels_1501_1600.json", "{", "[", true)]
    [InlineData("MainLevels_1501_1600.json", "ACT", "AHT", true)]
    [InlineData("MainLevels_0001_0100.json", "ACT", "AHT", true)]
    [InlineData("MainLevels_Meta.json", ":2000,", ":1000,", true)]
    [InlineData("MainLevels_1501_1600.json", "ACT", "AHT", false)]
    [InlineData("MainLevels_0001_0100.json", "ACT", "AHT", false)]
    public void Damaged_chunks_come_from_the_archive_or_else_the_built_in_pack_stands_in_until_the_next_download(
        string file, string text, string damaged, bool isArchiveSound)
    {
        _rig.Offer(OldVersion, Archive("long", 2000));
        _rig.Start();
        Prefs.UnlockedLevel = 1500;
        string path = Path.Combine(_rig.Folder, file);
        File.WriteAllText(path, File.ReadAllText(path).Replace(text, damaged));
        if (!isArchiveSound)
            File.WriteAllText(Path.Combine(_rig.Folder, "MainLevels.json.gz"), "junk");
        _rig.Machine.Network.Refuse();

        _rig.Start();

        Assert.True(GameplayDataValidator.TryValidateLevelData(_rig.Levels.GetMainLevel(0), "English", 1, out _));
        Assert.Equal(isArchiveSound ? ("long", 2000) : BuiltIn, _rig.MainPack());
        Assert.Equal(isArchiveSound, StoredVersion == OldVersion);

        // This is the same version as before. After a ruined archive it is downloaded again only
        // because the version was given up along with the pack.
        _rig.Offer(OldVersion, Archive("long", 2000));
        _rig.Start();
        Assert.Equal((("long", 2000), OldVersion), (_rig.MainPack(), StoredVersion));
    }

    /// <summary>
    /// A null name stands for the built-in pack. Falling back to it gives up the stored version,
    /// while a repair from the archive keeps it.
    /// </summary>
    [Theory]
    [InlineData(true, "old")]
    [InlineData(false, null)]
    public void An_invalid_daily_level_comes_from_the_archive_or_else_from_the_built_in_pack(bool isArchiveSound, string? name)
    {
        StoreOldPacks();
        string path = Path.Combine(_rig.Folder, "DailyLevels.json");
        File.WriteAllText(path, File.ReadAllText(path).Replace("ACT", "AHT"));
        if (!isArchiveSound)
            File.Delete(path + ".gz");

        _rig.Start();

        GameLevel? level = _rig.Levels.GetDailyLevel();
        Assert.True(GameplayDataValidator.TryValidateLevelData(level, "English", out _));
        Assert.Equal((name, isArchiveSound), (level.Name, StoredDailyVersion == OldVersion));
    }

    /// <summary>
    /// The count is an escape for half a surrogate pair, which is valid JSON syntax but no valid
    /// text. The second start has no network, so it would meet this list again if the first had
    /// kept it.
    /// </summary>
    [Fact]
    public void A_list_with_an_unreadable_count_stops_neither_this_start_nor_the_next()
    {
        StoreOldPacks();
        _rig.Machine.Network.Answer(
            "LevelsInformation.txt",
            body: $$"""{"Informations":[{"Lable":"MainLevels","Version":{{OldVersion}},"TotalCount":"\ud800"}]}""");
        _rig.Start();
        _rig.Machine.Network.Refuse();

        _rig.Start();

        Assert.Equal(("old", 250), _rig.MainPack());
    }

    [Fact]
    public void A_load_that_ends_in_a_stray_cancellation_still_reports()
    {
        // Looks like a cancellation although nobody has cancelled. The load must still report
        // once, as failed.
        _rig.Disk.BeforeChange = () => throw new OperationCanceledException();
        _rig.Boot();

        _rig.Levels.PrepareLevels();
        _rig.Game.Advance(1);

        Assert.Equal([false], _rig.Outcomes);
    }

    [Theory]
    [InlineData("LevelsInformation.txt", """{"Informations":[{"Lable":"\ud800","Version":51}]}""")]
    [InlineData("MainLevels.json.gz", """{"Levels":{"1":{"Name":"\ud800"}}}""")]
    public void An_answer_that_parses_but_is_no_valid_Unicode_does_not_fail_the_load(string file, string json)
    {
        StoreOldPacks();
        _rig.Offer(NewVersion, Archive("old", 250));
        byte[] bytes = Encoding.UTF8.GetBytes(json);
        // Comes after Offer, so that it takes the place of the offered answer for this one file.
        _rig.Machine.Network.Answer(file, 200, file.EndsWith(".gz", StringComparison.Ordinal) ? Gzip(bytes) : bytes);

        _rig.Start();

        Assert.Equal(("old", 250), _rig.MainPack());
        Assert.Equal(OldVersion, StoredVersion);
    }

    /// <summary>
    /// Level 3 is missing, and the pack is refused as a whole instead of being played up to the
    /// gap.
    /// </summary>
    [Fact]
    public void A_main_pack_with_a_gap_in_its_numbers_is_refused()
    {
        StoreOldPacks();
        _rig.Offer(NewVersion, Gzip(Pack("new", [1, 2, 4])));

        _rig.Start();

        Assert.Equal(("old", 250), _rig.MainPack());
        Assert.Equal(FilesOf250Levels, _rig.Files);
        Assert.Contains("non-contiguous", Assert.Single(_rig.Complaints));
    }

    /// <summary>
    /// The hook copies the folder before each change to the disk, so a copy is what a kill at that
    /// moment would leave behind. Each copy is put back and started without a network, and must
    /// give a pack that is wholly old or wholly new.
    /// </summary>
    [Fact]
    public void Killed_between_any_two_steps_of_a_save_the_next_start_reads_a_whole_pack()
    {
        StoreOldPacks();
        List<Dictionary<string, byte[]>> moments = [];
        _rig.Disk.BeforeChange = () => moments.Add(Snapshot());
        _rig.Offer(NewVersion, Archive("new", 120));
        _rig.Start();
        // Removed before the loop, because the starts in it may write too and would add to the
        // list while it is being enumerated.
        _rig.Disk.BeforeChange = null;
        _rig.Machine.Network.Refuse();

        HashSet<(string?, int)> found = [];
        foreach (Dictionary<string, byte[]> moment in moments)
        {
            Restore(moment);
            _rig.Start();

            found.Add(_rig.MainPack());
            Assert.NotNull(_rig.Levels.GetDailyLevel()!.Name);
            // The start must also clear away whatever half-made files the interrupted save left.
            Assert.Empty(_rig.Files.Except(FilesOf250Levels));
        }

        // Both must turn up, which shows that the copies cover both sides of the change from old
        // to new.
        Assert.Equal([("old", 250), ("new", 120)], found);
    }

    [Fact]
    public void A_save_that_fails_at_any_step_is_rolled_back()
    {
        StoreOldPacks();
        Dictionary<string, byte[]> before = Snapshot();
        // Without the archive, only the rollback can bring the old chunks back.
        before.Remove(Path.Combine(_rig.Folder, "MainLevels.json.gz"));
        _rig.Offer(NewVersion, Archive("new", 120));

        HashSet<(string?, int)> found = [];
        // Round n makes the n-th disk change fail. The steps are counted anew in each round,
        // including changes made after the failure, and the loop ends when the next number exceeds
        // that count. The initial 1 only lets the first round begin.
        for (int failing = 1, steps = 1; failing <= steps; failing++)
        {
            // Puts back the same files and versions each time, since an earlier round may have
            // stored the new pack.
            Restore(before);
            steps = 0;
            _rig.Disk.BeforeChange = () => _ = ++steps == failing ? throw new IOException("No space left on device") : 0;
            _rig.Start();

            found.Add(_rig.MainPack());
            // The new version may be on record only together with the new pack, or the next start
            // would take the old one for current.
            Assert.True(StoredVersion == OldVersion || _rig.MainPack().Name == "new");
        }

        Assert.Equal([("old", 250), ("new", 120)], found);
    }

    [Fact]
    public void On_a_full_disk_the_first_start_plays_every_level_from_memory()
    {
        // Nothing can be written, and no Turkish pack was stored before, so the levels can come
        // only from the built-in packs.
        _rig.Disk.BeforeChange = () => throw new IOException("No space left on device");

        _rig.Start("Turkish");

        Assert.Equal(BuiltIn, _rig.MainPack());
        Assert.Equal("Turkish", _rig.Levels.GetMainLevel(0)!.Language);
        Assert.Equal("Turkish", _rig.Levels.GetDailyLevel()!.Language);
        Assert.Empty(_rig.Game.Errors);
    }

    [Fact]
    public void A_silent_server_costs_four_seconds_for_the_list_and_six_for_the_packs()
    {
        StoreOldPacks();
        // The earlier start left a list that names OldVersion. With a lower version on record the
        // packs look outdated and are requested although no new list arrives.
        Prefs.SetLevelVersion("English_MainLevels", OldVersion - 1);
        _rig.Machine.Network.StaySilent();

        _rig.Start();

        // 4 + 6 = 10 seconds, with half a second to spare. Both packs must share the six seconds,
        // since one wait after the other would make 16.
        Assert.InRange(_rig.Game.App.Time.RealNow, 10, 10.5);
        Assert.Equal(("old", 250), _rig.MainPack());
        Assert.Equal(OldVersion - 1, StoredVersion);
    }

    [Fact]
    public void Giving_up_on_the_server_still_loads_what_the_device_has()
    {
        _rig.Machine.Network.StaySilent();
        _rig.Boot();
        LanguageHandler.SetLanguage("Arabic").Forget();
        using var impatience = new CancellationTokenSource();

        _rig.Levels.PrepareLevels(impatience.Token);
        _rig.Game.Advance(1);
        // Cancelling ends the wait for the server but not the load, which still succeeds with what
        // is on the device.
        impatience.Cancel();
        _rig.Game.Advance(1);

        Assert.Equal([true], _rig.Outcomes);
        Assert.True(_rig.Levels.AllLevelsLoaded);
    }

    [Fact]
    public void Without_a_host_nothing_is_requested_and_the_built_in_packs_play()
    {
        _rig.Machine.Settings.With("Hosts.International", "").With("Hosts.Domestic", "");

        _rig.Start();

        Assert.Equal(BuiltIn, _rig.MainPack());
        Assert.Empty(_rig.Machine.Network.Requests);
    }

    [Fact]
    public void A_built_in_pack_newer_than_the_servers_replaces_the_stored_one()
    {
        StoreOldPacks();
        // Version 1 is older than the built-in pack, both on record and at the server, so the
        // stored pack gives way without a download.
        Prefs.SetLevelVersion("English_MainLevels", 1);
        _rig.Offer(1, Archive("old", 250));

        _rig.Start();

        Assert.Equal(BuiltIn, _rig.MainPack());
        // Both requests come from StoreOldPacks; the second start makes none.
        Assert.Equal(2, PackRequests);
    }

    [Fact]
    public void Stored_levels_of_another_language_and_a_damaged_daily_file_give_way_to_the_built_in_packs()
    {
        _rig.Offer(OldVersion, Gzip(Pack("foreign", [1, 2, 3], "Persian")));
        _rig.Start();
        // The text breaks off inside a key, so the daily file cannot be parsed.
        File.WriteAllText(Path.Combine(_rig.Folder, "DailyLevels.json"), """{"Levels":{"2028-01""");

        _rig.Start();

        Assert.Equal(BuiltIn, _rig.MainPack());
        Assert.Equal("English", _rig.Levels.GetDailyLevel()!.Language);
    }

    /// <summary>
    /// No new start follows the loss: reading the levels finds the chunk missing or empty and gets
    /// it back from the archive.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_chunk_that_is_lost_or_emptied_during_play_is_rebuilt_from_the_archive(bool emptied)
    {
        StoreOldPacks();
        string chunk = Path.Combine(_rig.Folder, "MainLevels_0201_0300.json");
        File.Delete(chunk);
        if (emptied)
            File.WriteAllText(chunk, "");

        Assert.Equal(("old", 250), _rig.MainPack());
    }

    [Fact]
    public void Only_the_three_chunks_used_last_stay_in_memory()
    {
        _rig.Offer(OldVersion, Archive("stored", 400));
        _rig.Start();
        // Indices count from zero, so these touch the second, third, first and fourth chunk in
        // turn. With room for three, the fourth pushes out the second, which was used longest ago.
        foreach (int index in (int[])[100, 200, 0, 300])
            _rig.Levels.GetMainLevel(index);

        // With the files gone, a level named "stored" can come only from memory.
        Directory.Delete(_rig.Folder, recursive: true);

        // Index 100 comes last, so that the search for its dropped chunk cannot disturb the
        // answers for the others.
        int[] indices = [0, 200, 300, 100];
        Assert.Equal([true, true, true, false], indices.Select(index => _rig.Levels.GetMainLevel(index)?.Name == "stored"));
    }

    [Fact]
    public void A_pack_of_the_older_layout_is_moved_and_split()
    {
        StoreOldPacks();
        string legacyFile = Path.Combine(_rig.Machine.DataFolder, "EnglishMainLevels.json");
        // The older file begins with a byte order mark and has its levels out of order, and both
        // must be accepted. It replaces the stored pack although it has 2 levels against 250.
        File.WriteAllBytes(legacyFile, [.. Encoding.UTF8.Preamble, .. Pack("legacy", [2, 1])]);

        _rig.Start();

        Assert.Equal(("legacy", 2), _rig.MainPack());
        Assert.DoesNotContain("MainLevels.json", _rig.Files);
    }

    /// <summary>
    /// The list names only a pack of another kind and gives its version as text. The levels must
    /// load all the same, without a request for an archive.
    /// </summary>
    [Fact]
    public void A_server_list_without_a_main_pack_is_completed_from_the_built_in_one()
    {
        _rig.Machine.Network.Answer("LevelsInformation.txt", body: """{"Informations":[{"Lable":"SuggestLevels","Version":"9"}]}""");

        _rig.Start();

        Assert.True(_rig.Levels.AllLevelsLoaded);
        Assert.Equal(0, PackRequests);
    }

    /// <summary>
    /// Either the list leaves the stored packs out, or there is none, because the remembered one is
    /// emptied and the network refuses. Neither may cost a stored pack its place or its version.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Without_a_list_that_names_it_a_stored_pack_stays_in_play_and_keeps_its_version(bool isLeftOut)
    {
        StoreOldPacks();
        if (isLeftOut)
        {
            _rig.Machine.Network.Answer("LevelsInformation.txt", body: """{"Informations":[{"Lable":"SuggestLevels","Version":9}]}""");
        }
        else
        {
            Prefs.SetLatestLevelsInformation("English", "");
            _rig.Machine.Network.Refuse();
        }

        _rig.Start();

        Assert.Equal((("old", 250), OldVersion, OldVersion), (_rig.MainPack(), StoredVersion, StoredDailyVersion));
    }

    /// <summary>
    /// The English packs are stored first, at OldVersion. If their list or version were used for
    /// Persian as well, the later offer of OldVersion - 1 would look outdated and be passed over.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_pack_list_of_one_language_hides_neither_a_release_nor_a_servers_packs_from_another(bool isOnlyTheListLate)
    {
        StoreOldPacks();
        string packOfAnOlderRelease = Path.Combine(_rig.Machine.DataFolder, "PersianMainLevels.json");
        File.WriteAllBytes(packOfAnOlderRelease, Pack("older", [1, 2], "Persian"));
        _rig.Offer(OldVersion, Gzip(Pack("late", Enumerable.Range(1, 250), "Persian")));
        _rig.Machine.Network.Refuse(isOnlyTheListLate ? "LevelsInformation.txt" : "");

        _rig.Start("Persian");
        Assert.Equal(BuiltIn, _rig.MainPack());

        _rig.Offer(OldVersion - 1, Gzip(Pack("new", Enumerable.Range(1, 250), "Persian")));
        _rig.Start("Persian");
        Assert.Equal(("new", 250), _rig.MainPack());
    }

    [Fact]
    public void A_language_without_any_pack_reports_a_failed_load()
    {
        // Built-in content is now looked for in the data folder, which has no such packs, and
        // archives are refused, so no source of levels is left.
        _rig.Machine.Adjust = options => options with { ContentFolder = _rig.Machine.DataFolder };
        _rig.Machine.Network.Refuse(".gz");
        _rig.Boot();

        _rig.Levels.PrepareLevels();
        _rig.Game.Advance(1);

        Assert.Equal([false], _rig.Outcomes);
        Assert.Null(_rig.Levels.GetMainLevel(0));
    }

    /// <summary>
    /// Each round lets the Persian load run one frame longer before English is chosen again, until
    /// it finishes first. The switch thus falls on one moment of the load after another.
    /// </summary>
    [Fact]
    public void Switching_away_and_back_at_any_moment_of_a_load_leaves_no_level_of_the_other_language()
    {
        _rig.Start();
        bool persianFinished = false;
        for (int frames = 0; !persianFinished; frames++)
        {
            // Versions and outcomes are reset so that a round does not build on the one before.
            _rig.Levels.ResetAllLevelsVersion();
            _rig.Outcomes.Clear();
            LanguageHandler.SetLanguage("Persian").Forget();
            Task persian = _rig.Levels.ReloadForCurrentLanguage();
            _rig.Game.Frame(frames);
            persianFinished = persian.IsCompleted;
            LanguageHandler.SetLanguage("English").Forget();
            _rig.Game.Await(_rig.Levels.ReloadForCurrentLanguage());

            // A load that is overtaken ends as cancelled and reports nothing, so only the English
            // one reports. If Persian had already finished, there are two successes.
            Assert.Equal(persianFinished ? [true, true] : [true], _rig.Outcomes);
            Assert.Equal(!persianFinished, persian.IsCanceled);
            GameLevel?[] levels = [_rig.Levels.GetMainLevel(0), _rig.Levels.GetMainLevel(700), _rig.Levels.GetDailyLevel()];
            Assert.All(levels, level => Assert.Equal("English", level?.Language));
        }
    }

    /// <summary>
    /// Stores the "old" packs through a real download, so that files, versions and the remembered
    /// list agree. The server goes on offering them until the test changes its answers.
    /// </summary>
    private void StoreOldPacks()
    {
        _rig.Offer(OldVersion, Archive("old", 250));
        _rig.Start();
    }

    /// <summary>
    /// The keys are full paths, so Restore can recreate the folders from them.
    /// </summary>
    private Dictionary<string, byte[]> Snapshot() =>
        Directory.GetFiles(_rig.Folder, "*", SearchOption.AllDirectories).ToDictionary(path => path, File.ReadAllBytes);

    /// <summary>Puts the files back as they were, with the versions of the time before the save.</summary>
    private void Restore(Dictionary<string, byte[]> snapshot)
    {
        Directory.Delete(_rig.Folder, recursive: true);
        foreach ((string path, byte[] bytes) in snapshot)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(path, bytes);
        }

        // Versions are kept in the preferences and not in the folder, so putting back the files
        // alone would leave the version recorded by a later save.
        Prefs.SetLevelVersion("English_MainLevels", OldVersion);
        Prefs.SetLevelVersion("English_DailyLevels", OldVersion);
    }
}
