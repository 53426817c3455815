using System.Text.Json.Nodes;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Account;

/// <summary>
/// Keeps the wallet and the account's balance in step. It remembers the balance that the account is known to have, so that whatever the
/// wallet holds beyond that was won or spent here and is still to be sent. A service that keeps <see cref="CoinShares"/> adds an upload to
/// the balance that it has by then; any other replaces its balance with the wallet.
/// </summary>
internal sealed class CoinLedger(AccountSession session, WritePolicy policy)
{
    private const string CatchUpReason = "CarryOver";

    private string? _heardFrom;
    private string _lastName = "";
    private string? _nextReason;
    private bool _isUploading;

    /// <summary>While the player changes the account, what the wallet gets is for the chosen one.</summary>
    public bool IsChangingHands { get; set; }

    /// <summary>The active account has told its balance in this run, so the wallet is right and may be uploaded.</summary>
    public bool IsReady => session.IsLoggedIn && session.IsActive(_heardFrom);

    /// <summary>What the wallet has won, less what it has spent, and is counted nowhere yet. Always 0 where the account keeps shares.</summary>
    public static int Unsent => Wallet - (Prefs.KnownServerCoin ?? Wallet);

    private static int Wallet => CurrencyController.GetBalance();

    private static CoinShares? KnownShares =>
        Prefs.KnownCoinShares is { Length: > 0 } json ? CoinShares.Read(JsonNode.Parse(json)) : null;

    private bool IsWritable => IsReady && !policy.IsBlocked && !Prefs.RequiresProgressRecoveryConsent;

    /// <summary>
    /// For a store that came from its spare copy: without shares, the stored server balance and coin transfers may be out of date, and would
    /// count coins twice. Only what the wallet wins or spends from now on is carried over.
    /// </summary>
    public static void DistrustNotes()
    {
        if (KnownShares is not null)
            return;
        Prefs.KnownServerCoin = Prefs.SentServerCoin = Wallet;
        foreach (string id in (string[])[Prefs.FullPlayFabId, Prefs.DevicePlayFabId, Prefs.GoogleOidcPlayFabId])
            Prefs.SetCoinTransfer(id, null);
    }

    /// <summary>The account is known to have these coins already.</summary>
    public static bool HasCounted(string receipt) => KnownShares?.Has(receipt) == true;

    /// <summary>What the wallet will hold once the account has told this balance.</summary>
    public static int WalletBeside(AccountBalance server)
    {
        int coins = Complete(server).Coins;

        // Older versions could forget what they knew of an account.
        if (Prefs.KnownServerCoin is not { } known)
            return Prefs.HasOwnCoins ? Math.Max(coins, Wallet) : coins;

        // Without shares: if the account shows the balance that was sent last, only the confirmation was lost.
        if (server.Shares is null)
            known = Prefs.SentServerCoin == coins || KnownShares is not null ? Prefs.SentServerCoin : known;
        return Bounded((long)coins + Wallet - known);
    }

    /// <summary>
    /// Begins to count for the account whose progress is shown, at the start and whenever another one's is shown. What an earlier run has
    /// left unsent is counted under that run's name, and what comes now under this one's.
    /// </summary>
    public void Open()
    {
        if (Prefs.CoinShareName.Length == 0)
            Prefs.CoinShareName = Prefs.RunName;
        Book();
        (_heardFrom, _nextReason) = (null, null);
        (_lastName, Prefs.CoinShareName) = (Prefs.CoinShareName, Prefs.RunName);
    }

    /// <summary>
    /// Counts what the wallet has just won or spent. At once, and not only when it is sent: a copy of the data folder sends it too, and takes
    /// no part in what comes after.
    /// </summary>
    public void Book()
    {
        if (IsChangingHands || Unsent == 0 || KnownShares is not { } shares)
            return;
        Prefs.KnownCoinShares = shares.Add(Prefs.CoinShareName, Unsent).ToJson().ToJsonString();
        Prefs.KnownServerCoin = Wallet;
    }

    /// <summary>
    /// For coins that a copied or older data folder may hand out once more: the account has them once, under the name of their receipt. Call
    /// it just before the wallet gets them.
    /// </summary>
    public void CountOnce(string receipt, int coins)
    {
        if (coins <= 0 || IsChangingHands || KnownShares is not { } shares || Prefs.KnownServerCoin is not { } known)
            return;
        Expect(new AccountBalance(known + coins, shares.Has(receipt) ? shares : shares.Add(receipt, coins)));
    }

    /// <summary>Adds coins that the player had before the account was shown; nothing for less than one.</summary>
    public void BringAlong(int coins)
    {
        if (coins <= 0)
            return;
        CurrencyController.RestoreBalanceFromServer(Wallet + coins);
        Book();
        Upload(CatchUpReason);
    }

    /// <summary>Takes it as known that the account holds this much. All else in the wallet is still to be sent.</summary>
    public static void Expect(AccountBalance server)
    {
        (Prefs.KnownServerCoin, Prefs.SentServerCoin) = (server.Coins, server.Coins);
        Prefs.KnownCoinShares = server.Shares?.ToJson().ToJsonString() ?? "";
    }

    /// <summary>The wallet takes over what the account holds, keeps what is still to be sent, and sends it.</summary>
    public void Hear(AccountBalance server)
    {
        TakeOver(server);
        if (Wallet != server.Coins)
            Upload(CatchUpReason);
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
        if (KnownShares is { } shares)
            upload["coinShares"] = shares.ToJson();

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

    /// <summary>The server's balance with the shares that it has not heard of yet, or has forgotten.</summary>
    private static AccountBalance Complete(AccountBalance server)
    {
        if (server.Shares is not { } told || KnownShares is not { } known)
            return server;
        CoinShares all = told.MergeWith(known);
        return new AccountBalance(Bounded(server.Coins + all.Sum - told.Sum), all);
    }

    private void TakeOver(AccountBalance server)
    {
        ResumeName(server.Shares);
        int wallet = WalletBeside(server);
        Expect(Complete(server));
        _heardFrom = session.ActiveId;
        if (wallet != Wallet)
            CurrencyController.RestoreBalanceFromServer(wallet);
    }

    /// <summary>
    /// An account with a share for every run would grow for ever. So this run goes on under the last one's name, unless something else has
    /// counted under that name since, as when a backup of the data folder was put back, or may do so, as when the folder was copied.
    /// </summary>
    private void ResumeName(CoinShares? told)
    {
        if (_lastName.Length > 0 && Prefs.WasRunHere(_lastName) && !HasCounted(Prefs.CoinShareName)
            && told?.HasSame(_lastName, KnownShares) == true)
            Prefs.CoinShareName = _lastName;
        _lastName = "";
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
