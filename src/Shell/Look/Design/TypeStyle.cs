namespace Quorvanta.Shell.Look;

/// <summary>For another size, write <c>Tokens.Type.Title with { Size = 72 }</c>.</summary>
public sealed record TypeStyle(FontChain Font, float Size, float LineHeight)
{
    public void ApplyTo(Text text)
    {
        text.Font = Font;
        text.Size = Size;
        text.LineHeight = LineHeight;
    }
}
