using SkiaSharp;

namespace Quorvanta.Game.LiveOps.Wheel;

/// <summary>The disc and its prizes as one picture, so that a frame of the spin turns one bitmap and sets no text.</summary>
internal sealed class WheelDisc(IReadOnlyList<int> prizes) : TurningDisc
{
    // The picture is as large as the rim; this much of it reaches under the rim.
    private const float VisibleRadius = 404;
    private const float AmountRadius = 312;
    private const float CoinRadius = 218;
    private const float CoinSize = 76;

    private static readonly SKSamplingOptions Sampling = new(SKFilterMode.Linear, SKMipmapMode.Linear);

    private readonly List<Text> _amounts = [];
    private AssetHandle<SKImage>? _picture;

    public override SKRect Bounds => _picture is null ? SKRect.Empty : new(-VisibleRadius, -VisibleRadius, VisibleRadius, VisibleRadius);

    protected override void Build()
    {
        BakesAhead = true;
        foreach ((int sector, int prize) in prizes.Index())
        {
            // The picture's sectors are dark and light in turn.
            SKColor colour = sector % 2 == 0 ? Tokens.Color.White : Tokens.Color.Ink;
            Text amount = Object.AddLabel("Amount", null, Tokens.Type.Title with { Size = 72 }, colour).Sized(210, 100);
            (amount.Value, amount.MinScale, amount.Enabled) = (LocalizationUtils.FormatGain(prize), 0.5f, false);
            _amounts.Add(amount);
        }
    }

    protected override void OnCreated() => RunWhileAlive(async destroyed =>
    {
        _picture = await App.Current.Assets.LoadAsync<SKImage>("fortune-disc");
        destroyed.Register(_picture.Dispose);
    });

    protected override void Paint(SKCanvas canvas)
    {
        canvas.DrawImage(_picture!.Value, Object.Rect, Sampling);
        SKImage coin = App.Current.Assets.Picture("coin");
        foreach ((int sector, Text amount) in _amounts.Index())
        {
            canvas.Save();
            canvas.RotateDegrees((sector + 0.5f) * WheelTurn.SectorDegrees);
            canvas.DrawImage(coin, SKRect.Create(-CoinSize / 2, -CoinRadius - CoinSize / 2, CoinSize, CoinSize), Sampling);
            canvas.Translate(0, -AmountRadius);
            amount.PaintInto(canvas);
            canvas.Restore();
        }
    }
}
