using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>
/// The widgets that screens are built from. Each call adds a child in the middle of its parent, at its usual size:
/// <code>Object.AddButton("Play", "COMMON/BUTTON/CONTINUE", ButtonLook.Primary, onTapped: Play).At(Anchor.Bottom, 0, -300);</code>
/// A key keeps the text in the player's language; with null, write the text yourself. A button without <c>onTapped</c> is silent
/// until it gets a <see cref="MyButton"/> of its own.
/// </summary>
public static class Kit
{
    private const float UsualWidth = 780;

    extension(SceneObject parent)
    {
        /// <summary>One line, centred, in ink.</summary>
        public Text AddLabel(
            string name, LocalizeKey? key, TypeStyle style, SKColor? colour = null, TextAlignment alignment = TextAlignment.Center)
        {
            Text text = parent.AddChild(name).Sized(UsualWidth, MathF.Ceiling(style.Size * MathF.Max(style.LineHeight, 1.2f))).Add<Text>();
            style.ApplyTo(text);
            text.Color = colour ?? Tokens.Color.Ink;
            text.Alignment = alignment;
            Bind(text, key);
            return text;
        }

        /// <summary>Body text that wraps. In a column it takes the height it needs.</summary>
        public Text AddParagraph(string name, LocalizeKey? key, TextAlignment alignment = TextAlignment.Center)
        {
            Text text = parent.AddLabel(name, key, Tokens.Type.Body, Tokens.Color.InkSoft, alignment);
            text.Wrap = true;
            text.Object.Height *= 3;
            return text;
        }

        /// <summary>A small picture of content/pictures in its own colours. It stays loaded; see <see cref="AddLargePicture"/>.</summary>
        public Image AddPicture(string picture, float width, float? height = null) =>
            parent.AddChild(picture).Sized(width, height ?? width).Add<Image>().Show(picture);

        /// <summary>A picture that is decoded off the main thread, and let go while it is hidden.</summary>
        public LargePicture AddLargePicture(string picture, float width, float? height = null) =>
            parent.AddChild(picture).Sized(width, height ?? width).Add(new LargePicture { Picture = picture });

        /// <summary>In the season's colour unless told otherwise.</summary>
        public Image AddIcon(Icon icon, float size, SKColor? tint = null) =>
            parent.AddChild(icon.Name).Sized(size).Add<Image>().Show(icon, tint ?? ThemeHandler.Season.AccentText);

        public Painted AddPainted(string name, Painting painting) => parent.AddChild(name).Add(new Painted { Painting = painting });

        /// <summary>Lower than 120 it is a small button; from 160 on, a screen's hero.</summary>
        public FaceButton AddButton(string name, LocalizeKey? key, ButtonLook look, Icon? icon = null, Action? onTapped = null)
        {
            FaceButton button = parent.AddChild(name).Sized(620, Tokens.Size.ButtonHeight).Add(new FaceButton(isScalloped: false));
            button.Look = look;
            button.Icon = icon;
            Bind(button.Label, key);
            return Wire(button, onTapped);
        }

        /// <summary>The foot of a dialog, for two of <see cref="AddAnswer"/>.</summary>
        public SceneObject AddAnswerRow() => parent.AddRow("Answers", Tokens.Size.ButtonHeight, spacing: 28);

        public FaceButton AddAnswer(string name, LocalizeKey? key, ButtonLook look, Action? onTapped = null)
        {
            FaceButton answer = parent.AddButton(name, key, look, onTapped: onTapped).Sized(396, Tokens.Size.ButtonHeight);
            answer.Style = Tokens.Type.Button with { Size = Tokens.Type.Heading.Size };
            return answer;
        }

        /// <summary>One rule of a page that explains something: a sign and a sentence.</summary>
        public void AddStep(Icon icon, LocalizeKey text)
        {
            const float SignSize = 96;
            SceneObject step = parent.AddChild("Step").Sized(UsualWidth, 120);
            step.AddMedallion(icon, SignSize).Docked(Anchor.Start);
            Text words = step.AddParagraph("Text", text, TextAlignment.Start).Stretch(start: SignSize + Tokens.Space.M);
            (words.Color, words.LineHeight) = (Tokens.Color.Ink, 1.35f);
        }

        /// <summary>Scalloped. Without an icon it shows its label: a level's number.</summary>
        public FaceButton AddIconButton(
            string name, Icon? icon, ButtonLook look = ButtonLook.White, float? size = null, Action? onTapped = null)
        {
            FaceButton button = parent.AddChild(name).Sized(size ?? Tokens.Size.IconButton).Add(new FaceButton(isScalloped: true));
            button.Look = look;
            button.Icon = icon;
            return Wire(button, onTapped);
        }

        public TapArea AddTapArea(string name, Outline outline, Action? onTapped = null) =>
            Wire(parent.AddChild(name).Add(new TapArea(outline)), onTapped);

        /// <summary>A scalloped tile with an icon that cannot be pressed: the sign at the start of a row.</summary>
        public Painted AddMedallion(Icon icon, float size = 84, ButtonLook look = ButtonLook.Soft)
        {
            Glaze glaze = look.ToGlaze();
            Painted tile = parent.AddPainted(icon.Name, new Face(glaze, Outline.Scalloped) { Lip = 5, Shadow = null }).Sized(size);
            tile.Object.AddIcon(icon, size * 0.54f, glaze.Text);
            return tile;
        }

        /// <summary>On the parent's top end shoulder. Add it to a button's body, so that it moves with it.</summary>
        public Badge AddBadge(string text = "!")
        {
            Badge badge = parent.AddChild("Badge").Sized(46).At(Anchor.TopEnd, -16, 16).Add<Badge>();
            badge.Label.Value = text;
            return badge;
        }

        /// <summary>
        /// With the coin, say: <c>AddChip("Coins", "coin")</c>. For an icon, <c>chip.Picture.Show(Icons.Clock, colour)</c>.
        /// </summary>
        public Chip AddChip(string name, string? picture = null)
        {
            Chip chip = parent.AddChild(name).Sized(Tokens.Size.ChipHeight).Add<Chip>();
            chip.Picture.Show(picture);
            return chip;
        }

        /// <summary>A small chip that hangs from the parent's foot: an icon button's price, count or time.</summary>
        public Chip AddPill(string name, string? picture = null)
        {
            Chip pill = parent.AddChip(name, picture).Sized(48).At(Anchor.Bottom, 0, 20);
            pill.Label.Size = Tokens.Type.Label.Size;
            pill.MinWidth = 104;
            return pill;
        }

        /// <summary>A chip with a clock that counts down. For another text: <c>Add(new CountdownTimer { TimerText = text })</c>.</summary>
        public CountdownTimer AddCountdown(string name, float height = 64)
        {
            Chip chip = parent.AddChip(name).Sized(height);
            chip.Picture.Show(Icons.Clock, Tokens.Color.Ink);
            chip.Label.Size = MathF.Max(Tokens.Type.Small.Size, height * 0.5f);

            // Room for the widest digits, so that it does not tremble as they change.
            chip.MinWidth = height * 1.4f + chip.Label.Size * 4.4f;
            return chip.Object.Add(new CountdownTimer { TimerText = chip.Label });
        }

        /// <summary>A panel's title by default; 92 high it suits the top of a screen.</summary>
        public Band AddBand(string name, LocalizeKey? key, float? height = null)
        {
            Band band = parent.AddChild(name).Sized(height ?? Tokens.Size.TitleBandHeight).Add<Band>();
            band.Label.Size = Tokens.Type.Title.Size * MathF.Min(1.25f, band.Object.Height / Tokens.Size.TitleBandHeight) * 0.92f;
            Bind(band.Label, key);
            return band;
        }

        /// <summary>
        /// Makes a popup of a view's object. Without a height its content is a column, and the sheet grows with it.
        /// The close button, and Escape, hide the view.
        /// </summary>
        public Panel AddPanel(LocalizeKey? title, float? height = null)
        {
            Panel panel = parent.Add<Panel>();
            Bind(panel.Title.Label, title);
            if (height is { } fixedHeight)
                panel.Card.Height = fixedHeight;
            else
                panel.AsColumn();
            return panel;
        }

        /// <summary>For a popup without paper. It fades with its view.</summary>
        public SceneObject AddScrim() => parent.AddChild("Scrim").Add<Scrim>().Object;

        /// <summary>A sunk patch of clay on paper: a row, a group, a prize.</summary>
        public SceneObject AddInset(string name, float width, float height) =>
            parent.AddPainted(
                name, Face.Flat(Tokens.Color.PaperInset, Outline.Rounded(height < 120 ? Tokens.Radius.Field : Tokens.Radius.Card)))
                .Object.Sized(width, height);

        /// <summary>Plain raised paper on the garden: a bar of tabs, a chapter's card.</summary>
        public SceneObject AddCard(string name, float width, float height, float radius = 48) =>
            parent.AddPainted(name, Face.Card(radius)).Object.Sized(width, height);

        /// <summary>The thin line between two rows.</summary>
        public SceneObject AddRule(float width = UsualWidth) =>
            parent.AddChild("Rule").Sized(width, 3).Add(new Fill { Color = Tokens.Color.PaperLine.WithOpacity(0.6f), CornerRadius = 2 })
                .Object;

        /// <summary>Its children stand side by side from the start; texts take the width they need.</summary>
        public SceneObject AddRow(string name, float height, float spacing = 24)
        {
            SceneObject row = parent.AddChild(name).Sized(UsualWidth, height);
            row.Add(new HorizontalLayout { Spacing = spacing, UsesPreferredSizes = true });
            return row;
        }

        /// <summary>A white box to type into. The placeholder is the hint that it shows while it is empty.</summary>
        public TextInput AddField(string name, LocalizeKey placeholder, TypeStyle style, Padding? padding = null)
        {
            SceneObject field = parent.AddChild(name).Sized(UsualWidth, 100);
            Outline outline = Outline.Rounded(Tokens.Radius.Field);
            Painted edge = field.AddPainted("Edge", Face.Flat(Tokens.Color.PaperLip, outline)).Stretch();
            field.AddPainted("Sheet", Face.Flat(Tokens.Color.White, outline)).Stretch(3, 3, 3, 3);
            TextInput input = field.Add(new TextInput { CaretColor = Tokens.Color.Ink, Padding = padding ?? new Padding(28, 16) });
            input.StateChanged +=
                () => edge.Painting = Face.Flat(input.IsFocused ? ThemeHandler.Season.AccentText : Tokens.Color.PaperLip, outline);
            style.ApplyTo(input.Text);
            Tokens.Type.Body.ApplyTo(input.Placeholder);
            (input.Text.Color, input.Placeholder.Color) = (Tokens.Color.Ink, Tokens.Color.InkSoft);
            input.Placeholder.Localize(placeholder);
            return input;
        }

        public Switch AddSwitch(string name) =>
            parent.AddChild(name).Sized(Tokens.Size.ToggleWidth, Tokens.Size.ToggleHeight).Add<Switch>();

        public ProgressBar AddProgressBar(string name, float width, ButtonLook look = ButtonLook.Season) =>
            parent.AddChild(name).Sized(width, Tokens.Size.ProgressHeight).Add(new ProgressBar { Look = look });

        /// <summary>Light behind a prize. On paper, give it <c>Tokens.Color.Saffron</c>.</summary>
        public Painted AddHalo(float radius, SKColor? colour = null) =>
            parent.AddChild("Halo").Sized(2 * radius)
                .Add(new Painted { Painting = new Halo(colour ?? Tokens.Color.Halo), BakesAhead = true });

        /// <summary>Light that sweeps over the parent now and then. Add it last; on a button, to its body.</summary>
        public Shine AddShine(float cornerRadius) => parent.AddChild("Shine").Stretch().Add(new Shine { CornerRadius = cornerRadius });

        /// <summary>Turns while its object is active. In the season's colour unless told otherwise.</summary>
        public WaitingSign AddWaitingSign(string name = "Waiting", float size = 96, SKColor? colour = null) =>
            parent.AddChild(name).Sized(size).Add(new WaitingSign(colour ?? ThemeHandler.Season.AccentText));

        /// <summary>Size it like the cells; it reaches beyond them by itself.</summary>
        public Painted AddTray() => parent.AddPainted("Tray", new Tray(ThemeHandler.Season.Accent.Top));

        /// <summary>A gold ring around the parent.</summary>
        public Painted AddRing(Outline outline, float gap = 12) => parent.AddPainted("Ring", new Ring(outline, gap)).Stretch();

        public SpeechCard AddSpeechCard(string name) => parent.AddChild(name).Sized(880, 240).Add<SpeechCard>();

        public Logo AddLogo() => parent.AddChild("Logo").Sized(900, 420).Add<Logo>();

        /// <summary>A white check on a green disc: found, claimed, done.</summary>
        public SceneObject AddCheckMark(string name, float size)
        {
            SceneObject disc = parent.AddPainted(name, Face.Flat(Tokens.Color.Correct, Outline.Pill)).Object.Sized(size);
            disc.AddIcon(Icons.Check, MathF.Round(size * 0.62f), Tokens.Color.White);
            return disc;
        }
    }

    /// <summary>Gives a button the click's sound and haptic, and what it always does. The buttons above take this as a parameter.</summary>
    public static Button OnTapped(this Button button, Action? onTapped = null)
    {
        button.Object.Add<MyButton>();
        button.Clicked += onTapped;
        return button;
    }

    private static T Wire<T>(T area, Action? onTapped) where T : TapArea
    {
        if (onTapped is not null)
            area.Button.OnTapped(onTapped);
        return area;
    }

    private static void Bind(Text text, LocalizeKey? key)
    {
        if (key is { } entry)
            text.Localize(entry);
    }
}
