using SkiaSharp;

namespace Quorvanta.Game.Play;

/// <summary>Puzzle letters and words, which are set in a face of their own.</summary>
public static class PlayText
{
    private const float LatinSpacing = 4;

    extension(SceneObject parent)
    {
        /// <summary>One letter, centred by its ink. A wide one shrinks to the width.</summary>
        public Text AddLetter(float size, float width, SKColor colour) => parent.AddChild("Letter").Sized(width, 0).Add(new Text
        {
            Font = Tokens.Font.Letter,
            Size = size,
            Color = colour,
            InkCentring = Tokens.Cell.LetterInkCentring,
            MinScale = 0.4f,
        });

        /// <summary>A whole word, joined where the script joins.</summary>
        public Text AddWord(float size, SKColor colour) => parent.AddChild("Word").Add(new Text
        {
            Font = Tokens.Font.Letter,
            Size = size,
            Color = colour,
            LetterSpacing = LanguageHandler.IsCurrentLanguageRtl ? 0 : LatinSpacing,
        });
    }
}
