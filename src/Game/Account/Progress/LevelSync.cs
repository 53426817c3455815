/*
 * Keeps the player's level, scores and coins in step with the account through one server function.
 * SyncAsync picks the path: a read-only preview while the restore decision is open, a first upload
 * from which only the balance is passed on, or a regular upload whose answer is announced through
 * Received and handed to the reconciliation. Both upload paths share UploadAsync, which also
 * applies the weekly protocol. Calls can overlap and the account can change during an await, so
 * the fields remember which account or request an answer belongs to.
 */
using System.Text.Json.Nodes;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Account;

/// <summary>
/// Uploads level and scores, and hears how far the account is. An account that a new installation has found with progress in it
/// is only read, until the player has decided whether to restore that.
/// </summary>
internal sealed class LevelSync(
    AccountSession session, WritePolicy policy, CoinLedger coins, Reconciliation reconciliation)
{
    public const string Function = "UpdatePlayerLevelStat";

    /// <summary>
    /// Holds the account id of the first coin request under way, null when there is none. With an
    /// id instead of a flag, a request for one account does not hold back another's.
    /// </summary>
    private string? _validatingFor;
    private string? _previewingFor;
    private int _requests;
    /// <summary>
    /// Number of the newest request whose weekly protocol was applied. If request 5 is answered
    /// before request 4, this becomes 5, and the weekly fields of 4 are skipped while the rest of
    /// its answer is still used.
    /// </summary>
    private int _appliedWeeklyRequest;

    public event Action<LevelToRetrieveModel>? Received;

    /// <summary>
    /// SpecifyKind relabels the time without shifting it. The "O" format then ends in "Z", which
    /// marks it as UTC.
    /// </summary>
    public static string WeekStart => DateTime
        .SpecifyKind(LeaderboardCache.GetWeekStartUtc(TimeController.GetCurrentTime(DateTimeKind.Utc)), DateTimeKind.Utc).ToString("O");

    public async Task SyncAsync(bool shouldSyncCoins, bool isFirstTime)
    {
        if (!session.IsLoggedIn)
            return;
        // The open decision is tested first, so neither upload branch can be reached before it is
        // settled. The preview uploads nothing and ignores both arguments.
        if (Prefs.RequiresProgressRecoveryConsent)
            await PreviewAsync();
        else if (policy.IsBlocked)
            MyDebug.Info("[GoogleOIDC] Level, score, and coin sync blocked by the account write policy.");
        else if (isFirstTime)
            await ValidateCoinsAsync(shouldSyncCoins);
        else if (await UploadAsync(shouldSyncCoins) is { } result)
            Announce(result);
    }

    /// <summary>Takes the player's answer to the restore offer. After a no, the account stays read-only for the rest of the run.</summary>
    public void ResolveConsent(bool restore)
    {
        if (!Prefs.RequiresProgressRecoveryConsent)
            return;
        // The flag stays set after a no, so later calls of SyncAsync keep going to the preview and
        // not to an upload.
        if (!restore)
        {
            MyDebug.Info("[GoogleOIDC] Legacy recovery was declined; client-to-server progress writes remain blocked.");
            return;
        }

        // Must be cleared before SyncAsync starts, which would otherwise take the preview path
        // again.
        Prefs.RequiresProgressRecoveryConsent = false;
        MyDebug.Info("[GoogleOIDC] Legacy progress recovery decision saved. restore=True.");
        SyncAsync(shouldSyncCoins: true, isFirstTime: false).Forget();
    }

    /// <summary>For an account that is ahead in nothing: nobody is asked, and all that it has beside the levels comes back.</summary>
    public void SettleUnasked(ProgressSnapshot server)
    {
        // Lifts the block on uploads. The next flag makes ExtraWordSync download the account's
        // words before it uploads its own.
        Prefs.RequiresProgressRecoveryConsent = false;
        Prefs.IsExtraWordRestoreDue = true;
        if (!server.HasStoredProgress)
            coins.Refill(server.Balance);
        coins.Hear(server.Balance);
        PlayfabUtility.SetUserExtraFromPlayFab();
        reconciliation.CatchUpAsync(session.ActiveId, server).Forget();
    }

    private static bool ApplyWeeklyProtocol(JsonObject result)
    {
        // A server that does not name a version is treated as version 1, and its weekly score, if
        // there is one, is taken over.
        if (!result.ContainsKey("weeklyProtocolVersion"))
        {
            Prefs.WeeklyLeaderboardProtocolVersion = 1;
            if (result.Number("weeklyScore") is { } score)
                ScoreHandler.SynchronizeLegacyWeeklyScore(score);
            return true;
        }

        // A version that is named must be above 1. A named 1 or an unreadable value returns false,
        // so the stored version and the number of the last applied request both stay as they were.
        if (result.Number("weeklyProtocolVersion") is > 1 and int version)
        {
            Prefs.WeeklyLeaderboardProtocolVersion = version;
            return true;
        }

        MyDebug.LogError("PlayFab returned an invalid weekly leaderboard protocol version.");
        return false;
    }

    private void Announce(JsonObject result)
    {
        // Without shares, a late answer could not be told from a change made elsewhere.
        if (AccountBalance.Read(result) is { Shares: not null } balance)
            coins.Hear(balance);
        // Built after the balance is heard, because the offer carries the wallet's figure. A
        // malformed answer ends here, with its balance already heard.
        if (ToOffer(result) is not { } offer)
            return;
        Guard.RunEach(Received, offer);

        // An upload carries one language's level. Another's may have been won while nothing could be uploaded.
        reconciliation.CatchUpAsync(session.ActiveId, new(offer.Levels, offer.TotalScore, offer.Coins)).Forget();
    }

    private LevelToRetrieveModel? ToOffer(JsonObject result)
    {
        // Positions must be kept, since a level is looked up by its language's index. [12, null,
        // 7] becomes 12, 0, 7, while an entry without a number becomes -1 and voids the whole
        // answer. An empty array passes.
        int[] levels = [.. result.List("levels").Select(level => level is null ? 0 : level.AsNumber() ?? -1)];
        if (result.Number("totalScore") is not (>= 0 and int score) || result["levels"] is not JsonArray || levels.Any(level => level < 0))
            return null;

        // Coins of -1 mean that the balance is not known yet; LoadLevelPanel hides a negative
        // figure.
        return new LevelToRetrieveModel
        {
            Levels = levels,
            TotalScore = score,
            ForceSync = result.Text("forceSync") != "0",
            Coins = coins.IsReady ? CurrencyController.GetBalance() : -1,
        };
    }

    private async Task ValidateCoinsAsync(bool shouldSyncCoins)
    {
        string id = session.ActiveId;
        if (coins.IsReady)
            return;
        if (_validatingFor == id)
        {
            MyDebug.Info("[GoogleOIDC] Initial coin balance request is already in progress for this account.");
            return;
        }

        _validatingFor = id;
        JsonObject? result = await UploadAsync(shouldSyncCoins);
        // After a switch of accounts the mark may belong to a newer request, which must not be
        // cleared here.
        if (_validatingFor == id)
            _validatingFor = null;
        // Unlike Announce, this accepts a balance without shares.
        if (AccountBalance.Read(result) is { } balance)
        {
            MyDebug.Info("[GoogleOIDC] Initial server coin balance validated without applying it locally. "
                + $"account={id}, server={balance.Coins}, local={CurrencyController.GetBalance()}.");
            coins.Hear(balance);
        }
        else if (result is not null)
        {
            MyDebug.LogWarning("[GoogleOIDC] PlayFab did not return a valid initial coin balance.");
        }
    }

    /// <summary>Returns the server function's result; null when the call failed or a field is missing.</summary>
    private async Task<JsonObject?> UploadAsync(bool shouldSyncCoins)
    {
        // Taken before the await, so the numbers follow the order of sending, not of answering.
        int request = ++_requests;
        AccountAnswer answer = await session.ExecuteAsync(Function, new()
        {
            ["level"] = GameState.UnlockedLevel,
            ["totalScore"] = ScoreHandler.GetTotalScoreOfAllLanguages(),
            ["weeklyScore"] = ScoreHandler.GetLegacyWeeklyTotalScoreOfAllLanguages(),
            ["weeklyScoreV2"] = ScoreHandler.GetWeeklyTotalScoreOfAllLanguages(),
            ["weeklyTallies"] = ScoreHandler.GetWeeklyTallies(),
            ["weeklyPeriodStartUtc"] = WeekStart,
            ["weeklyProtocolVersion"] = ScoreHandler.WeeklyLeaderboardProtocolVersion,
            ["syncCoins"] = shouldSyncCoins.ToString(),
            ["language"] = LanguageHandler.CurrentLanguage,
            ["coinShares"] = CoinLedger.Question,
        });
        session.Report(answer);
        if (answer.IsStale)
            MyDebug.Info("[GoogleOIDC] Ignoring a stale level-sync response from the previous PlayFab account.");
        if (answer.FunctionResult is JsonValue or JsonArray)
            MyDebug.LogError($"Wrong data is in UpdatePlayerLevel, {answer.FunctionResult.ToJsonString()} - not an object");
        if (answer.FunctionResult is not JsonObject result)
            return null;

        // Answers may overtake each other.
        if (request > _appliedWeeklyRequest && ApplyWeeklyProtocol(result))
            _appliedWeeklyRequest = request;
        // A JSON null counts as missing. The weekly protocol has been applied by now, even if the
        // answer is rejected here.
        return ((string[])["serverCoins", "totalScore", "forceSync", "levels"]).All(key => result[key] is not null) ? result : null;
    }

    private async Task PreviewAsync()
    {
        string id = session.ActiveId;
        MyDebug.Info("[GoogleOIDC] Level and coin sync skipped until recovery is explicitly accepted.");
        if (Prefs.IsDenyToLoadLevel() || _previewingFor == id)
        {
            MyDebug.Info(_previewingFor == id
                ? "[GoogleOIDC] A read-only recovery preview is already in progress."
                : "[GoogleOIDC] Recovery prompt was dismissed; server writes remain blocked.");
            return;
        }

        _previewingFor = id;
        MyDebug.Info("[GoogleOIDC] Loading the legacy account recovery preview without syncing local progress.");
        (ProgressSnapshot? server, AccountAnswer answer) = await ProgressSnapshot.ReadAsync(id, session.CallAsync);
        if (_previewingFor == id)
            _previewingFor = null;

        // Tested again because the player may have decided or dismissed the offer during the read.
        if (answer.IsStale || !Prefs.RequiresProgressRecoveryConsent || Prefs.IsDenyToLoadLevel())
            MyDebug.Info("[GoogleOIDC] Ignoring a stale recovery preview response.");
        else if (server is null)
            MyDebug.LogWarning($"[GoogleOIDC] Could not load the legacy recovery preview. code={answer.Error?.Name}.");
        else if (server.IsAheadOfPlayer)
            Offer(server);
        else
            SettleUnasked(server);
    }

    // The player decides about the levels. The coins are the account's own in any case.
    private void Offer(ProgressSnapshot server)
    {
        // Heard before Received is raised, so that handlers which read the wallet come after it.
        // The decision stays open until ResolveConsent is called.
        coins.Hear(server.Balance);
        Guard.RunEach(Received, server.ToRecoveryModel());
    }
}
