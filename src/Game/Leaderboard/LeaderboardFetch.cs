/*
 * Fills a pending leaderboard page from the server or, failing that, from the cache. Start runs
 * two tasks side by side: FetchAsync, which logs in if needed and asks for the top rows and
 * perhaps the own rank, and a timer. Both end in Succeed or Fail, which do nothing once the page
 * is no longer pending, so the first to complete it wins. They share _livePlayers, which tells the
 * timer whether there are live rows to show. Succeed checks account and week again before it
 * stores and delivers anything.
 */
using System.Text.Json.Nodes;
using Quorvanta.Game.Account;

namespace Quorvanta.Game.Leaderboard;

/// <summary>
/// One fetch of one board: the rows, then the player's own place if it is not among them. Answers and the time-out race, and the
/// request's pending state decides. A failure falls back on the stored board.
/// </summary>
public sealed class LeaderboardFetch
{
    private const double LeaderboardTimeoutSeconds = 12;
    private const int LongestText = 256;
    private const string Overtaken = "account or week changed";

    private readonly LeaderBoardPageModel _page;
    /// <summary>
    /// Both ids are taken when the fetch is created and replaced only after its own login, so a
    /// later difference means that the account changed meanwhile.
    /// </summary>
    private string _playerId = Prefs.FullPlayFabId;
    private string _authenticatedPlayerId = Session.Client.PlayFabId;
    /// <summary>
    /// Dates the stored board and shows whether a new week began during the fetch.
    /// </summary>
    private readonly DateTime _startedAtUtc = UtcNow;
    private readonly (string Name, string Avatar) _shownBefore = (Prefs.UserDisplayName, Prefs.UserAvatar);
    /// <summary>
    /// Null until the top rows have been read and accepted.
    /// </summary>
    private List<CompactPlayerLeaderboardEntry>? _livePlayers;

    private LeaderboardFetch(LeaderBoardPageModel page) => _page = page;

    private static AccountSession Session => PlayFabController.Session;

    private static DateTime UtcNow => TimeController.GetCurrentTime(DateTimeKind.Utc);

    private bool IsWeekly => _page.PageType == LeaderboardPageType.WeekTopPlayers;

    /// <summary>
    /// With no session id at the start, only the stored id is compared, so a cached board can still
    /// be shown before any login.
    /// </summary>
    private bool IsSameAccount => Prefs.FullPlayFabId == _playerId
        && (_authenticatedPlayerId.Length == 0 || Session.Client.PlayFabId == _authenticatedPlayerId);

    /// <summary>Completes the request within twelve seconds, even if a login must come first; without a network, within the call.</summary>
    public static void GetLeaderBoard(LeaderBoardPageModel page)
    {
        if (page.IsPending)
            new LeaderboardFetch(page).Start();
    }

    /// <summary>The score that this device holds for a board.</summary>
    public static int GetPlayerProperScoreByLeaderboardType(LeaderboardPageType pageType) => pageType switch
    {
        LeaderboardPageType.None => -1,
        LeaderboardPageType.TopPlayers => ScoreHandler.GetTotalScoreOfAllLanguages(),
        LeaderboardPageType.WeekTopPlayers => ScoreHandler.GetWeeklyTotalScoreForActiveBackend(),
        LeaderboardPageType.DailyChallenge => ScoreHandler.GetDailyChallengeHighScore(),
        _ => throw new ArgumentOutOfRangeException(nameof(pageType), pageType, null),
    };

    private static string? NameOf(JsonNode? entry) => Usable(entry.Text("DisplayName"));

    private static string? AvatarOf(JsonNode? entry) => Usable(entry.Member("Profile").Text("AvatarUrl"));

    private static string? Usable(string? text) => string.IsNullOrWhiteSpace(text) || text.Length > LongestText ? null : text;

    private static string Describe(PlayFabError error) => $"{error.Name}, HTTP {error.HttpStatus}";

    private void Start()
    {
        if (!App.Current.IsNetworkReachable)
        {
            Fail("offline",
                IsWeekly ? LocalizeStringKey.Alert.WeeklyLeaderboardUnavailableAlert : LocalizeStringKey.Alert.UnavailableNetworkAlert);
        }
        else
        {
            FetchAsync().Forget();
            // The timer also covers the login, and completes the page if the fetch never does.
            FinishLeaderboardOnTimeoutAsync().Forget();
        }
    }

    private async Task FetchAsync()
    {
        if (!Session.HoldsActiveAccount)
        {
            if (!await PlayFabController.LogInAsync())
            {
                Fail("not logged in");
                return;
            }

            // The login may have made the account.
            (_playerId, _authenticatedPlayerId) = (Prefs.FullPlayFabId, Session.Client.PlayFabId);
        }

        await FetchTopAsync();
    }

    private async Task FetchTopAsync()
    {
        AccountAnswer answer = await AskAsync("GetLeaderboard", new() { ["StartPosition"] = 0, ["MaxResultsCount"] = _page.Count });
        // The timer may have completed the page during the wait.
        if (!_page.IsPending)
            return;

        JsonNode[] entries = [.. answer.Data.List("Leaderboard").OfType<JsonNode>().Take(_page.Count)];
        // ReadRow gives null for an unreadable entry and OfType drops it, so fewer rows than
        // entries means that at least one was bad. Sorting makes the order independent of the
        // answer's.
        List<CompactPlayerLeaderboardEntry> rows =
            [.. entries.Select(ReadRow).OfType<CompactPlayerLeaderboardEntry>().OrderBy(row => row.Position)];
        if (answer.Error is { } error)
        {
            Fail(answer.IsStale ? Overtaken : $"top: {Describe(error)}");
        }
        else if (answer.Data.Member("Leaderboard") is not JsonArray || rows.Count < entries.Length)
        {
            // Rows that cannot be read are no board, and must not replace the stored one.
            Fail("top: empty response");
        }
        else
        {
            // From here on a time-out shows these rows instead of failing.
            _livePlayers = rows;
            JsonNode? own = Array.Find(entries, IsOwn);
            // An empty board needs no second request, nor does one that already lists the player.
            if (own is not null || rows.Count == 0)
                Succeed(rows, own);
            else
                await FetchOwnRankAsync(rows, answer.Data.Number("Version"));
        }
    }

    private async Task FetchOwnRankAsync(List<CompactPlayerLeaderboardEntry> rows, int? version)
    {
        // Asks for the same version as the top rows and checks it in the answer, or the own rank
        // could come from another period than the rows above it.
        AccountAnswer answer = await AskAsync("GetLeaderboardAroundPlayer", new() { ["MaxResultsCount"] = 1, ["Version"] = version });
        if (answer.Error is { } error)
            AroundUnavailable(rows, $"own rank: {Describe(error)}");
        else if (answer.Data.Member("Leaderboard") is not JsonArray entries || answer.Data.Number("Version") != version)
            AroundUnavailable(rows, "own rank: empty response or version changed");
        else
            Succeed(rows, entries.FirstOrDefault(IsOwn));
    }

    private async Task FinishLeaderboardOnTimeoutAsync()
    {
        await Wait.RealSeconds(LeaderboardTimeoutSeconds);
        // Runs even after the page was completed; both branches then return without effect.
        if (_livePlayers is { } rows)
            AroundUnavailable(rows, "own rank: timeout");
        else
            Fail("top: timeout", LocalizeStringKey.Alert.ServerTimeOutAlert);
    }

    private Task<AccountAnswer> AskAsync(string call, JsonObject request)
    {
        (request["StatisticName"], request["ProfileConstraints"]) = (_page.Name, ProfileConstraints.NameAndAvatar());
        return Session.CallAsync(call, request);
    }

    private bool IsOwn(JsonNode? entry) => entry.Text("PlayFabId") == _authenticatedPlayerId;

    private CompactPlayerLeaderboardEntry? ReadRow(JsonNode? entry)
    {
        // Positions count from 0 and ranks from 1, so position 0 becomes rank 1. The largest int
        // is refused because adding 1 would overflow.
        if (Usable(entry.Text("PlayFabId")) is not { } id || entry.Number("StatValue") is not { } score
            || entry.Number("Position") is not (>= 0 and < int.MaxValue and int position))
            return null;

        string name = NameOf(entry) ?? LeaderboardPlayer.StandInName(id);
        return new(new LeaderboardPlayer(position + 1, name, score, AvatarOf(entry) ?? "", IsOwn(entry), id), position, score);
    }

    private void AroundUnavailable(List<CompactPlayerLeaderboardEntry> rows, string reason)
    {
        // Succeed checks this too, but here it also keeps a late timer from logging a fallback
        // that did not happen.
        if (!_page.IsPending)
            return;
        LogLeaderboard($"{reason}; showing live standings without own rank");
        Succeed(rows, own: null);
    }

    private void Succeed(List<CompactPlayerLeaderboardEntry> rows, JsonNode? own)
    {
        if (!_page.IsPending)
            return;
        // A weekly fetch that starts just before the week turns and is answered just after it
        // would show and store last week's standings as current.
        if (!IsSameAccount || (IsWeekly && !LeaderboardCache.IsSamePeriod(_page.PageType, _startedAtUtc, UtcNow)))
        {
            // After a change of account Fail skips the cache too; if only the week turned, the
            // cache is still tried against the present time.
            Fail(Overtaken);
            return;
        }

        var content = new LeaderBoardContentModel(rows, ReadRow(own), _page.PageType);
        // A failure to store is only logged, and the live rows still reach the page.
        Guard.Run(() => Remember(content, own), _ => LogLeaderboard("cache write failed"));
        LogLeaderboard($"live; rows={rows.Count}");
        _page.Complete(content);
    }

    private void Remember(LeaderBoardContentModel content, JsonNode? own)
    {
        // The daily challenge board is not stored, nor is a board fetched without a player id.
        if (_page.PageType != LeaderboardPageType.DailyChallenge && _playerId.Length > 0)
            Prefs.CacheLeaderBoard(_page.PageType, LeaderboardCache.Encode(_page, _playerId, content, _startedAtUtc));

        // Name and avatar are taken from the server's entry: the row has stand-ins where the account has none.
        PlayFabController.Account.Profile.TakeOver(NameOf(own), AvatarOf(own), _shownBefore);
    }

    private void Fail(string reason, LocalizeKey? key = null)
    {
        if (!_page.IsPending)
            return;

        LeaderBoardContentModel? cached = null;
        // Stays null after a change of account, so that one player's stored board is not shown to
        // another.
        if (IsSameAccount)
            LeaderboardCache.TryDecode(Prefs.GetCachedLeaderBoard(_page.PageType), _page, _playerId, UtcNow, out cached);
        LogLeaderboard($"{reason}; {(cached is null ? "unavailable" : "cached")}");
        // Set before Complete, so that the message is in place when the page's completion is acted
        // on. It is set even when a cached board was found.
        _page.FailureMessageKey = key ?? LocalizeStringKey.Alert.GeneralProblemAlert;
        _page.Complete(cached);
    }

    private void LogLeaderboard(string outcome) => MyDebug.Info($"[Leaderboard] {_page.PageType}: {outcome}");
}
