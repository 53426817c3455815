namespace Quorvanta.Core.Configuration;

public sealed class PurchaseLimitModel
{
    public bool ActiveLimit { get; set; }

    /// <summary>The level number, counted from 1, at which the item appears.</summary>
    public int LevelToShow { get; set; }

    /// <summary>Below 0 for no limit.</summary>
    public int LimitCount { get; set; }

    /// <summary>The claim of a period, counted from 1, from which on a video must be watched; 0 for never.</summary>
    public int FreeToAdThreshold { get; set; }

    /// <summary>Seconds from the first purchase until the count starts over; 0 or less for never.</summary>
    public int ResetInterval { get; set; }
}
