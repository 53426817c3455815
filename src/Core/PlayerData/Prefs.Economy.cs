namespace Quorvanta.Core.PlayerData;

// Coins, gifts, offers and advertising.
public static partial class Prefs
{
    public const int StartingCoins = 290;

    private static readonly OwnKey CoinsKey = new("coins", Stays);
    private static readonly OwnKey ClaimedGiftKey = new("ClaimGift", GiftsOnOffer);
    private static readonly OwnKey OwedWheelPrizeKey = new("OwedWheelPrize", Sum);
    private static readonly OwnKey AdRemovalToBeNotedKey = new("ad_removal_to_be_noted", (name, _, here) =>
    {
        Encrypted.SetBool(name + here, AreAdsRemoved);
        return false;
    });

    public static int Coins
    {
        get => Encrypted.GetInt(CoinsKey, StartingCoins);
        set => Encrypted.SetInt(CoinsKey, value);
    }

    public static int PurchasedCoins
    {
        get => Encrypted.GetInt("PurchasedCoins");
        set => Encrypted.SetInt("PurchasedCoins", value);
    }

    /// <summary>The note of a purchase that the store has not answered yet; empty for none.</summary>
    public static string PendingPurchase
    {
        get => Encrypted.GetString("PendingPurchase");
        set => Encrypted.SetString("PendingPurchase", value);
    }

    public static bool JoinedInstagram
    {
        get => Encrypted.GetBool("Joined_Instagram");
        set => Encrypted.SetBool("Joined_Instagram", value);
    }

    public static bool IsNewShopAvailable => Encrypted.GetBool("new_shop_available", true);

    /// <summary>The player has bought the removal of interstitials and banners, by itself or in a bundle.</summary>
    public static bool AreAdsRemoved
    {
        get => Plain.GetBool("ads.removed");
        set => Plain.SetBool("ads.removed", value);
    }

    /// <summary>The account shown has made that purchase and does not know it yet. Before there were such notes, it was the first one's.</summary>
    public static bool IsAdRemovalToBeNoted
    {
        get => Encrypted.GetBool(AdRemovalToBeNotedKey, Shared.Drawer.Length == 0 && AreAdsRemoved);
        set => Encrypted.SetBool(AdRemovalToBeNotedKey, value);
    }

    public static int RewardedAdWatched
    {
        get => Encrypted.GetInt("AdWatchCount");
        set => Encrypted.SetInt("AdWatchCount", value);
    }

    public static int InterstitialAdShownCount
    {
        get => Encrypted.GetInt("InterstitialAdShownCount");
        set => Encrypted.SetInt("InterstitialAdShownCount", value);
    }

    public static int InterstitialAdShownAtDay
    {
        get => Encrypted.GetInt("InterstitialAdShownAtDay");
        set => Encrypted.SetInt("InterstitialAdShownAtDay", value);
    }

    public static int InterstitialAdShownAtLevel
    {
        get => Encrypted.GetInt("InterstitialAdShownAtLevel");
        set => Encrypted.SetInt("InterstitialAdShownAtLevel", value);
    }

    public static int InGameRewardVideoShown
    {
        get => Encrypted.GetInt("InGameRewardVideoShown");
        set => Encrypted.SetInt("InGameRewardVideoShown", value);
    }

    public static double AdLimitTime
    {
        get => Encrypted.GetDouble("AdLimitTime");
        set => Encrypted.SetDouble("AdLimitTime", value);
    }

    /// <summary>What the wheel of fortune has drawn and not yet paid. A sector may be worth 0.</summary>
    public static int? OwedWheelPrize
    {
        get => Encrypted.GetInt(OwedWheelPrizeKey, -1) is >= 0 and int coins ? coins : null;
        set => Encrypted.SetInt(OwedWheelPrizeKey, value ?? -1);
    }

    public static bool IsClaimedGift(string giftId) => Encrypted.GetBool(ClaimedGiftKey.Of($"_{giftId}"));

    public static void ClaimedGift(string giftId) => Encrypted.SetBool(ClaimedGiftKey.Of($"_{giftId}"), true);

    public static int GetCountOfSeenLiveOpsPopup(string liveOpsId) => Plain.GetInt($"SeenLiveOpsPopup_{liveOpsId}");

    public static void SetSeenLiveOpsPopup(string liveOpsId) =>
        Plain.SetInt($"SeenLiveOpsPopup_{liveOpsId}", GetCountOfSeenLiveOpsPopup(liveOpsId) + 1);

    /// <summary>No gift comes twice. The account left keeps its own marks as well.</summary>
    private static bool GiftsOnOffer(string name, string there, string here)
    {
        foreach (GiftModel gift in RemoteConfigController.Instance.StaticBundles?.Gifts ?? [])
        {
            if (Encrypted.GetBool($"{name}_{gift.GiftId}{there}"))
                Encrypted.SetBool($"{name}_{gift.GiftId}{here}", true);
        }

        return false;
    }
}
