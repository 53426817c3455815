namespace Quorvanta.Services.Accounts;

/// <summary>The coins that one installation has ever won and spent on an account. Neither total falls.</summary>
public sealed record CoinShare(long Won, long Spent);
