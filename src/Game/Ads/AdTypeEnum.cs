/*
 * Tells apart the three kinds of ad the networks serve.
 */
namespace Quorvanta.Game.Ads;

public enum AdTypeEnum { Rewarded, Interstitial, Banner }
