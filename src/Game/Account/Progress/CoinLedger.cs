using System.Text.Json.Nodes;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Account;

/// <summary>
/// Keeps the wallet and the account's balance in step. Whatever the wallet wins or spends is entered into <see cref="CoinShares"/>, and
/// the wallet is the balance that the service tells, with what it lacks of those entries. A service that keeps none gets the whole wallet,
/// which replaces its balance; there, all that the wallet holds beyond the balance known last is still to be sent.
/// </summary>
internal sealed class CoinLedger(AccountSession session, WritePolicy policy)
{
    private const string CatchUpReason = "CarryOver";

    /// <summary>What an account that has lost everything held before the entries that are kept here.</summary>
    private const string Earlier = "earlier";

    private string? _heardFrom;
    private string? _nextReason;
    private bool _isUploading;

    /// <summary>While the player changes the account, notes the coins that come with a receipt: they are for the chosen one.</summary>
    public List<CoinReceipt>? GrantedMeanwhile { get; set; }

    /// <summary>The active account has told its balance in this run, so the wallet is right and may be uploaded.</summary>
    public bool IsReady => session.IsLoggedIn && session.IsActive(_heardFrom);

    /// <summary>Goes with each request for a balance. Of these entries and waiting rewards, the service tells what it has.</summary>
    public static string Question => string.Join(' ', Names);

    /// <summary>What the service may lack. Null where it keeps no entries.</summary>
    public static CoinShares? Kept => CoinShares.Parse(Prefs.KeptCoinShares)?.MergeWith(CoinShares.Parse(Prefs.OwnCoinShares));

    private static int Wallet => CurrencyController.GetBalance();

    private static IReadOnlyList<string> Names =>
        [.. Kept?.Names ?? [], .. Prefs.UnclaimedTransfers.Select(transfer => transfer.Receipt)];

    private bool IsWritable => IsReady && !policy.IsBlocked && !Prefs.RequiresProgressRecoveryConsent;

    /// <summary>
    /// The <see cref="Question"/> in the form that "GetUserInventory" takes, for any account. The coins shown may come along to it, so it
    /// is asked about their entries too.
    /// </summary>
    public static JsonObject QuestionTo(string accountId)
    {
        IEnumerable<string> names = Prefs.ReadProgressOf(accountId, () => Names).Union(Names);
        return new JsonObject { ["CustomTags"] = new JsonObject { ["CoinShares"] = string.Join(' ', names) } };
    }

    /// <summary>
    /// For a store that came from its spare copy: without entries, the stored server balance and coin transfers may be out of date, and
    /// would count coins twice. Only what the wallet wins or spends from now on is carried over.
    /// </summary>
    public static void DistrustNotes()
    {
        if (Kept is not null)
            return;
        Prefs.KnownServerCoin = Prefs.SentServerCoin = Wallet;
        foreach (string id in (string[])[Prefs.FullPlayFabId, Prefs.DevicePlayFabId, Prefs.GoogleOidcPlayFabId])
            Prefs.SetCoinTransfer(id, null);
    }

    /// <summary>What the wallet will hold once the account has told this balance.</summary>
    public static int WalletBeside(AccountBalance server)
    {
        int coins = Complete(server).Coins;

        // Older versions could forget what they knew of an account.
        if (Prefs.KnownServerCoin is not { } known)
            return Prefs.HasOwnCoins ? Math.Max(coins, Wallet) : coins;

        // Of a whole wallet that was sent, only the confirmation was lost if the account shows it now.
        bool hasArrived = Kept is null ? Prefs.SentServerCoin == coins : server.Shares is null;
        return Bounded((long)coins + Wallet - (hasArrived ? Prefs.SentServerCoin : known));
    }

    /// <summary>Takes it as known that the account holds this much. All else in the wallet is still to be sent.</summary>
    public static void Expect(AccountBalance server)
    {
        (Prefs.KnownServerCoin, Prefs.SentServerCoin) = (server.Coins, server.Coins);
        Prefs.KeptCoinShares = server.Shares?.ToText() ?? "";
        Prefs.OwnCoinShares = server.Shares is { IsEmpty: false } ? CoinShares.Parse(Prefs.OwnCoinShares)?.First.ToText() ?? "" : "";
    }

    /// <summary>
    /// Begins to count for the account whose progress is shown, at the start and whenever another one's is shown. Each time it does so
    /// under a new name, for this data folder may have been copied or put back.
    /// </summary>
    public void Open()
    {
        Book();
        (Prefs.KeptCoinShares, Prefs.OwnCoinShares) = (Kept?.ToText() ?? "", "");
        (_heardFrom, _nextReason) = (null, null);
    }

    /// <summary>
    /// Enters what the wallet has just won or spent. At once, and not only when it is sent: a copy of the data folder sends it too, and
    /// takes no part in what comes after.
    /// </summary>
    public void Book(params IReadOnlyList<CoinReceipt> receipts)
    {
        GrantedMeanwhile?.AddRange(receipts);
        long change = Wallet - (Prefs.KnownServerCoin ?? Wallet);
        if (change == 0 || Prefs.KeptCoinShares.Length == 0)
            return;

        CoinShares own = CoinShares.Parse(Prefs.OwnCoinShares) ?? CoinShares.None.Add(Guid.NewGuid().ToString("N")[..16], 0);
        change -= receipts.Sum(receipt => (long)receipt.Coins);
        Prefs.OwnCoinShares = own.MergeWith(CoinShares.Of(receipts)).Add(own.Names.First(), change).ToText();
        Prefs.KnownServerCoin = Wallet;
    }

    /// <summary>Adds coins that the player had before the account was shown; nothing for less than one.</summary>
    public void BringAlong(int coins, params IReadOnlyList<CoinReceipt> receipts)
    {
        if (coins <= 0)
            return;
        CurrencyController.RestoreBalanceFromServer(Wallet + coins);
        Book(receipts);
        Upload(CatchUpReason);
    }

    /// <summary>The wallet takes over what the account holds, keeps what is still to be sent, and sends it.</summary>
    public void Hear(AccountBalance server)
    {
        TakeOver(server);
        if (Wallet != server.Coins)
            Upload(CatchUpReason);
    }

    /// <summary>For an account that holds nothing: the next upload that arrives gives it the whole wallet.</summary>
    public void Refill(AccountBalance server)
    {
        if (server.Shares is null)
            Expect(server);
        else
            TakeOver(server);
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
        Book();
        Prefs.SentServerCoin = balance;
        var upload = new JsonObject { ["syncCoins"] = "true", ["amount"] = balance, ["reason"] = reason };
        if (Kept is { } kept)
            upload["coinShares"] = kept.ToJson();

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
                _heardFrom = null;
        }
        else if (AccountBalance.Read(answer.FunctionResult) is { Shares: not null } merged)
        {
            TakeOver(merged);
        }
        else
        {
            Expect(new AccountBalance(balance));
        }

        return answer.Error is null;
    }

    private static int Bounded(long coins) => (int)Math.Clamp(coins, 0, int.MaxValue);

    /// <summary>The server's balance with what it lacks of the entries kept here, because it was not sent yet or was forgotten.</summary>
    private static AccountBalance Complete(AccountBalance server)
    {
        if (server.Shares is not { } told || Kept is not { } kept)
            return server;
        if (server.Coins == 0 && told.IsEmpty)
            kept = kept.Add(Earlier, (Prefs.KnownServerCoin ?? 0) - kept.Sum);
        CoinShares all = told.MergeWith(kept);
        return new AccountBalance(Bounded(server.Coins + all.Sum - told.Sum), all.WorthKeeping(told));
    }

    private void TakeOver(AccountBalance server)
    {
        int wallet = WalletBeside(server);
        Expect(Complete(server));
        _heardFrom = session.ActiveId;
        if (wallet != Wallet)
            CurrencyController.RestoreBalanceFromServer(wallet);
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
