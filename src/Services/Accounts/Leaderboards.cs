using System.Globalization;
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Accounts;

/// <summary>The boards, and the week that one of them lasts. A board holds the accounts with a score above 0, and nobody else.</summary>
internal sealed class Leaderboards(ServiceContext context, AccountBook book)
{
    private const string WeeklyScore = "WeeklyTotalScore";
    private const string WeeklyCoins = "WG";
    private const string Shelf = "accounts.boards";
    private const int MostRows = 100;
    private const int MostTallies = 1000;

    /// <summary>A Friday at 20:30 UTC, as the start of every week is.</summary>
    private static readonly DateTimeOffset FirstWeek = new(1970, 1, 2, 20, 30, 0, TimeSpan.Zero);

    private static readonly int[] PrizeByPlace = [1000, 700, 500, 200, 200, 200, 200, 200, 200, 200];

    /// <summary>Counted from the first; 0 before the first request.</summary>
    private long RunningWeek
    {
        get => Read("week");
        set => Write("week", value);
    }

    private long WeeklyVersion
    {
        get => Read("version");
        set => Write("version", value);
    }

    /// <summary>Closes the running week if it is over. It changes accounts, so it comes before any is loaded.</summary>
    public void TurnWeek()
    {
        long week = (context.Clock.GetUtcNow() - FirstWeek).Days / 7, running = RunningWeek;

        // A clock that slips back over the week's start must not close it twice; one that was weeks ahead must not stop the board.
        if (week == running || week == running - 1)
            return;

        RunningWeek = week;
        if (running == 0)
            return;

        WeeklyVersion++;
        foreach ((int position, StoredAccount account) in Standings(WeeklyScore).Index())
        {
            if (week > running && position < PrizeByPlace.Length)
                account.Grant(WeeklyCoins, PrizeByPlace[position]);
            account.Statistics.Remove(WeeklyScore);
            account.WeeklyTallies.Clear();
            book.Save(account);
        }
    }

    /// <summary>A score never falls. Saving the account is the caller's part.</summary>
    public void Raise(StoredAccount account, string statistic, int score)
    {
        if (account.Statistics.TryGetValue(statistic, out int held) && held >= score)
            return;

        account.Statistics[statistic] = score;
        Write("raises", account.ReachedAs[statistic] = Read("raises") + 1);
    }

    /// <summary>
    /// Takes the week's score from an upload, unless it was earned in another week. An upload holds only what one installation has
    /// won since it came to the account, under the name of that tally; the week's score is the sum of the tallies.
    /// </summary>
    public void RaiseWeekly(StoredAccount account, JsonNode? upload)
    {
        string key = upload.Member("weeklyProtocolVersion") is null ? "weeklyScore" : "weeklyScoreV2";
        bool isRunningWeek = DateTimeOffset.TryParse(
                upload.OptionalText("weeklyPeriodStartUtc"), CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var start)
            && start == FirstWeek.AddDays(7 * RunningWeek);
        if (!isRunningWeek || upload.Member(key) is null || upload.Count(key) is not (> 0 and int score))
            return;

        // Older games name no tally, and older accounts hold a score without any.
        Dictionary<string, int> tallies = account.WeeklyTallies;
        string tally = upload.Member("weeklyTally") is null ? "" : upload.Text("weeklyTally", shortest: 0, longest: 64);
        if (tallies.Count == 0)
            tallies[""] = account.Statistics.GetValueOrDefault(WeeklyScore);
        tallies[tally] = Math.Max(tallies.GetValueOrDefault(tally), score);
        if (tallies.Count > MostTallies)
            throw Arguments.Invalid("weeklyTally");
        Raise(account, WeeklyScore, int.CreateSaturating(tallies.Values.Sum(points => (long)points)));
    }

    public JsonObject Top(JsonObject body)
    {
        string statistic = body.Text("StatisticName");
        return Board(statistic, Standings(statistic), body.Count("StartPosition"), RowCount(body));
    }

    /// <summary>Empty for a caller without a score. Closed weeks are not kept: the answer's version says which board this is.</summary>
    public JsonObject Around(StoredAccount caller, JsonObject body)
    {
        (string statistic, int count) = (body.Text("StatisticName"), RowCount(body));
        List<StoredAccount> standings = Standings(statistic);
        int position = standings.FindIndex(account => account.Id == caller.Id);
        return Board(statistic, standings, Math.Max(0, position - count / 2), position < 0 ? 0 : count);
    }

    private static int RowCount(JsonObject body) => Math.Min(body.Count("MaxResultsCount"), MostRows);

    private List<StoredAccount> Standings(string statistic) =>
    [
        .. book.All.Where(account => account.Statistics.GetValueOrDefault(statistic) > 0)
            .OrderByDescending(account => account.Statistics[statistic])
            .ThenBy(account => account.ReachedAs.GetValueOrDefault(statistic)),
    ];

    private JsonObject Board(string statistic, List<StoredAccount> standings, int start, int count) => new()
    {
        ["Leaderboard"] = standings.Index().Skip(start).Take(count).Select(row => new JsonObject
        {
            ["PlayFabId"] = row.Item.Id,
            ["DisplayName"] = row.Item.DisplayName,
            ["Position"] = row.Index,
            ["StatValue"] = row.Item.Statistics[statistic],
            ["Profile"] = row.Item.ToProfile(),
        }).ToJsonArray(),
        ["Version"] = statistic == WeeklyScore ? WeeklyVersion : 0,
    };

    private long Read(string key) => long.Parse(context.Store.Get(Shelf, key) ?? "0", CultureInfo.InvariantCulture);

    private void Write(string key, long value) => context.Store.Set(Shelf, key, value.ToString(CultureInfo.InvariantCulture));
}
