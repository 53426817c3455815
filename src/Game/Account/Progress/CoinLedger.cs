using System.Text.Json.Nodes;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Account;

/// <summary>
/// The wallet's copy in the account. It remembers which balance the server is known to have had, so that coins won or spent
/// while nothing could be uploaded can be told from those of another installation. A service that keeps <see cref="CoinShares"/> adds
/// an upload to the balance that it has by then; any other replaces its balance with the wallet.
/// </summary>
internal sealed class CoinLedger(AccountSession session, WritePolicy policy)
{
    private const string CatchUpReason = "CarryOver";

    private string? _readyFor;
    private string? _nextReason;
    private bool _isUploading;

    /// <summary>What the account holds once all that was sent has arrived.</summary>
    public static AccountBalance Known =>
        new(Prefs.KnownServerCoin, Prefs.KnownCoinShares is { Length: > 0 } json ? CoinShares.Read(JsonNode.Parse(json)) : null);

    /// <summary>The server's balance has been seen in this run, so the wallet may be uploaded.</summary>
    public bool IsReady =>
        session.IsLoggedIn && Prefs.RecoverServerCoin >= 0
        && session.IsActive(_readyFor) && session.IsActive(Prefs.RecoverServerCoinOwnerId);

    // With the computer's name, so that a data folder copied to a second computer gets a share of its own.
    private static string Installation => Prefs.GetHashSha256(Prefs.DeviceID + App.Current.Device.Name)[..16];

    private static int Wallet => CurrencyController.GetBalance();

    private bool IsWritable => IsReady && !policy.IsBlocked && !Prefs.RequiresProgressRecoveryConsent;

    private bool KnowsAccount => session.IsActive(Prefs.KnownServerCoinOwnerId);

    /// <summary>
    /// For a store that came from its spare copy: the stored server balance and coin transfers may be out of date, and would count coins
    /// twice. Only what the wallet wins or spends from now on is carried over. The stored shares stay valid, because they are written to
    /// the spare before they are sent.
    /// </summary>
    public static void DistrustNotes()
    {
        if (Known.Shares is null)
            Prefs.KnownServerCoin = Prefs.SentServerCoin = Wallet;
        foreach (string id in (string[])[Prefs.FullPlayFabId, Prefs.DevicePlayFabId, Prefs.GoogleOidcPlayFabId])
            Prefs.SetCoinTransfer(id, null);
    }

    public void Reset()
    {
        (_readyFor, _nextReason) = (null, null);
        (Prefs.RecoverServerCoin, Prefs.RecoverServerCoinOwnerId, Prefs.KnownServerCoinOwnerId) = (-1, "", "");
    }

    /// <summary>
    /// After lost data: whatever the new wallet gains or loses beyond its starting coins will be carried over to the account.
    /// </summary>
    public void StartOver(string accountId)
    {
        Reset();
        Note(accountId, new AccountBalance(Prefs.StartingCoins));
    }

    public void Remember(AccountBalance server) => Note(session.ActiveId, Complete(server));

    /// <summary>
    /// Takes the first server balance of a run. On a Google account, the wallet takes over what other
    /// installations have won or spent. On any other account the wallet stays as it is, and is uploaded now unless
    /// that would cost the account coins which this installation has never seen.
    /// </summary>
    public void Validate(AccountBalance server)
    {
        int coins = Complete(server).Coins;
        if (session.IsOnGoogleAccount || (KnowsAccount && KnownBeside(coins) == coins))
        {
            TakeOver(server);
            return;
        }

        Accept(server);
        if (Wallet > coins)
            CatchUp();
    }

    /// <summary>
    /// Takes over what other installations have done to a Google account's balance. Only with shares: without them, a late answer could not
    /// be told from a change made elsewhere.
    /// </summary>
    public void Refresh(AccountBalance server)
    {
        if (IsWritable && session.IsOnGoogleAccount && server.Shares is not null)
            TakeOver(server);
    }

    /// <summary>The server's balance with the shares that it has not heard of yet, or has forgotten.</summary>
    public AccountBalance Complete(AccountBalance server)
    {
        if (!KnowsAccount || server.Shares is not { } told || Known.Shares is not { } known)
            return server;
        CoinShares all = told.MergeWith(known);
        return new AccountBalance(Bounded(server.Coins + all.Sum - told.Sum), all);
    }

    /// <summary>
    /// The server's balance, with what the wallet has won or spent since the server last heard of it. Where that is not known, as after
    /// a change of service, the larger of the two holds.
    /// </summary>
    public int CarryOver(int serverCoins) =>
        KnowsAccount ? Bounded((long)serverCoins + Wallet - KnownBeside(serverCoins)) : Math.Max(serverCoins, Wallet);

    /// <summary>
    /// What the wallet holds after a restore; -1 while the server's balance is unknown. An offer may wait while coins come and go.
    /// </summary>
    public int BalanceAfter(LevelToRetrieveModel offer) => offer.RecoveryMode switch
    {
        ProgressRecoveryMode.AccountSwitch => offer.Coins,
        ProgressRecoveryMode.Standard when IsReady => Prefs.RecoverServerCoin,
        ProgressRecoveryMode.Standard when !Prefs.RequiresProgressRecoveryConsent => -1,
        _ => CarryOver(offer.Coins),
    };

    public void TakeOver(AccountBalance server)
    {
        Adopt(server);
        if (Wallet != server.Coins)
            CatchUp();
    }

    /// <summary>
    /// Uploads the wallet, one call at a time, or an older balance could arrive last. Changes made meanwhile share one call.
    /// </summary>
    public void Upload(string reason)
    {
        if (!IsWritable)
        {
            MyDebug.LogWarning("[GoogleOIDC] Absolute coin sync blocked because the active account balance is not writable. "
                + $"writePolicyBlock={policy.IsBlocked}, requested={Wallet}, reason={reason}.");
            return;
        }

        _nextReason = reason;
        if (!_isUploading)
            session.FinishBeforeQuitting(UploadInTurnAsync()).Forget();
    }

    /// <summary>Sends the wallet's balance without asking the write policy.</summary>
    public async Task<bool> SendAsync(string reason)
    {
        (string id, int balance) = (session.ActiveId, Wallet);
        var upload = new JsonObject { ["syncCoins"] = "true", ["amount"] = balance, ["reason"] = reason };
        Prefs.SentServerCoin = balance;
        CoinShares? shares = Known.Shares?.Add(Installation, balance - Prefs.KnownServerCoin);
        if (shares is not null)
        {
            Note(id, new AccountBalance(balance, shares));
            upload["coinShares"] = shares.ToJson();
        }

        // The disk comes first. After a kill, a server that is ahead of it would bring back coins whose reward is still unclaimed.
        if (!await App.Current.Store.TryCommitAsync() || !session.IsActive(id))
            return false;

        AccountAnswer answer = await session.ExecuteAsync("UpdateVirtualCurrency", upload);
        session.Report(answer);
        if (answer.Error is not null)
        {
            // The upload may have arrived all the same. Another would overwrite SentServerCoin, by which that is found out, so uploads stop
            // until the server's balance has been seen again.
            if (!answer.IsStale)
                _readyFor = null;
        }
        else if (shares is not null && AccountBalance.Read(answer.FunctionResult) is { Shares: not null } merged)
        {
            Adopt(merged);
        }
        else
        {
            Note(id, new AccountBalance(balance));
        }

        return answer.Error is null;
    }

    private static int Bounded(long coins) => (int)Math.Clamp(coins, 0, int.MaxValue);

    /// <summary>
    /// The balance that the server was last known to have. That is the one last sent if the server shows it now,
    /// even though the confirmation was lost.
    /// </summary>
    private static int KnownBeside(int serverCoins) => Prefs.SentServerCoin == serverCoins ? serverCoins : Prefs.KnownServerCoin;

    private static void Note(string accountId, AccountBalance known)
    {
        (Prefs.KnownServerCoin, Prefs.SentServerCoin, Prefs.KnownServerCoinOwnerId) = (known.Coins, known.Coins, accountId);
        Prefs.KnownCoinShares = known.Shares?.ToJson().ToJsonString() ?? "";
    }

    /// <summary>Remembers the server's balance and allows uploads from now on. The wallet stays as it is.</summary>
    private void Accept(AccountBalance server)
    {
        Remember(server);
        Prefs.RecoverServerCoin = Prefs.KnownServerCoin;
        Prefs.RecoverServerCoinOwnerId = _readyFor = session.ActiveId;
    }

    private void Adopt(AccountBalance server)
    {
        int balance = CarryOver(Complete(server).Coins);
        Accept(server);
        Prefs.RecoverServerCoin = balance;
        if (balance != Wallet)
            CurrencyController.RestoreBalanceFromServer(balance);
    }

    private void CatchUp()
    {
        Prefs.RecoverServerCoin = Wallet;
        Upload(CatchUpReason);
    }

    private async Task<bool> UploadInTurnAsync()
    {
        _isUploading = true;
        bool isSent = false;
        while (_nextReason is { } reason)
        {
            _nextReason = null;
            isSent = IsWritable && await SendAsync(reason);
        }

        _isUploading = false;
        return isSent;
    }
}
