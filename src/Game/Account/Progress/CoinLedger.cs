using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Account;

/// <summary>
/// The wallet's copy in the account. It remembers which balance the server is known to have had, so that coins won or spent
/// while nothing could be uploaded can be told from those of another installation.
/// </summary>
internal sealed class CoinLedger(AccountSession session, WritePolicy policy)
{
    private const string CatchUpReason = "CarryOver";

    private string? _readyFor;
    private (int Balance, string Reason)? _next;
    private bool _isUploading;

    /// <summary>The server's balance has been seen in this run, so the wallet may replace it.</summary>
    public bool IsReady =>
        session.IsLoggedIn && Prefs.RecoverServerCoin >= 0
        && session.IsActive(_readyFor) && session.IsActive(Prefs.RecoverServerCoinOwnerId);

    private bool IsWritable => IsReady && !policy.IsBlocked && !Prefs.RequiresProgressRecoveryConsent;

    /// <summary>
    /// For data from the spare copy: the server may have moved on since, and old notes would count coins twice.
    /// Only what the wallet wins or spends from now on is carried over.
    /// </summary>
    public static void DistrustNotes()
    {
        Prefs.KnownServerCoin = Prefs.SentServerCoin = CurrencyController.GetBalance();
        foreach (string id in (string[])[Prefs.FullPlayFabId, Prefs.DevicePlayFabId, Prefs.GoogleOidcPlayFabId])
            Prefs.SetCoinTransfer(id, null);
    }

    public void Reset()
    {
        (_readyFor, _next) = (null, null);
        (Prefs.RecoverServerCoin, Prefs.RecoverServerCoinOwnerId, Prefs.KnownServerCoinOwnerId) = (-1, "", "");
    }

    public void Remember(int serverCoins) =>
        (Prefs.KnownServerCoin, Prefs.SentServerCoin, Prefs.KnownServerCoinOwnerId) = (serverCoins, serverCoins, session.ActiveId);

    /// <summary>Leaves the wallet as it is.</summary>
    public void Accept(int serverCoins)
    {
        Remember(serverCoins);
        Prefs.RecoverServerCoin = serverCoins;
        Prefs.RecoverServerCoinOwnerId = _readyFor = session.ActiveId;
    }

    /// <summary>
    /// Where nobody else has touched the server's balance, the wallet is the newer one and goes up. What other installations have
    /// done to a Google account's balance is taken over; any other difference leaves the wallet as it is.
    /// </summary>
    public void Validate(int serverCoins)
    {
        if (Known(serverCoins) is { } known && (known == serverCoins || session.IsOnGoogleAccount))
            TakeOver(serverCoins);
        else
            Accept(serverCoins);
    }

    /// <summary>The server's balance, with what the wallet has won or spent since the server last heard of it.</summary>
    public int CarryOver(int serverCoins) => Known(serverCoins) is { } known
        ? (int)Math.Clamp((long)serverCoins + CurrencyController.GetBalance() - known, 0, int.MaxValue)
        : serverCoins;

    /// <summary>
    /// What the wallet holds after a restore; -1 while the server's balance is unknown. An offer may wait while coins come and go.
    /// </summary>
    public int BalanceAfter(LevelToRetrieveModel offer) => offer switch
    {
        { RecoveryMode: ProgressRecoveryMode.MandatoryStartup } => CarryOver(offer.Coins),
        { RecoveryMode: ProgressRecoveryMode.Standard } when IsReady => Prefs.RecoverServerCoin,
        { RecoveryMode: ProgressRecoveryMode.Standard } when !Prefs.RequiresProgressRecoveryConsent => -1,
        _ => offer.Coins,
    };

    public void TakeOver(int serverCoins)
    {
        int balance = CarryOver(serverCoins);
        Accept(serverCoins);
        if (balance != CurrencyController.GetBalance())
            CurrencyController.RestoreBalanceFromServer(balance);
        if (balance != serverCoins)
            Upload(Prefs.RecoverServerCoin = balance, CatchUpReason);
    }

    /// <summary>One at a time, or an older balance could arrive last. Of those that wait, only the newest is sent.</summary>
    public void Upload(int balance, string reason)
    {
        if (!IsWritable)
        {
            MyDebug.LogWarning("[GoogleOIDC] Absolute coin sync blocked because the active account balance is not writable. "
                + $"writePolicyBlock={policy.IsBlocked}, requested={balance}, reason={reason}.");
            return;
        }

        _next = (balance, reason);
        if (!_isUploading)
            session.FinishBeforeQuitting(UploadInTurnAsync()).Forget();
    }

    /// <summary>Asks no policy.</summary>
    public async Task<bool> SendAsync(int balance, string reason)
    {
        // The disk comes first. After a kill, a server that is ahead of it would bring back coins whose reward is still unclaimed.
        string id = session.ActiveId;
        Prefs.SentServerCoin = balance;
        if (!await AccountSession.TryCommitAsync() || !session.IsActive(id))
            return false;

        AccountAnswer answer = await session.ExecuteAsync(
            "UpdateVirtualCurrency", new() { ["syncCoins"] = "true", ["amount"] = balance, ["reason"] = reason });
        session.Report(answer);
        if (answer.Error is null)
            Remember(balance);

        // It may have arrived. Another upload would wipe out the note of this one, so the server's balance must be seen again first.
        else if (!answer.IsStale)
            _readyFor = null;
        return answer.Error is null;
    }

    /// <summary>A balance that was sent counts when the server shows it, although its confirmation was lost.</summary>
    private int? Known(int serverCoins) => !session.IsActive(Prefs.KnownServerCoinOwnerId) ? null
        : Prefs.SentServerCoin == serverCoins ? serverCoins
        : Prefs.KnownServerCoin;

    private async Task<bool> UploadInTurnAsync()
    {
        _isUploading = true;
        bool isSent = false;
        while (_next is var (balance, reason))
        {
            _next = null;
            isSent = IsWritable && await SendAsync(balance, reason);
        }

        _isUploading = false;
        return isSent;
    }
}
