/*
 * Keeps the coin balance in Prefs and, apart from it, the amount that counters must not show yet.
 * Gains and spends are stored first, then synced, then reported to analytics. A spend also
 * announces itself, while a gain leaves that to the caller, which may hold the amount and release
 * it as coins land. A balance from the server replaces the stored one and drops all holds.
 */
using Quorvanta.Game.Account;

namespace Quorvanta.Game.Economy;

/// <summary>The wallet. Features spend from it directly and pay into it through <see cref="ICoinGrantFlow"/>.</summary>
public static class CurrencyController
{
    private const string Currency = "coin";
    private const double SuspiciousGainSeconds = 0.3;
    private const int SuspiciousSpend = 300;

    /// <summary>The shown balance has changed; the argument says whether it grew.</summary>
    public static event Action<bool>? OnBalanceChanged
    {
        add => Shared.BalanceChanged += value;
        remove => Shared.BalanceChanged -= value;
    }

    private static State Shared => App.Shared<State>();

    private static string Player => $"{Prefs.FullPlayFabId} - {Prefs.Username}";

    public static int GetBalance() => Prefs.Coins;

    /// <summary>The balance without the coins that are still on their way to the counter.</summary>
    public static int GetDisplayBalance() => Math.Max(0, GetBalance() - Shared.PendingVisualGain);

    /// <summary>Stores a balance and tells nobody.</summary>
    public static void SetBalance(int value)
    {
        Prefs.Coins = value;
        App.Current.Store.Save();
    }

    public static void HoldVisualGain(int value)
    {
        // Zero and negative amounts hold nothing. The sum is checked, so an overflow throws
        // instead of wrapping to a negative hold.
        if (value > 0)
            Shared.PendingVisualGain = checked(Shared.PendingVisualGain + value);
    }

    public static void ReleaseVisualGain(int value)
    {
        // Releases no more than is held: 50 against a hold of 30 releases 30. A flight that lands
        // after RestoreBalanceFromServer cleared the hold therefore changes nothing and raises no
        // event.
        int released = Math.Min(value, Shared.PendingVisualGain);
        if (released <= 0)
            return;

        Shared.PendingVisualGain -= released;
        NotifyBalanceChanged(isGain: true);
    }

    public static void NotifyBalanceChanged(bool isGain) =>
        Guard.RunEach(Shared.BalanceChanged, isGain, failure => MyDebug.LogError($"Balance changed callback failed: {failure}"));

    /// <summary>Adds coins without showing them.</summary>
    public static void GainCoin(
        int value, string reason, string source, EconomyAnalyticsContext? economyAnalyticsContext = null,
        IReadOnlyList<CoinReceipt>? receipts = null)
    {
        if (value == 0)
            return;

        double now = App.Current.Time.Now;
        // Only logs; the gain still goes through. LastGainTime starts at negative infinity, so the
        // first gain does not trip it.
        if (now - Shared.LastGainTime < SuspiciousGainSeconds)
            MyDebug.LogError($"Credit Balanced used in less than 0.3 secs in userId: {Player}\n{Environment.StackTrace}");
        Shared.LastGainTime = now;

        // Adds as long and then caps: 2,147,483,600 plus 100 is stored as 2,147,483,647 instead of
        // wrapping below zero.
        SetBalance(int.CreateSaturating((long)GetBalance() + value));
        SyncBalanceIfReady(reason, receipts);
        // Comes after the store, because the report reads the balance and must include this gain.
        TrackCoinGain(value, reason, source, economyAnalyticsContext);
    }

    public static bool CanSpendCoin(int value) => GetBalance() >= value;

    public static bool TrySpendCoin(int value, string reason, string source)
    {
        // A price of zero or less counts as paid, with nothing stored, synced or announced.
        if (value <= 0)
            return true;
        // Keeps the subtraction below from going negative; a refused spend leaves no trace.
        if (!CanSpendCoin(value))
            return false;
        // Warns without blocking, and only above the limit: 300 passes quietly, 301 is logged.
        if (value > SuspiciousSpend)
            MyDebug.LogWarning($"Debit Balanced Charged Above 300 in userId: {Player}");

        SetBalance(GetBalance() - value);
        SyncBalanceIfReady(reason);
        (string type, string id, string trigger, string transaction) = EconomyReasons.OfSpend(reason, source);
        RevenueAnalytics.TrackEconomySink(Currency, value, type, id, transaction, GetBalance(), trigger);
        NotifyBalanceChanged(isGain: false);
        return true;
    }

    /// <summary>Takes over the account's balance. Nothing is sent back or reported.</summary>
    public static void RestoreBalanceFromServer(int value)
    {
        int previous = GetBalance();
        int restored = Math.Max(0, value);
        // Cleared before the event, so that counters show the restored balance in full.
        Shared.PendingVisualGain = 0;
        SetBalance(restored);
        // An unchanged balance counts as a gain, so counters write it at once instead of running a
        // countdown.
        NotifyBalanceChanged(isGain: restored >= previous);
        MyDebug.Info($"[GoogleOIDC] Server coin balance restored. previous={previous}, restored={restored}.");
    }

    /// <summary>Syncs and reports bought coins that are in the balance already.</summary>
    public static void NotifyPurchaseCoinsGranted(int value)
    {
        if (value <= 0)
            return;

        // Each step has its own guard, so a failed sync does not stop the report. The balance is
        // not touched here.
        Guard.Run(() => SyncBalanceIfReady("Purchase"), Warn);
        Guard.Run(() => TrackCoinGain(value, "Purchase", "Shop", context: null), Warn);

        static void Warn(Exception _) => MyDebug.LogWarning("A post-grant purchase notification could not complete.");
    }

    private static void SyncBalanceIfReady(string reason, IReadOnlyList<CoinReceipt>? receipts = null)
    {
        // Runs before the checks, so the balance and its receipts are counted even when the upload
        // is skipped.
        PlayFabController.CountBalance(receipts ?? []);
        if (PlayFabController.IsPlayerProgressUploadBlocked)
        {
            MyDebug.LogWarning($"[GoogleOIDC] Coin sync skipped by the PlayFab account write policy. reason={reason}.");
        }
        else if (!PlayFabController.IsCoinBalanceReadyForActiveAccount)
        {
            MyDebug.LogWarning($"[GoogleOIDC] Coin sync skipped because the active PlayFab balance is not ready. reason={reason}.");
        }
        else
        {
            PlayFabController.UpdateVirtualCurrency(reason);
        }
    }

    /// <summary>
    /// A context from the caller wins; without one the names come from reason and source.
    /// </summary>
    private static void TrackCoinGain(int value, string reason, string source, EconomyAnalyticsContext? context)
    {
        (string type, string id, string trigger, string transaction) = context ?? EconomyReasons.OfGain(reason, source);
        // Widened first, because Math.Abs throws for the smallest int.
        RevenueAnalytics.TrackEconomySource(Currency, Math.Abs((long)value), type, id, transaction, GetBalance(), trigger);
    }

    private sealed class State
    {
        public Action<bool>? BalanceChanged { get; set; }
        public int PendingVisualGain { get; set; }
        public double LastGainTime { get; set; } = double.NegativeInfinity;
    }
}
