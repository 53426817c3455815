using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Account;

/// <summary>
/// Brings an account's progress before the player, within one frame. Each account's progress lies by itself in the player's data, so what
/// is left behind waits there. What follows from the new levels, such as the open chapters, is left to <see cref="VersionDataSyncer"/>,
/// which catches up at the next start if the game dies first.
/// </summary>
internal sealed class ProgressRestore(
    AccountSession session, WritePolicy policy, CoinLedger coins, Reconciliation reconciliation, AccountPrompts prompts)
{
    private const int LevelOfProfileTutorial = 9;

    /// <summary>Adds what the service holds to what is here: the higher level in each language, and the larger score.</summary>
    public static void Merge(ProgressSnapshot server)
    {
        var local = ProgressSnapshot.CaptureLocal();
        ProgressSnapshot merged = local.MergeWith(server);
        foreach ((int index, string language) in LanguageHandler.SupportedLanguages.Index())
        {
            // The letters and points of a level begun here are no start for a later one.
            if (merged.Levels[index] != local.Levels[index])
                Prefs.ForgetLevelInPlay(language);
        }

        int highest = merged.Levels.Max();
        Prefs.SetLevelsBaseOnLanguage(merged.Levels);
        Prefs.SeenHomeDailyChallengeTutorial = highest >= RemoteConfigController.Instance.LevelsInfoConfig.MinLevelToUnlockDailyChallenge;
        Prefs.SeenHomeProfileButtonTutorial = highest >= LevelOfProfileTutorial;

        // The account stores only the total score of all languages. The current language gets that total less the others' scores.
        ScoreHandler.SetTotalScore(merged.TotalScore - local.TotalScore + ScoreHandler.GetTotalScoreOfCurrentLanguage());
        Prefs.IsExtraWordRestoreDue = true;
        Prefs.LastAdRemovalCheck = 0;
        VersionDataSyncer.MarkMigrationPending();
    }

    /// <summary>
    /// Shows the progress of the account, which is active by now: what it has here, and what the service tells. Nothing is lost where the
    /// player <paramref name="bringsAlong"/> levels, score and coins: the account then keeps the higher of each.
    /// </summary>
    public void Show(string accountId, ProgressSnapshot server, bool bringsAlong)
    {
        (var left, CoinShares? book) = (ProgressSnapshot.CaptureLocal(), CoinLedger.Kept);
        if (!AccountSession.AreSame(accountId, Prefs.ProgressOwner))
        {
            Prefs.ShowProgressOf(accountId);
            coins.Open();
        }

        Merge(server);
        coins.Hear(server.Balance);
        if (!bringsAlong)
            return;

        Merge(left);
        CoinShares? known = server.Shares?.MergeWith(CoinLedger.Kept);
        coins.BringAlong(left.Coins - CurrencyController.GetBalance(), book?.ReceiptsFor(known) ?? []);
    }

    /// <summary>Gives the account all that is shown. It holds as many coins as are known, and gets the others.</summary>
    public void HandTo(string accountId, int knownCoins)
    {
        CoinShares? book = CoinLedger.Kept;
        Prefs.HandProgressTo(accountId);
        CoinLedger.Expect(new AccountBalance(knownCoins, CoinShares.None));
        coins.Book(book?.ReceiptsFor(null) ?? []);
    }

    /// <summary>
    /// Shows the device account's progress if the player is back in it: after signing out, after a change of service, or when the Google
    /// account no longer lets this installation in. One that has a Google identity of its own shows what it holds, so that nothing of a
    /// visitor gets into it; any other keeps the higher of each. Who comes from another service brings all else along. Until the account can
    /// be read, the player goes on seeing the earlier progress, and nothing is written.
    /// </summary>
    /// <param name="isExpected">The player has just signed out. Otherwise it waits for the end of a level.</param>
    public async Task ComeToDeviceAccountAsync(bool isExpected)
    {
        (string id, string previous) = (session.ActiveId, Prefs.ProgressOwner);
        bool wasSignedIn = AccountSession.AreSame(previous, Prefs.GoogleOidcPlayFabId);
        if (!policy.IsProgressElsewhere || (wasSignedIn && policy.KnownState == WritePolicy.ServerGoogleLinkState.Unknown))
            return;

        (ProgressSnapshot? server, _) = await ProgressSnapshot.ReadAsync(id, session.CallAsync);
        if (server is null || (prompts.IsInLevel && !isExpected))
            return;

        var left = ProgressSnapshot.CaptureLocal();
        Show(id, server, bringsAlong: !wasSignedIn || policy.KnownState == WritePolicy.ServerGoogleLinkState.NotLinked);
        if (!wasSignedIn)
            Prefs.TakeAlongFrom(previous);
        if (prompts.HasLeftSplash && !ProgressSnapshot.CaptureLocal().Levels.SequenceEqual(left.Levels))
            prompts.EnterProgress();
        reconciliation.CatchUpAsync(id, server).Forget();
    }
}
