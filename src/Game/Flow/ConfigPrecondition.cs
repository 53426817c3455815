/*
 * Names the conditions a flow can demand; each has its own bit, so 3 demands both CheckInternet
 * and CheckRewardVideo.
 */
namespace Quorvanta.Game.Flow;

[Flags]
public enum ConfigPrecondition
{
    None = 0,
    CheckInternet = 1,
    CheckRewardVideo = 2,
    CheckShowInterstitial = 4,
    CheckServerConnection = 8,
    CheckRemoteConfig = 16,
    CheckDailyChallenge = 32,
    CheckUnRemoveAds = 64,
    CheckSeenWelcomePack = 128,
    Check48HourWithOutPurchase = 256,
    CheckNotSignedIn = 512,
    CheckVideoButton = 1024,
    CheckAdRemovalInShop = 2048,
}
