namespace Quorvanta.Core.Configuration;

public sealed record PrizeRange
{
    /// <summary>The threshold. -1 closes the list and takes everything above.</summary>
    public int Value { get; set; }

    public int Prize { get; set; }
}
