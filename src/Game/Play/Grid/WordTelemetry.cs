/*
 * Builds one JSON record for each found word and collects the records in a Batch shared through
 * App.Shared. A loop that runs while the component is enabled hands the batch to UploadAsync,
 * which signs and posts it. The misses and both counters live in the component, and Add writes
 * them as they stand, so whether the word itself is included depends on counting it before the
 * call. Construct and a first enabling must come before Add, which reads the consent manager and
 * the start time.
 */
using System.Text;
using System.Text.Json.Nodes;

namespace Quorvanta.Game.Play.Grid;

/// <summary>Notes how each word was found and sends the notes once a minute. Nothing in the game depends on the server's reply.</summary>
public sealed class WordTelemetry : Component
{
    private const float UploadIntervalSeconds = 60;

    private static readonly TimeSpan UploadTimeout = TimeSpan.FromSeconds(5);

    private readonly List<string> _misses = [];
    private ConsentManager _consent = null!;
    /// <summary>
    /// Set at the first enabling and kept through later ones, unlike the counters, which start
    /// again at zero.
    /// </summary>
    private double? _startedAt;
    private int _answersFound;
    private int _wordsFound;

    private static double Now => App.Current.Time.RealNow;

    public void Construct(ConsentManager consent) => _consent = consent;

    public void AddMiss(string word) => _misses.Add(word);

    public void CountExtraWord() => _wordsFound++;

    /// <summary>
    /// An answer raises both counts, an extra word only one: three answers and two extra words give
    /// 3 and 5.
    /// </summary>
    public void CountAnswer() => (_answersFound, _wordsFound) = (_answersFound + 1, _wordsFound + 1);

    public void Add(string word, int hintTimes, bool isExtra, int answersInLevel)
    {
        // Returning here leaves the misses in the list, so they go with the next word that is
        // recorded.
        if (Prefs.IsDeveloper || !_consent.IsGDPRConsentGranted())
            return;

        Batch batch = App.Shared<Batch>();
        batch.Records.Add(new JsonObject
        {
            ["language"] = LanguageHandler.CurrentLanguage,
            ["word"] = word,
            ["guess_time_from_start"] = (long)((Now - _startedAt!.Value) * 1000),
            ["guess_time_from_previous_answer"] = (long)((Now - batch.StartedAt) * 1000),
            ["hint_times"] = hintTimes,
            ["false_before"] = string.Join(',', _misses),
            ["is_extra"] = isExtra,
            ["order_all"] = _wordsFound,
            ["order_answers"] = _answersFound,
            ["all_answers_count"] = answersInLevel,
            ["met_before"] = GameState.UnlockedLevel != GameState.CurrentLevel,
            ["player_id"] = Prefs.FullPlayFabId,
            ["level_number"] = GameState.CurrentLevel,
            ["game"] = App.Current.Settings.Get("Signing.Issuer"),
            ["platform"] = DeviceFacts.Platform,
            ["game_version"] = App.Current.Version,
            ["datetime"] = TimeController.GetCurrentTime(DateTimeKind.Local).Ticks,
        });
        _misses.Clear();
    }

    protected override void OnEnabled()
    {
        _startedAt ??= Now;
        App.Shared<Batch>().StartedAt = Now;
        _answersFound = _wordsFound = 0;
        RunWhileEnabled(async disabled =>
        {
            while (true)
            {
                await Wait.Seconds(UploadIntervalSeconds, disabled);
                // Not awaited, so a slow post doesn't put off the next round.
                UploadAsync(App.Shared<Batch>()).Forget();
            }
        });
    }

    private static async Task UploadAsync(Batch batch)
    {
        if (Prefs.IsDeveloper || batch.Records.Count == 0)
            return;

        // Taken out now: what is found while the request is under way belongs to the next one.
        var payload = new JsonObject { ["data"] = new JsonArray([.. batch.Records]) };
        batch.Records.Clear();
        // The records have already left the batch, so without an address or a key they are dropped
        // instead of piling up.
        if (StoreAssets.ForooshgahPeyvand is not { Length: > 0 } webApi || App.Current.Settings.Get("Signing.Key").Length == 0)
            return;

        string body = new JsonObject { ["data"] = Signer.GetJWT(payload) }.ToJsonString();
        await App.Current.Http.PostAsync(
            webApi + "developers/datalake/words/", Encoding.UTF8.GetBytes(body), "application/json", UploadTimeout);
        batch.StartedAt = Now;
    }

    private sealed class Batch
    {
        public List<JsonNode> Records { get; } = [];
        public double StartedAt { get; set; }
    }
}
