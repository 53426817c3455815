using System.Net;
using System.Text.Json.Nodes;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Account;

/// <summary>
/// Collects what the server has granted or fined. An amount moves in three steps, so that it counts once wherever the game dies:
/// a note goes to the disk, the server subtracts the amount, and one frame turns the note into the reward or the fine.
/// </summary>
internal sealed class Inventory(AccountSession session, WritePolicy policy, AccountPrompts prompts)
{
    public const string Referral = "RG";
    public const string Weekly = "WG";

    private const string Penalty = "PG";

    private string? _badgeOwner;

    public Task LatestRead { get; private set; } = Task.CompletedTask;

    public bool HasReferralBadge => session.IsActive(_badgeOwner);

    /// <summary>The receipts of a reward that is being claimed. They wait no longer.</summary>
    public static IReadOnlyList<CoinReceipt> TakeReceipts(string currency, int coins)
    {
        List<CoinTransfer> taken = [];
        foreach (CoinTransfer transfer in Prefs.UnclaimedTransfers.Where(transfer => transfer.Currency == currency))
        {
            coins -= transfer.Amount;
            if (coins < 0)
                break;
            taken.Add(transfer);
        }

        Prefs.UnclaimedTransfers = [.. Prefs.UnclaimedTransfers.Except(taken)];
        return [.. taken.Select(transfer => new CoinReceipt(transfer.Receipt, transfer.Amount))];
    }

    /// <summary>
    /// Reads the inventory, one read after the other: a read begun before a subtraction would show its amount a second time.
    /// </summary>
    public void Manage(bool handleCoins)
    {
        if (session.IsLoggedIn)
            (LatestRead = ReadAsync(after: LatestRead, handleCoins)).Forget();
    }

    public Task<AccountAnswer> SubtractAsync(int amount, string currency, string? receipt = null)
    {
        var request = new JsonObject { ["VirtualCurrency"] = currency, ["Amount"] = amount };
        if (receipt is not null)
            request["CustomTags"] = new JsonObject { ["Receipt"] = receipt };
        if (!policy.IsBlocked)
            return session.WriteAsync("SubtractUserVirtualCurrency", request);

        MyDebug.LogWarning(
            $"[GoogleOIDC] Server currency mutation blocked by the account write policy. currency={currency}, amount={amount}.");
        return Task.FromResult(AccountAnswer.Failed(PlayFabErrorCode.NotAuthorized, "Writes are blocked."));
    }

    private static void Book(string accountId, CoinTransfer transfer)
    {
        Prefs.SetCoinTransfer(accountId, null);
        if (transfer.Currency != Penalty)
        {
            Prefs.UnclaimedTransfers = [.. Prefs.UnclaimedTransfers, transfer];
            ChangeReward(transfer.Currency, transfer.Amount);
            return;
        }

        CurrencyController.TrySpendCoin(Math.Min(transfer.Amount, CurrencyController.GetBalance()), "Penalty", "Server");
    }

    private static void ChangeReward(string currency, int amount)
    {
        if (currency == Referral)
            Prefs.PendingReferralReward = Math.Max(0, int.CreateSaturating((long)Prefs.PendingReferralReward + amount));
        else
            Prefs.WeeklyChallengeReward = Math.Max(0, int.CreateSaturating((long)Prefs.WeeklyChallengeReward + amount));
    }

    /// <summary>A copy of this data folder may have claimed them, or this one before it was put back.</summary>
    private static void DropClaimedRewards(CoinShares? told)
    {
        foreach (CoinTransfer transfer in Prefs.UnclaimedTransfers.Where(transfer => told?.Has(transfer.Receipt) == true))
        {
            ChangeReward(transfer.Currency, -transfer.Amount);
            Prefs.UnclaimedTransfers = [.. Prefs.UnclaimedTransfers.Where(other => other != transfer)];
        }
    }

    private async Task ReadAsync(Task after, bool handleCoins)
    {
        await after.ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.SuppressThrowing);
        string id = session.ActiveId;
        handleCoins = handleCoins && MayHandleCoins();
        AccountAnswer answer = await session.CallAsync("GetUserInventory", CoinLedger.QuestionTo(id));
        session.Report(answer);
        if (answer.Data.List("Inventory").Any(item => item.Text("ItemId") == "referralBadge"))
            _badgeOwner = id;

        if (handleCoins && answer.Data.Member("VirtualCurrency") is JsonObject currencies)
            await session.FinishBeforeQuitting(MoveAllAsync(id, currencies, keepsReceipts: answer.Data.Member("Receipts") is JsonArray));

        if (handleCoins)
        {
            DropClaimedRewards(CoinShares.Read(answer.Data.Member("CoinShares")));
            prompts.OfferReferralRewardAsync().Forget();
        }
    }

    private bool MayHandleCoins()
    {
        if (!policy.Allows("Inventory progress handling"))
            return false;
        if (Prefs.RequiresProgressRecoveryConsent)
            MyDebug.LogWarning("[GoogleOIDC] Inventory coin handling blocked while legacy recovery is unresolved.");
        return !Prefs.RequiresProgressRecoveryConsent;
    }

    // Only one transfer note is stored, so a failed move stops the later ones. The part of a fine that exceeds the wallet stays owed.
    private async Task<bool> MoveAllAsync(string id, JsonObject currencies, bool keepsReceipts)
    {
        if (Prefs.GetCoinTransfer(id) is { } open)
        {
            if (keepsReceipts)
            {
                // Such a service subtracts once, however often it is asked. The balances above are older than its answer.
                await SendAsync(id, open);
                if (Prefs.GetCoinTransfer(id) is null)
                    Manage(handleCoins: true);
                return false;
            }

            // Any other shows by the balance whether it has subtracted.
            if ((currencies.Number(open.Currency) ?? 0) < open.BalanceBefore)
                Book(id, open);
            else
                Prefs.SetCoinTransfer(id, null);
        }

        return await MoveAsync(id, Referral, currencies)
            && await MoveAsync(id, Penalty, currencies, most: CurrencyController.GetBalance())
            && RemoteConfigController.Instance.WeeklyLeaderboardConfig.IsWeeklyLeaderboardEnabled
            && await MoveAsync(id, Weekly, currencies);
    }

    private async Task<bool> MoveAsync(string id, string currency, JsonObject currencies, int most = int.MaxValue)
    {
        int balance = currencies.Number(currency) ?? 0;
        var note = new CoinTransfer(currency, Math.Min(balance, most), balance, Guid.NewGuid().ToString("N"));
        if (note.Amount <= 0)
            return true;

        Prefs.SetCoinTransfer(id, note);
        return await App.Current.Store.TryCommitAsync() && session.IsActive(id) && await SendAsync(id, note);
    }

    private async Task<bool> SendAsync(string id, CoinTransfer note)
    {
        AccountAnswer answer = await SubtractAsync(note.Amount, note.Currency, note.Receipt);
        if (answer.Error is { HttpStatus: > 0 } error)
            MyDebug.LogWarning($"[Account] Collecting {note.Amount} {note.Currency} failed. {error.Report}");
        if (answer.Error is null)
            Book(id, note);

        // The server has refused, so nothing was subtracted for this note. If the amount is gone, another installation has collected it.
        else if (answer.Error is { HttpStatus: (int)HttpStatusCode.BadRequest, Reason: not GoogleCloudLinkFailureReason.Network })
            Prefs.SetCoinTransfer(id, null);
        return answer.Error is null;
    }
}
