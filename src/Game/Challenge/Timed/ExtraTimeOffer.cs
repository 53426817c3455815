namespace Quorvanta.Game.Challenge.Timed;

/// <summary>What a player whose time is up can have, and who hears the choice.</summary>
/// <param name="CoinCost">0 when it cannot be bought.</param>
public sealed record ExtraTimeOffer(int Seconds, int CoinCost, bool HasVideo, Action OnVideoWatched, Action OnBuy, Action OnDeclined);
