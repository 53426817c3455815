namespace Quorvanta.Game.Account;

/// <summary>
/// Other installations play on the accepted Google account too, so each start compares it with this one before anything is written.
/// Whatever fails leaves writes blocked until the comparison is made again.
/// </summary>
internal sealed class Reconciliation(AccountSession session, WritePolicy policy, CoinLedger coins, AccountPrompts prompts)
{
    /// <summary>Where the account is ahead, this ends with the question to the player still open.</summary>
    public async Task RunAsync()
    {
        string id = session.ActiveId;
        var local = ProgressSnapshot.CaptureLocal();
        MyDebug.Info($"[GoogleOIDC] Reading a non-mutating startup snapshot. account={id}, "
            + $"localLevels=[{string.Join(',', local.Levels)}], localScore={local.TotalScore}, localCoins={local.Coins}.");
        (ProgressSnapshot? server, AccountAnswer answer) = await ProgressSnapshot.ReadAsync(id, session.CallAsync);
        if (server is null)
        {
            MyDebug.LogWarning(answer.IsStale
                ? $"[GoogleOIDC] Ignoring a stale startup snapshot for {id}."
                : $"[GoogleOIDC] Startup reconciliation could not read PlayFab. code={answer.Error?.Name}. "
                    + "Progress uploads remain blocked until the next try.");
            return;
        }

        ProgressSnapshot.Relation relation = local.CompareWith(server);
        MyDebug.Info($"[GoogleOIDC] Startup reconciliation result. account={id}, relation={relation}, "
            + $"serverHasProgress={server.HasStoredProgress}, serverLevels=[{string.Join(',', server.Levels)}], "
            + $"serverScore={server.TotalScore}, serverCoins={server.Coins}.");
        if (relation == ProgressSnapshot.Relation.Equal)
            Finish(server);
        else if (relation == ProgressSnapshot.Relation.LocalAhead)
            await UploadAllAsync(id, local, server);
        else
            QueueRestore(id, local, server, needsUpload: relation == ProgressSnapshot.Relation.Mixed);
    }

    /// <summary>Uploads the levels of all languages, if the account turns out to lack one.</summary>
    public async Task CatchUpAsync(string id, ProgressSnapshot server)
    {
        var local = ProgressSnapshot.CaptureLocal();
        if (!policy.IsBlocked && local.CompareWith(server) is ProgressSnapshot.Relation.LocalAhead or ProgressSnapshot.Relation.Mixed)
            await UploadLevelsAsync(id, local);
    }

    private async Task UploadAllAsync(string id, ProgressSnapshot local, ProgressSnapshot server)
    {
        if (!server.HasStoredProgress)
            coins.Refill(server.Balance);

        if (await UploadLevelsAsync(id, local) && (server.HasStoredProgress || await coins.SendAsync("AndroidStartupEmptyAccountSync")))
        {
            Finish(server);

            // The player may have won a level meanwhile.
            CatchUpAsync(id, local).Forget();
        }
        else
        {
            MyDebug.LogWarning("[GoogleOIDC] Startup upload failed; normal progress writes remain blocked until the next try.");
        }
    }

    private void QueueRestore(string id, ProgressSnapshot local, ProgressSnapshot server, bool needsUpload)
    {
        // Whatever becomes of the levels, the coins are the account's own.
        coins.Hear(server.Balance);
        ProgressSnapshot progress = local.MergeWith(server);
        LevelToRetrieveModel offer = progress.ToRecoveryModel(ProgressRecoveryMode.MandatoryStartup);
        if (!prompts.QueueRestore(offer with { ConfirmRequested = onDone => RestoreAsync().Then(onDone) }))
        {
            MyDebug.LogError("[GoogleOIDC] Mandatory startup recovery could not be queued because Game Flow is unavailable.");
            return;
        }

        policy.WaitForPlayer();
        MyDebug.Info($"[GoogleOIDC] Mandatory startup recovery queued through Game Flow. account={id}.");

        async Task<bool> RestoreAsync()
        {
            if (!session.IsActive(id) || (needsUpload && !await UploadLevelsAsync(id, progress)))
                return false;

            // Merged once more: the player may have won a level since the start.
            ProgressRestore.Merge(progress);
            Finish(server);
            return true;
        }
    }

    private async Task<bool> UploadLevelsAsync(string id, ProgressSnapshot progress)
    {
        int weeklyScore = ScoreHandler.GetWeeklyTotalScoreOfAllLanguages();
        foreach ((int index, string language) in LanguageHandler.SupportedLanguages.Index())
        {
            if (!session.IsActive(id))
                return false;
            AccountAnswer answer = await session.ExecuteAsync(LevelSync.Function, new()
            {
                ["level"] = progress.Levels.ElementAtOrDefault(index),
                ["totalScore"] = progress.TotalScore,
                ["weeklyScore"] = weeklyScore,
                ["weeklyTallies"] = ScoreHandler.GetWeeklyTallies(),
                ["weeklyPeriodStartUtc"] = LevelSync.WeekStart,
                ["syncCoins"] = "false",
                ["language"] = language,

                // Asks about none: only the levels matter here, and a caller that leaves this out is told the whole book.
                ["coinShares"] = "",
            });
            if (answer.Error is { } error)
            {
                MyDebug.LogWarning($"[GoogleOIDC] The level in {language} was not uploaded. {error.Report}");
                return false;
            }
        }

        return true;
    }

    private void Finish(ProgressSnapshot server)
    {
        policy.IsReconciliationPending = Prefs.RequiresProgressRecoveryConsent = Prefs.BlockBaseAccountProgressWrites = false;
        if (server.HasStoredProgress)
            coins.Hear(server.Balance);
    }
}
