namespace Quorvanta.Game.Ads;

/// <summary>What the <see cref="AdManager"/> waits for before it starts its networks.</summary>
public enum AdsInitType
{
    /// <summary>Nothing.</summary>
    Start,

    /// <summary>The privacy decision.</summary>
    AfterConsent,

    /// <summary>The privacy decision and the configuration server's answer.</summary>
    Manual,
}
