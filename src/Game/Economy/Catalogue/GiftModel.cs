namespace Quorvanta.Game.Economy.Catalogue;

/// <summary>Coins that every player may claim once. The zero date stands for "no bound".</summary>
public sealed class GiftModel
{
    public string GiftId { get; set; } = "";
    public int Coin { get; set; }
    public string? TitleKey { get; set; }
    public string? CoverKey { get; set; }
    public bool IsEnabled { get; set; }
    public DateTime StartAt { get; set; }
    public DateTime ExpireAt { get; set; }
}
