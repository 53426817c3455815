namespace Quorvanta.Game.Economy.Flight;

/// <summary>A "+N" that fades in, floats away and is gone after 0.8 s. Whoever shows it owns it.</summary>
public sealed class ItemToast : Component
{
    private const float Seconds = 0.8f;
    private const float FadeInSeconds = 0.4f;
    private const float FadeOutSeconds = 0.2f;

    /// <summary>The way it floats when no destination is given.</summary>
    public Vector2 MoveToPoint { get; init; } = new(0, -192);

    public Text ItemText { get; private set; } = null!;

    /// <summary>Starts over between two points of the stage.</summary>
    /// <returns>Where the toast is once it is fully visible; a cancellation if it never gets that far.</returns>
    public async Task<Vector2> Setup(int value, Vector2 origin, Vector2? destination = null, bool scaleOut = false)
    {
        Object.KillTweens();
        ResetToast();
        Object.Scale = Vector2.One;
        Object.WorldPosition = origin;
        ItemText.Value = LocalizationUtils.FormatGain(value);

        _ = Object.MoveWorldTo(destination ?? origin + MoveToPoint, Seconds).BoundTo(WhileEnabled);
        _ = Object.FadeTo(0, FadeOutSeconds).Delayed(Seconds - FadeOutSeconds).BoundTo(WhileEnabled);
        if (scaleOut)
            _ = Object.ScaleTo(0.8f, Seconds).BoundTo(WhileEnabled);
        await Object.FadeTo(1, FadeInSeconds).BoundTo(WhileEnabled);
        return Object.WorldPosition;
    }

    public void ResetToast() => Object.Alpha = 0;

    protected override void Build()
    {
        ItemText = Object.AddChip("Amount").Sized(Tokens.Size.ButtonHeight).Label;
        ItemText.Size = Tokens.Type.Hero.Size;
        ItemText.Color = Tokens.Color.Leaf;
        ResetToast();
    }

    protected override void OnDisabled() => ResetToast();
}
