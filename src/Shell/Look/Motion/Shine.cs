using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A streak of light that crosses its rectangle now and then. Between two sweeps it asks for no frames.</summary>
public sealed class Shine : Graphic
{
    private const float SweepSeconds = 0.8f;
    private const float FirstRestSeconds = 0.6f;
    private const float StreakWidth = 130;
    private const float Slant = 0.45f;

    private readonly SKPaint _paint = new() { IsAntialias = true };
    private readonly SKRoundRect _shape = new();
    private float _progress;

    public float CornerRadius { get; init; }

    public float RestSeconds { get; init; } = 2.6f;

    /// <summary>Without it the streak crosses only when it is told to <see cref="Play"/>.</summary>
    public bool Repeats { get; init; } = true;

    /// <summary>Repeats while game time stands still.</summary>
    public bool InRealTime { get; init; }

    public override SKRect Bounds => _progress is > 0 and < 1 ? base.Bounds : SKRect.Empty;

    public Tween Play()
    {
        Tween.KillAll(this);
        return Tween.Float(0, 1, SweepSeconds, progress => Set(ref _progress, progress), Ease.InOutSine)
            .WithTarget(this).BoundTo(WhileEnabled);
    }

    protected override void OnCreated()
    {
        SKColor clear = Tokens.Color.White.WithAlpha(0);
        using var streak = SKShader.CreateLinearGradient(
            new(-StreakWidth / 2, -StreakWidth * Slant / 2), new(StreakWidth / 2, StreakWidth * Slant / 2),
            [clear, Tokens.Color.White.WithOpacity(0.55f), clear], SKShaderTileMode.Clamp);
        _paint.Shader = streak;
    }

    protected override void OnEnabled()
    {
        _progress = 0;
        if (Repeats)
            RunWhileEnabled(SweepAsync);
    }

    protected override void OnDestroyed()
    {
        _paint.Dispose();
        _shape.Dispose();
    }

    // The canvas carries the streak along and the shape is moved back, so that one shader serves every frame.
    protected override void Draw(SKCanvas canvas)
    {
        float way = Object.Width + Object.Height * Slant + 2 * StreakWidth;
        float x = (_progress - 0.5f) * (Object.IsMirrored ? -way : way);
        float radius = MathF.Min(CornerRadius, MathF.Min(Object.Width, Object.Height) / 2);
        _shape.SetRect(Object.Rect, radius, radius);
        _shape.Offset(-x, 0);
        _paint.Color = Faded(Tokens.Color.White);
        canvas.Save();
        canvas.Translate(x, 0);

        // Beside the streak the gradient is clear, but would cost as much.
        float reach = (StreakWidth * (1 + Slant * Slant) + Object.Height * Slant) / 2;
        canvas.ClipRect(new SKRect(-reach, -Object.Height, reach, Object.Height));
        canvas.DrawRoundRect(_shape, _paint);
        canvas.Restore();
    }

    private async Task SweepAsync(CancellationToken disabled)
    {
        for (float rest = FirstRestSeconds; ; rest = RestSeconds)
        {
            await (InRealTime ? Wait.RealSeconds(rest, disabled) : Wait.Seconds(rest, disabled));
            await (InRealTime ? Play().Unscaled() : Play());
        }
    }
}
