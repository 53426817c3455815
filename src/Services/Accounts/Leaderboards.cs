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
    private const int KeptWeeks = 10;

    /// <summary>A Friday at 20:30 UTC, as the start of every week is.</summary>
    private static readonly DateTimeOffset FirstWeek = new(1970, 1, 2, 20, 30, 0, TimeSpan.Zero);

    private static readonly int[] PrizeByPlace = [1000, 700, 500, 200, 200, 200, 200, 200, 200, 200];

    private readonly Standings _weekly = new(context.Store, WeeklyScore);
    private readonly Standings _ofAllTime = new(context.Store, ProgressFunctions.TotalScore);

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

    /// <summary>Those that somebody had points in, each paid when a later one began.</summary>
    private HashSet<string> PaidWeeks
    {
        get => [.. (context.Store.Get(Shelf, "paid") ?? "").Split(' ')];
        set => context.Store.Set(Shelf, "paid", string.Join(' ', value));
    }

    /// <summary>
    /// Begins another week if the clock says so. Each earlier one is paid once, by its own points, however the clock came here. It changes
    /// accounts, so it comes before any is loaded.
    /// </summary>
    public void TurnWeek()
    {
        long week = (context.Clock.GetUtcNow() - FirstWeek).Days / 7, running = RunningWeek;
        if (week == running)
            return;

        RunningWeek = week;
        if (running == 0)
            return;

        WeeklyVersion++;
        List<StoredAccount> accounts = [.. book.All.OrderBy(account => account.ReachedAs.GetValueOrDefault(WeeklyScore))];
        foreach (StoredAccount account in accounts)
            SetAside(account, running);
        HashSet<string> paid = PaidWeeks;
        foreach (long earlier in accounts.SelectMany(account => account.OtherWeeks.Keys).Where(other => other < week).Distinct().ToList())
        {
            if (paid.Add($"{earlier}"))
                Pay(accounts, earlier);
        }

        PaidWeeks = paid;
        foreach (StoredAccount account in accounts)
        {
            TakeUp(account, week);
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
    /// Takes the running week's score from an upload. That holds what one installation has won on the account, by the runs that won it; the
    /// week's score is the sum of the highest that was heard of each.
    /// </summary>
    public void RaiseWeekly(StoredAccount account, JsonNode? upload)
    {
        JsonNode? told = upload.Entries("weeklyTallies", MostTallies) is { } weeks
            ? weeks.FirstOrDefault(week => IsRunning(week.Key)).Value
            : ReadOlder(upload);
        if (told is not JsonObject { Count: > 0 } runs)
            return;

        // Older accounts hold a score without tallies.
        Dictionary<string, int> tallies = account.WeeklyTallies = TalliesOf(account);
        foreach ((string run, _) in runs)
            tallies[run] = Math.Max(tallies.GetValueOrDefault(run), runs.Count(run));
        if (tallies.Count > MostTallies || tallies.Keys.Any(run => run.Length > 64))
            throw Arguments.Invalid("weeklyTallies");
        if (Sum(tallies) > 0)
            Raise(account, WeeklyScore, Sum(tallies));
    }

    public JsonObject Top(JsonObject body) => Board(StandingsOf(body), body.Count("StartPosition"), RowCount(body));

    /// <summary>Empty for a caller without a score. Closed weeks are not kept: the answer's version says which board this is.</summary>
    public JsonObject Around(StoredAccount caller, JsonObject body)
    {
        (Standings? standings, int count) = (StandingsOf(body), RowCount(body));
        int position = standings?.PositionOf(caller) ?? -1;
        return Board(standings, Math.Max(0, position - count / 2), position < 0 ? 0 : count);
    }

    private static Dictionary<string, int> TalliesOf(StoredAccount account) =>
        account.WeeklyTallies.Count == 0 && account.Statistics.GetValueOrDefault(WeeklyScore) is > 0 and int score
            ? new() { [""] = score }
            : account.WeeklyTallies;

    private static int Sum(Dictionary<string, int> tallies) => int.CreateSaturating(tallies.Values.Sum(points => (long)points));

    private static void SetAside(StoredAccount account, long week)
    {
        if (TalliesOf(account) is var tallies && Sum(tallies) > 0)
            account.OtherWeeks[week] = tallies;
        account.OtherWeeks = account.OtherWeeks.OrderBy(other => other.Key).TakeLast(KeptWeeks).ToDictionary();
        account.Statistics.Remove(WeeklyScore);
        account.WeeklyTallies = [];
    }

    private static void Pay(List<StoredAccount> accounts, long week)
    {
        IEnumerable<StoredAccount> standings = accounts.Where(account => account.OtherWeeks.ContainsKey(week))
            .OrderByDescending(account => Sum(account.OtherWeeks[week]));
        foreach ((StoredAccount account, int prize) in standings.Zip(PrizeByPlace))
            account.Grant(WeeklyCoins, prize);
    }

    private static int RowCount(JsonObject body) => Math.Min(body.Count("MaxResultsCount"), MostRows);

    private void TakeUp(StoredAccount account, long week)
    {
        if (!account.OtherWeeks.Remove(week, out Dictionary<string, int>? tallies))
            return;
        account.WeeklyTallies = tallies;
        Raise(account, WeeklyScore, Sum(tallies));
    }

    private bool IsRunning(string? start) =>
        DateTimeOffset.TryParse(start, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out DateTimeOffset time)
        && time == FirstWeek.AddDays(7 * RunningWeek);

    /// <summary>Older games name one tally, or none, and the week that they believe in.</summary>
    private JsonObject? ReadOlder(JsonNode? upload)
    {
        string score = upload.Member("weeklyProtocolVersion") is null ? "weeklyScore" : "weeklyScoreV2";
        return IsRunning(upload.OptionalText("weeklyPeriodStartUtc")) && upload.Member(score) is not null && upload.Count(score) > 0
            ? new JsonObject { [upload.OptionalText("weeklyTally") ?? ""] = upload.Count(score) }
            : null;
    }

    /// <summary>Null for a statistic that no game shows a board of.</summary>
    private Standings? StandingsOf(JsonObject body) => body.Text("StatisticName") switch
    {
        WeeklyScore => _weekly,
        ProgressFunctions.TotalScore => _ofAllTime,
        _ => null,
    };

    private JsonObject Board(Standings? standings, int start, int count) => new()
    {
        ["Leaderboard"] = (standings?.Read(start, count) ?? []).ToJsonArray(),
        ["Version"] = standings == _weekly ? WeeklyVersion : 0,
    };

    private long Read(string key) => long.Parse(context.Store.Get(Shelf, key) ?? "0", CultureInfo.InvariantCulture);

    private void Write(string key, long value) => context.Store.Set(Shelf, key, value.ToString(CultureInfo.InvariantCulture));
}
