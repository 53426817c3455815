namespace Quorvanta.Services.Accounts;

/// <summary>What one entry of an account's <see cref="CoinBook"/> has ever won and spent. Neither total falls.</summary>
public sealed record CoinShare(long Won, long Spent);
