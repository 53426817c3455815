/*
 * Checks how text is shaped, sized, wrapped and drawn, by putting labels on the stage of a
 * headless game and measuring them there. Add builds each label from the shared Display fonts, and
 * the tests then read its widths, bounds or shown text, or change its box and read again. Two
 * tests go around the labels: one shapes a word directly, the other inspects the font files. xUnit
 * makes a new instance for each test, so each one has a game of its own to change.
 */
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Engine.Tests.Typography;

public sealed class TextTests : IDisposable
{
    /// <summary>
    /// The files are tried in order, the second giving the letters that the first lacks. Tests vary
    /// this with "with", which copies it and leaves the shared one as it is.
    /// </summary>
    private static readonly FontChain Display = new(["fonts/Lalezar-Regular.ttf", "fonts/Vazirmatn-Bold.ttf"], 0.285f, 0.215f);

    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Persian_letters_join_and_run_from_the_right()
    {
        // The zero-width non-joiners keep the same four letters in their unjoined, wider forms.
        Text joined = Add("بهشت"), apart = Add("ب\u200Cه\u200Cش\u200Cت");

        Assert.True(joined.PreferredWidth < apart.PreferredWidth * 0.8f);
        // The first character stands to the right of the second, and they touch.
        Assert.Equal(joined.CharacterBounds(0).Left, joined.CharacterBounds(1).Right, 0.01);
        Assert.Equal(joined.PreferredWidth, Add("بهشت", text => text.LetterSpacing = 10).PreferredWidth);
    }

    [Theory]
    [InlineData("دریایی", 5, false)]
    [InlineData("طلایی", 2, true)]
    public void Two_Persian_yehs_stay_two_letters_and_lam_alef_stays_one(string word, int letter, bool joinsThePrevious)
    {
        FontFace[] faces = App.Shared<Typesetter>().FacesOf(Display with { Files = ["fonts/BalooBhaijaan2-ExtraBold.ttf"] });
        var shaped = new ShapedText(Paragraph.Prepare(word, TextDirection.Auto, true, false, false), faces, 0, 0);

        // No cluster starting at the index means the letter was merged into the one before. In
        // "طلایی" the alef at 2 belongs to the lam at 1, while the last yeh of "دریایی" at 5 needs
        // a cluster of its own.
        Assert.Equal(joinsThePrevious, shaped.Clusters.All(cluster => cluster.Start != letter));
    }

    /// <summary>
    /// The spacing is a share of the text size: 0.1 of 50 is 5 for each space, and the two spaces
    /// make 10.
    /// </summary>
    [Fact]
    public void A_font_can_ask_for_wider_spaces() =>
        Assert.Equal(10, Add("a b c", text => text.Font = Display with { WordSpacing = 0.1f }).PreferredWidth - Add("a b c").PreferredWidth);

    [Fact]
    public void A_text_follows_the_stage_when_the_language_changes()
    {
        Text text = Add("05:2", text => text.Alignment = TextAlignment.Start, width: 400);
        Assert.Equal(("05:2", -200), (text.ShownText, text.CharacterBounds(0).Left));

        // Start now means the right edge. The parts around the colon change places and the digits
        // become Persian, but numbers still run left to right, so the last digit, character 3,
        // touches the edge at 200.
        _game.App.Stage.IsRightToLeft = true;
        Assert.Equal("۲:۰۵", text.ShownText);
        Assert.Equal(200, text.CharacterBounds(3).Right, 0.01);
    }

    /// <summary>
    /// Room and scale are shares of the preferred width and of the asked size. "Unbreakable" at
    /// half size still needs 0.5 of its width and has 0.3, so it splits inside the word.
    /// </summary>
    [Theory]
    [InlineData("Claim your reward", 1.0f, 1.0f, 1)]
    [InlineData("Claim your reward", 0.9f, 0.9f, 1)]
    [InlineData("Claim your reward", 0.7f, 0.8f, 2)]
    [InlineData("جایزه‌ات را بگیر", 0.7f, 0.8f, 2)]
    [InlineData("1,234,567", 0.6f, 0.6f, 1)]
    [InlineData("Unbreakable", 0.3f, 0.5f, 2)]
    public void A_label_shrinks_then_breaks_and_is_never_cut(string words, float room, float scale, int lines)
    {
        Text text = Add(words);
        text.Object.Sized(text.PreferredWidth * room, 300);

        Assert.Equal(scale, text.ShownSize / text.Size, 0.01);
        SKRect[] letters = [.. Enumerable.Range(0, words.Length).Where(i => words[i] != ' ').Select(text.CharacterBounds)];
        Assert.Equal(lines, letters.DistinctBy(letter => letter.Top).Count());
        Assert.All(letters, letter => Assert.True(SKRect.Inflate(text.Object.Rect, 0.5f, 0).Contains(letter)));
        Assert.False(text.Overflows);
    }

    [Fact]
    public void A_paragraph_asks_for_its_height_and_tells_when_it_does_not_get_it()
    {
        // The six words wrap to two lines at this width and the newline adds a third, so the
        // height is 3 × 50 × 1.5 = 225.
        Text text = Add("one two three four five six\nseven", text => (text.Wrap, text.LineHeight) = (true, 1.5f), width: 420);
        Assert.Equal(3 * 50 * 1.5f, text.PreferredHeight, 0.01);

        text.Object.Height = text.PreferredHeight;
        Assert.Equal((50, false), (text.ShownSize, text.Overflows));
        text.Object.Height = 60;
        Assert.True(text.Overflows);
    }

    [Fact]
    public void A_missing_letter_comes_from_the_next_font()
    {
        const string NotInTheFirst = "ڵ";
        var alone = Display with { Files = [Display.Files[0]] };
        var second = Display with { Files = [Display.Files[1]] };
        SKRect InkIn(FontChain font) => Add(NotInTheFirst, text => text.Font = font).Bounds;

        Assert.Equal(InkIn(second), InkIn(Display));
        // Without this, the check above would also pass if both fonts drew the letter alike.
        Assert.NotEqual(InkIn(alone), InkIn(Display));
    }

    [Fact]
    public void Drawing_an_unchanged_text_allocates_nothing()
    {
        InlineIcons.Set(0, "coin");
        Add("۱٬۲۳۴ سکه <sprite index=0>", text => (text.OutlineWidth, text.OutlineColor) = (4, SKColors.Red));
        using var surface = SKSurface.Create(new SKImageInfo(540, 960));
        SKCanvas canvas = surface.Canvas;
        // The first draws may fill caches, so only a later one is measured.
        for (int warmUp = 0; warmUp < 3; warmUp++)
            _game.App.Draw(canvas, everything: true);

        long before = GC.GetAllocatedBytesForCurrentThread();
        _game.App.Draw(canvas, everything: true);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    /// <summary>
    /// An edge inside a letter is drawn all the same and leaves knots in small text. "fonttools ttLib.removeOverlaps" takes such edges out.
    /// </summary>
    [Fact]
    public void No_shipped_font_has_letters_with_an_edge_inside()
    {
        string fonts = Path.GetDirectoryName(_game.App.Assets.PathOf(Display.Files[0]))!;
        Assert.All(Directory.GetFiles(fonts, "*.ttf"), file =>
        {
            using var face = SKTypeface.FromFile(file)!;
            using var font = new SKFont(face, size: face.UnitsPerEm) { Hinting = SKFontHinting.None };
            // Merging removes edges that lie inside a letter, which shortens the outline. The one
            // percent leaves room for rounding, and a glyph without an outline passes.
            Assert.DoesNotContain(Enumerable.Range(0, face.GlyphCount), glyph =>
            {
                using SKPath? outline = font.GetGlyphPath((ushort)glyph);
                using SKPath? merged = outline?.Simplify();
                return merged is not null && Length(merged) < 0.99f * Length(outline!);
            });
        });

        static float Length(SKPath path)
        {
            using var measure = new SKPathMeasure(path);
            float length = 0;
            // The measure covers one contour at a time, so a letter with holes needs the loop.
            do
                length += measure.Length;
            while (measure.NextContour());
            return length;
        }
    }

    private Text Add(string value, Action<Text>? style = null, float width = 0)
    {
        // The style runs after the text has joined the stage, so its changes reach a live text.
        Text text = _game.App.Stage.Root.AddChild("Text").Sized(width, 0).Add(new Text { Value = value, Font = Display, Size = 50 });
        style?.Invoke(text);
        return text;
    }
}
