/*
 * Follows a configuration document into the sections that the game reads, by its three ways in:
 * the saved cache, a copy kept for the next launch, and a direct call to
 * HandleCustomRemoteConfigData. Tests of the first two fill Prefs before Config.Start, since that
 * is when both are read. Sections are judged one at a time, and a refused or absent one leaves
 * what was held before. Results are checked in the typed sections and often also in the JSON
 * written back to Prefs, which Cached reads.
 */
using System.Globalization;
using System.Text.Json.Nodes;

namespace Quorvanta.Game.Tests.Configuration;

public sealed class StoreTests : ConfigurationRig
{
    /// <summary>
    /// A valid entry, so that a case built from it has one flaw only: the same language twice, or a
    /// null beside it. It is spliced in with three braces because the JSON around it has double
    /// braces of its own.
    /// </summary>
    private const string English = """{"Name": "a", "Language": "English", "IsEnable": true}""";

    /// <summary>
    /// The caches are, in turn, missing, of the wrong JSON kind, cut short, and ambiguous through a
    /// repeated name.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData("[]")]
    [InlineData("{\"HomeConfig\": {")]
    [InlineData("{\"Banners\": 1, \"Banners\": 2}")]
    public void Without_a_usable_cache_every_section_is_the_built_in_one(string? cache)
    {
        if (cache is not null)
            Prefs.SavedRemoteConfigData = cache;
        int announcements = 0;
        // Subscribed first on purpose: an ordinary event call stops at the first handler that
        // throws, and the count below would stay 0.
        RemoteConfigController.OnRemoteDataFill += () => throw new InvalidOperationException("A listener that fails.");
        RemoteConfigController.OnRemoteDataFill += () => announcements++;

        Config.Start();

        Assert.True(Config.EnsureInitialized());
        Assert.Equal(1, announcements);
        Assert.DoesNotContain(Game.Errors, error => error.Contains("Rejected"));
        Assert.Equal(["فارسی", "English", "العربیة", "Türkçe"], Config.HomeConfig!.Languages.GetAvailableLanguageNames().Take(4));
        Assert.Equal(["TapsellPlus", "Adivery"], Config.MediationConfig.GetSortedPreferredMediations());
        Assert.Equal(9999, Config.MonthlyChallengeConfig.Tracks[0].MaxAttemptsPerDay);
        // The built-in sections are also written to the cache, so it parses here even where it was
        // absent or broken before the start.
        Assert.Equal("legacy", (string?)JsonNode.Parse(Prefs.SavedRemoteConfigData)!["HapticConfig"]!["Backend"]);
    }

    /// <summary>
    /// Each section is refused for its content, not for broken JSON. 1e999, for example, is a valid
    /// JSON number, but lies beyond the largest double, about 1.8e308.
    /// </summary>
    [Theory]
    [InlineData("HomeConfig", $$$"""{"Languages": {"LanguageList": [{{{English}}}, {{{English}}}]}}""")]
    [InlineData("HomeConfig", """{"Languages": {"LanguageList": [{"Name": "a", "Language": "French", "IsEnable": true}]}}""")]
    [InlineData("HomeConfig", """{"Languages": {"LanguageList": [{"Name": "a", "Language": "English"}]}}""")]
    [InlineData("HomeConfig", $$$"""{"Languages": {"LanguageList": [{{{English}}}, null]}}""")]
    [InlineData("UpdateConfig", """{"ForceMinVersion": "5", "SoftMinVersion": "0.0", "Link": "https://a.example"}""")]
    [InlineData("UpdateConfig", """{"ForceMinVersion": "6.0", "Link": "https://a.example"}""")]
    [InlineData("UpdateConfig", """{"ForceMinVersion": "6.0", "SoftMinVersion": "6.0", "Link": "/update"}""")]
    [InlineData("ShopConfig", """{"StoreInfo": {}}""")]
    [InlineData("ShopConfig", """{"StoreInfo": {}, "Urls": {}, "CoinItems": [{"IsEnabled": true, "Price": 0}]}""")]
    [InlineData("ShopConfig",
        """{"StoreInfo": {}, "Urls": {}, "CoinItems": [{"IsEnabled": true, "Coin": 5, "Price": 1, "CurrencyCode": "IRT"}]}""")]
    [InlineData("NetworkConfig", """{"NetworkStatus": "Domestic", "InternationalUrls": ["https://probe.example/"]}""")]
    [InlineData("InGameCurrencies", """{"HintPrice": 5}""")]
    [InlineData("AdsSystemConfig", """{"InGameRvCoin": "many"}""")]
    [InlineData("AdsSystemConfig", """{"RewardedAdLoadTimeoutSeconds": 1e999}""")]
    [InlineData("SegmentBundles", """{"Items": [null]}""")]
    [InlineData("Banners", "[]")]
    public void An_unusable_section_is_refused_alone(string key, string section)
    {
        Config.Start();
        JsonNode before = Cached(key);

        // The sound ThemeConfig comes after the bad section, so a refusal must not end the
        // reading. The call still returns true.
        Assert.True(Config.HandleCustomRemoteConfigData($$"""{"{{key}}": {{section}}, "ThemeConfig": {"SpecialEvent": "Fall"} }""", false));

        // Compared as text, because two JsonNode objects with the same content are not equal to
        // each other.
        Assert.Equal(before.ToJsonString(), Cached(key).ToJsonString());
        Assert.Equal("Fall", Config.ThemeConfig.SpecialEvent);
        Assert.Contains($"RemoteConfig:{key}:Rejected", Assert.Single(Game.Errors));
    }

    [Theory]
    [InlineData("5.0.0", "5.0.0.0", false)]
    [InlineData("5.0.0", "5.0", false)]
    [InlineData("5.0.0", "5.0.0.1", true)]
    [InlineData("4.9.9", "5.0", true)]
    public void Missing_parts_of_a_version_count_as_0(string current, string minimum, bool isDue)
    {
        var update = new UpdateConfig { ForceMinVersion = minimum, SoftMinVersion = minimum };
        Assert.True(update.TryGetUpdateRequirement(current, out bool isForced, out bool isAdvised));
        Assert.Equal((isDue, isDue), (isForced, isAdvised));
    }

    [Fact]
    public void A_section_that_a_document_lacks_stays_as_it_is_held()
    {
        Config.Start();
        Config.HandleCustomRemoteConfigData("""{"Banners": {"Mini": {"Enable": true}}}""", false);

        // An empty document is valid and merely has no sections, so it must not reset Banners to
        // its defaults, in memory or in the cache.
        Config.HandleCustomRemoteConfigData("{}", false);

        Assert.True(Config.Banners.Mini!.Enable);
        Assert.True((bool)Cached("Banners")["Mini"]!["Enable"]!);
    }

    [Fact]
    public void Members_that_are_absent_null_or_unknown_leave_the_defaults_and_dates_survive_the_cache()
    {
        Config.Start();
        Config.HandleCustomRemoteConfigData(
            """
            {
              "MonthlyChallengeConfig": {"Tracks": [{"TrackId": "t", "Timezone": null, "maxAttemptsPerDay": 1, "New": []}, null]},
              "StaticBundles": {"Gifts": [null, {"StartAt": "2026-03-04T05:06:07", "ExpireAt": "12/31/2026 23:00:00"}]}
            }
            """,
            false);

        // The null track is dropped, and so is the null gift, which makes the dated gift number 0.
        // Names are matched by case: "maxAttemptsPerDay" counts as unknown, its 1 is ignored, and
        // the default of 4 stands.
        MonthlyChallengeTrackConfig track = Assert.Single(Config.MonthlyChallengeConfig.Tracks);
        Assert.Equal(("t", "UTC", 4), (track.TrackId, track.Timezone, track.MaxAttemptsPerDay));
        Assert.Equal(new DateTime(2026, 12, 31, 23, 0, 0), Config.StaticBundles.Gifts![0].ExpireAt);
        // Dates are read in either form but cached month first, so 2026-03-04 is the fourth of
        // March and comes back as 03/04/2026.
        Assert.Equal("03/04/2026 05:06:07", (string?)Cached("StaticBundles")["Gifts"]![0]!["StartAt"]);
    }

    /// <summary>
    /// The first row agrees with the running game and with the document in every respect. Each
    /// other row changes one thing, such as the version 8 noted beside a document that says 7.
    /// </summary>
    [Theory]
    [InlineData("Persian", "5.0.0", 7, "\"IR\"", true)]
    [InlineData("English", "5.0.0", 7, "\"IR\"", false)]
    [InlineData("Persian", "4.9.9", 7, "\"IR\"", false)]
    [InlineData("Persian", "5.0.0", 8, "\"IR\"", false)]
    [InlineData("Persian", "5.0.0", 7, "\"\\ud800\"", false)] // half a character: reading it throws, after the sections were applied
    public void A_copy_kept_for_this_launch_is_applied_whole_or_not_at_all_and_only_once(
        string language, string appVersion, int version, string country, bool isApplied)
    {
        Prefs.Language = "Persian";
        string document = Document(version: 7, hintPrice: 33).ToJsonString().Replace("\"CA\"", country);
        Prefs.TrySavePendingRemoteConfig(document, version, language, appVersion, "GooglePlay");
        int announcements = 0;
        RemoteConfigController.OnRemoteDataFill += () => announcements++;

        Config.Start();

        // The price comes from a section, while the version and the country flag are kept in
        // Prefs. Checking the three together shows that a copy which fails late leaves none of
        // them behind.
        Assert.Equal(
            isApplied ? (33, 7, true) : (BuiltInHintPrice, 0, false),
            (Config.InGameCurrencies.HintPrice, Prefs.CustomRemoteConfigVersion, Prefs.IsIranian));
        // The copy is used up even when it is refused, so a bad one cannot fail again at each
        // launch.
        Assert.False(Prefs.HasPendingRemoteConfig());
        Assert.Equal(1, announcements);
    }

    /// <summary>
    /// The rule is not simply "older than": 1.0.0 keeps its cache though it is lower than 4.9.2,
    /// and a version that cannot be read loses it.
    /// </summary>
    [Theory]
    [InlineData("4.9.2", true)]
    [InlineData("beta", true)]
    [InlineData("4.9.3", false)]
    [InlineData("1.0.0", false)]
    public void The_cache_of_an_unsafe_old_version_is_dropped(string previousVersion, bool isDropped)
    {
        Prefs.SavedRemoteConfigData = Document(version: 7, hintPrice: 33).ToJsonString();
        Prefs.LastSavedVersion = previousVersion;

        Assert.Equal(isDropped ? BuiltInHintPrice : 33, Config.Start().InGameCurrencies.HintPrice);
    }

    [Fact]
    public void Where_decimals_take_a_comma_the_cache_is_dropped_at_the_first_start_only()
    {
        Machine.Adjust = options => options with { Device = new DeviceFacts { Culture = CultureInfo.GetCultureInfo("tr-TR") } };
        // With the network refusing, the price can come only from the cache or from the built-in
        // values.
        Machine.Network.Refuse();

        foreach (int hintPrice in new[] { BuiltInHintPrice, 33 })
        {
            // Saved anew before each start, because the first start drops it. The second start
            // gets the same text and keeps it, so the game must remember that the drop has been
            // done.
            Prefs.SavedRemoteConfigData = Document(version: 7, hintPrice: 33).ToJsonString();
            Game.Restart();
            Assert.Equal(hintPrice, Config.InGameCurrencies.HintPrice);
        }
    }

    [Fact]
    public void The_daily_challenge_has_a_calendar_for_every_language()
    {
        Config.Start();

        // Both the loaded rules and those made in code are checked, and a mapping counts only if
        // the track it names exists.
        foreach (MonthlyChallengeConfigModel rules in new[] { Config.MonthlyChallengeConfig, MonthlyChallengeConfigDefaults.Create() })
        {
            Assert.All(LanguageHandler.SupportedLanguages, language => Assert.Contains(
                rules.LanguageTrackMappings,
                entry => entry.Language == language && rules.Tracks.Exists(track => track.TrackId == entry.TrackId)));
        }
    }

    /// <summary>
    /// Parses the saved text anew at each call, so a node taken earlier stays as it was and can
    /// serve as the "before" of a comparison.
    /// </summary>
    private static JsonNode Cached(string key) => JsonNode.Parse(Prefs.SavedRemoteConfigData)![key]!;
}
