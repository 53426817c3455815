namespace Quorvanta.Game.Economy.Store;

/// <summary>Joins the reports of one offer: its impression, the click, and the purchase that may follow.</summary>
public sealed class PurchaseAnalyticsContext
{
    /// <summary>Empty until the offer is clicked, and new at every click.</summary>
    public string PurchaseAttemptId { get; set; } = "";

    public required string ImpressionId { get; init; }
    public required string ItemId { get; init; }
    public required string ItemType { get; init; }
    public required double Price { get; init; }
    public required string Currency { get; init; }
    public required string Store { get; init; }
    public required string Placement { get; init; }
    public required string PlayerSegment { get; init; }
    public required string ConfigVersion { get; init; }
    public string TransactionId { get; set; } = "";
    public required long CreatedAtUnixSeconds { get; init; }
}
