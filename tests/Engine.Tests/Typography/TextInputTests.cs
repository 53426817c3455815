/*
 * Drives a text field with simulated keys, taps and drags in a headless game and checks its value,
 * events, clipboard and caret. The constructor gives each test case a field of 600 by 200 units
 * and runs one frame before any input. Caret and EdgeOf turn places within the text into world
 * positions, to test against the field or to point at.
 */
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Engine.Tests.Typography;

public sealed class TextInputTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();
    private readonly TextInput _field;

    public TextInputTests()
    {
        _field = _game.App.Stage.Root.AddChild("Field").Sized(600, 200).Add(new TextInput { Placeholder = { Value = "Your name" } });
        _game.Frame();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_name_is_typed_corrected_and_submitted()
    {
        List<string> heard = [];
        _field.Changed += heard.Add;
        _field.Submitted += value => heard.Add($"<{value}>");
        // The field has no focus yet, so this text must not reach it. The tap on the placeholder
        // then gives the focus.
        _game.Type("nobody listens yet");
        _game.Tap("Your name");

        _game.Type("سرا😀");
        // The emoji is two UTF-16 units, and one Backspace must remove both.
        _game.Press(Key.Backspace);
        _game.Press(Key.Right); // Backwards, in Persian.
        _game.Press(Key.Right);
        // Two steps back from the end of the three letters put the caret behind the first, where
        // the new letter belongs. Moving the caret raises no Changed.
        _game.Type("ا");
        _game.Press(Key.Enter);

        Assert.Equal(["سرا😀", "سرا", "سارا", "<سارا>"], heard);
        Assert.False(_game.Shows("Your name"));
    }

    [Fact]
    public void A_dragged_selection_is_cut_and_a_paste_keeps_to_the_limit_and_the_line()
    {
        (_field.Value, _field.MaxLength) = ("rose garden", 12);
        // The drag from the fifth character's edge to the first's selects "rose". Cutting it
        // leaves 7 characters and the caret at the start.
        _game.Drag(EdgeOf(4), EdgeOf(0));
        _game.Press(Key.X, command: true);
        Assert.Equal(("rose", " garden"), (_game.Machine.Platform.ClipboardText, _field.Value));

        _game.Machine.Platform.ClipboardText = "a\r\nbc😀d";
        _game.Press(Key.V, command: true);
        // The limit of 12 leaves room for 5. The line break becomes one space, and "a bc" takes 4.
        // The emoji needs two units where one is left, so the paste ends there and the "d" is
        // dropped too.
        Assert.Equal("a bc garden", _field.Value);
    }

    [Fact]
    public void A_read_only_field_can_only_be_copied()
    {
        (_field.Value, _field.IsReadOnly) = ("code AB12", true);
        // Two taps on one spot select the word around it, here "AB12". Cutting then copies it but
        // removes nothing.
        _game.TapAt(EdgeOf(7));
        _game.TapAt(EdgeOf(7));
        _game.Press(Key.X, command: true);
        _game.Type("x");

        Assert.Equal(("AB12", "code AB12"), (_game.Machine.Platform.ClipboardText, _field.Value));
    }

    [Theory]
    [InlineData(false, "many words ")]
    [InlineData(false, "کلمه‌های زیاد ")]
    [InlineData(true, "a line\n")]
    public void The_caret_stays_in_view(bool multiline, string words)
    {
        _field.IsMultiline = multiline;
        _field.Focus();
        // Twelve repetitions are more than the field can show, so it has to scroll to the caret,
        // and back again for the start of the text.
        _game.Type(string.Concat(Enumerable.Repeat(words, 12)));
        Assert.True(_field.Object.WorldRect.Contains(Caret()));

        _game.Press(Key.Home, command: true);
        Assert.True(_field.Object.WorldRect.Contains(Caret()));
    }

    [Fact]
    public void Several_lines_are_walked_with_the_arrows()
    {
        _field.IsMultiline = true;
        _field.Focus();
        _game.Type("ab");
        _game.Press(Key.Enter);
        _game.Type("abcd");
        // The caret comes from column 4, but the first line has 2 characters, so it lands at that
        // line's end and "!" follows "ab".
        _game.Press(Key.Up);
        _game.Type("!");
        _game.Press(Key.Down);
        // Home and then End with Shift select the second line wherever Down has landed, and "z"
        // replaces it.
        _game.Press(Key.Home, shift: false);
        _game.Press(Key.End, shift: true);
        _game.Type("z");

        Assert.Equal("ab!\nz", _field.Value);
    }

    /// <summary>
    /// The caret's bounds are relative to the text object and are mapped to the world, where the
    /// field's WorldRect is measured.
    /// </summary>
    private SKRect Caret() => _field.Text.Object.WorldMatrix.Map(_field.CaretBounds);

    /// <summary>
    /// The left edge of a character, counted from 0, which in left-to-right text is the gap before
    /// it.
    /// </summary>
    private Vector2 EdgeOf(int character) => _field.Text.Object.ToWorld(new Vector2(_field.Text.CharacterBounds(character).Left, 0));
}
