using System.Text.Json.Nodes;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Account;

/// <summary>How far a player is, here or in an account.</summary>
/// <param name="Levels">One for each of <see cref="LanguageHandler.SupportedLanguages"/>; one that is missing counts as 0.</param>
public sealed record ProgressSnapshot(IReadOnlyList<int> Levels, int TotalScore, int Coins, bool HasStoredProgress = true)
{
    private const string LevelPrefix = "Player Level_";
    private const string TotalScoreName = "Player Total Score";

    public enum Relation { Equal, LocalAhead, ServerAhead, Mixed }

    /// <summary>What the account has told of its coins' entries; null for local progress, and where the service keeps none.</summary>
    public CoinShares? Shares { get; init; }

    public AccountBalance Balance => new(Coins, Shares);

    /// <summary>Has a level or points that the player lacks here. Coins need no question: the wallet takes them over anyway.</summary>
    public bool IsAheadOfPlayer => CaptureLocal().CompareWith(this) is Relation.ServerAhead or Relation.Mixed;

    public static ProgressSnapshot CaptureLocal() => new(
        [.. LanguageHandler.SupportedLanguages.Select(Prefs.GetMainLevel)],
        ScoreHandler.GetTotalScoreOfAllLanguages(),
        CurrencyController.GetBalance());

    /// <summary>Reads an account's progress and writes nothing. When the snapshot is null, the answer holds the error.</summary>
    /// <param name="call">Of the session, or of a client that is logged into another account.</param>
    public static async Task<(ProgressSnapshot? Snapshot, AccountAnswer Answer)> ReadAsync(
        string accountId, Func<string, JsonObject?, Task<AccountAnswer>> call)
    {
        AccountAnswer[] answers = await Task.WhenAll(
            call("GetPlayerStatistics", null), call("GetUserInventory", CoinLedger.QuestionTo(accountId)));
        if (Array.Find(answers, answer => answer.Error is not null) is { } failed)
            return (null, failed);

        Dictionary<string, int> statistics = [];
        foreach (JsonNode? entry in answers[0].Data.List("Statistics"))
            statistics[entry.Text("StatisticName") ?? ""] = Math.Max(0, entry.Number("Value") ?? 0);

        AccountAnswer answer = answers[1];
        int coins = Math.Max(0, answer.Data.Member("VirtualCurrency").Number("GC") ?? 0);
        var snapshot = new ProgressSnapshot(
            [.. LanguageHandler.SupportedLanguages.Select(language => statistics.GetValueOrDefault(LevelPrefix + language))],
            statistics.GetValueOrDefault(TotalScoreName),
            coins,
            coins > 0 || statistics.Keys.Any(name => name == TotalScoreName || name.StartsWith(LevelPrefix, StringComparison.Ordinal)));
        return (snapshot with { Shares = CoinShares.Read(answer.Data.Member("CoinShares")) }, answer);
    }

    /// <summary>Compares levels and score. Coins are left out: they are also spent, so more of them does not mean further on.</summary>
    public Relation CompareWith(ProgressSnapshot server)
    {
        bool isAhead = TotalScore > server.TotalScore || Beside(server).Any(level => level.Own > level.Other);
        bool isBehind = TotalScore < server.TotalScore || Beside(server).Any(level => level.Own < level.Other);
        return !server.HasStoredProgress ? Relation.LocalAhead
            : isAhead ? (isBehind ? Relation.Mixed : Relation.LocalAhead)
            : isBehind ? Relation.ServerAhead : Relation.Equal;
    }

    /// <summary>The account's progress as the player will see it: with what it has here, and what was not uploaded yet.</summary>
    public ProgressSnapshot CompleteFor(string accountId) => Prefs.ReadProgressOf(
        accountId, () => CaptureLocal().MergeWith(this) with { Coins = CoinLedger.WalletBeside(Balance) });

    /// <summary>The best of both, with the server's coins.</summary>
    public ProgressSnapshot MergeWith(ProgressSnapshot server) =>
        new([.. Beside(server).Select(level => Math.Max(level.Own, level.Other))], Math.Max(TotalScore, server.TotalScore), server.Coins);

    public LevelToRetrieveModel ToRecoveryModel(ProgressRecoveryMode mode = ProgressRecoveryMode.Standard) =>
        new() { Levels = [.. Levels], TotalScore = TotalScore, Coins = Coins, ForceSync = true, RecoveryMode = mode };

    private IEnumerable<(int Own, int Other)> Beside(ProgressSnapshot other) =>
        Enumerable.Range(0, Math.Max(Levels.Count, other.Levels.Count))
            .Select(i => (Levels.ElementAtOrDefault(i), other.Levels.ElementAtOrDefault(i)));
}
