/*
 * Checks the order in which mixed left-to-right and right-to-left text appears on the screen. One
 * test compares Bidi with a table of ICU's results. The others go through Shown, which prepares a
 * paragraph as for a right-to-left stage and returns its characters from left to right.
 */
namespace Quorvanta.Engine.Tests.Typography;

public sealed class BidiTests
{
    [Fact]
    public void Characters_are_ordered_as_ICU_orders_them()
    {
        // After a heading, each row holds the direction, the text and the expected order of its
        // character indexes, parted by tabs.
        string[][] rows = [.. File.ReadLines(Path.Combine(AppContext.BaseDirectory, "Typography", "bidi-by-icu.tsv")).Skip(1).Select(
            row => row.Split('\t'))];

        // Assert.All passes on an empty list, so an empty table has to be caught here.
        Assert.NotEmpty(rows);
        Assert.All(rows, row => Assert.Equal(row[2], string.Join(' ', Bidi.VisualOrder(Bidi.Levels(row[1], row[0] == "rtl", [])))));
    }

    /// <summary>
    /// Expected texts are spelled as seen from left to right, so Persian words stand reversed.
    /// "05:2" turns around its colon to read 2:05, while "2/5" keeps its order and a sign stays in
    /// front of its number.
    /// </summary>
    [Theory]
    [InlineData("05:2", "۲:۰۵")]
    [InlineData("نسخه 5.0.1", "۵.۰.۱ هخسن")]
    [InlineData("۱٬۲۳۴ سکه", "هکس ۱٬۲۳۴")]
    [InlineData("امتیاز ۱.۵K", "۱.۵K زایتما")]
    [InlineData("فقط $1.99", "$۱.۹۹ طقف")]
    [InlineData("جایزه +2،500", "+۲،۵۰۰ هزیاج")]
    [InlineData("+25", "+۲۵")]
    [InlineData("-1،234٫5", "-۱،۲۳۴٫۵")]
    [InlineData("کلمه 2/5", "۲/۵ هملک")]
    [InlineData("مرحله 12، 13.", ".۱۳ ،۱۲ هلحرم")]
    [InlineData("English!", "English!")]
    public void A_Persian_screen_shows_numbers_the_right_way_round(string text, string leftToRight) =>
        Assert.Equal(leftToRight, Shown(text, TextDirection.Auto, isForeign: false));

    [Fact]
    public void Foreign_and_left_to_right_texts_keep_their_numbers()
    {
        // Foreign text keeps its Latin digits. A left-to-right text that is not foreign gets
        // Persian digits, but its order stays.
        Assert.Equal("1.25 یلع", Shown("علی 1.25", TextDirection.Auto, isForeign: true));
        Assert.Equal("<sprite index=0>", Shown("<sprite index=0>", TextDirection.Auto, isForeign: true));
        Assert.Equal("۱.۹۹ $", Shown("1.99 $", TextDirection.LeftToRight, isForeign: false));
    }

    private static string Shown(string text, TextDirection direction, bool isForeign)
    {
        var paragraph = Paragraph.Prepare(text, direction, stageRightToLeft: true, isForeign, keepLatinDigits: false);
        // VisualOrder gives indexes from the leftmost character on. They are looked up in the
        // paragraph's text and not in the argument, because preparing may have replaced digits.
        return string.Concat(Bidi.VisualOrder(paragraph.Levels).Select(i => paragraph.Text[i]));
    }
}
