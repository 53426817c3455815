/*
 * Loads the design's values from an embedded JSON file and offers them as typed, read-only
 * properties. The nested classes group them, and each reads its values once, no later than its
 * first use. All of them go through At, which follows a dotted path from Root, and small readers
 * then turn the element into a number, colour, glaze, font or timing. Since nothing has a fallback
 * except a missing ease, a path that is absent or of the wrong kind throws while the class that
 * asks for it is being initialized. So a renamed token has to change in the JSON and here
 * together.
 */
using System.Text.Json;
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>
/// The colours, sizes, shadows and durations of the design, read from content/tokens.json. What only one screen or motion needs stands
/// in its own code.
/// </summary>
public static class Tokens
{
    /// <summary>
    /// Has to stand above Seasons: static fields are initialized in the order of the text, and
    /// ReadSeason already looks things up in Root.
    /// </summary>
    private static readonly JsonElement Root = Load();
    /// <summary>
    /// The order is part of the meaning, because Of uses the season's enum value as the index. A
    /// faulty season stops the whole class from initializing, not just that season.
    /// </summary>
    private static readonly SeasonTokens[] Seasons = [ReadSeason("spring"), ReadSeason("summer"), ReadSeason("fall"), ReadSeason("winter")];

    /// <summary>
    /// A value outside the four entries throws.
    /// </summary>
    public static SeasonTokens Of(ThemeType season) => Seasons[(int)season];

    /// <summary>Colours that are the same in every season.</summary>
    public static class Color
    {
        /// <summary>
        /// Glaze.Flat writes in this colour, so a change also shows on flat faces.
        /// </summary>
        public static SKColor Ink { get; } = Colour("color.ink");
        public static SKColor InkSoft { get; } = Colour("color.inkSoft");
        public static SKColor InkOnDark { get; } = Colour("color.inkOnDark");
        public static SKColor Paper { get; } = Colour("color.paper");
        public static SKColor PaperLow { get; } = Colour("color.paperLow");
        public static SKColor PaperInset { get; } = Colour("color.paperInset");
        public static SKColor PaperLine { get; } = Colour("color.paperLine");
        public static SKColor PaperLip { get; } = Colour("color.paperLip");
        /// <summary>
        /// Glaze.From and SeasonTokens.Soft mix this into their top colours, so a tint here spreads
        /// to their gradients.
        /// </summary>
        public static SKColor White { get; } = Colour("color.white");
        public static SKColor Halo { get; } = Colour("color.halo");
        public static SKColor Gilt { get; } = Colour("color.gilt");
        public static SKColor GoldRing { get; } = Colour("color.goldRing");
        public static SKColor Gold { get; } = Colour("color.gold");
        public static SKColor GoldText { get; } = Colour("color.goldText");
        public static SKColor Turquoise { get; } = Colour("color.turquoise");
        public static SKColor Pomegranate { get; } = Colour("color.pomegranate");
        public static SKColor Saffron { get; } = Colour("color.saffron");
        public static SKColor Leaf { get; } = Colour("color.leaf");
        public static SKColor DisabledLip { get; } = Colour("color.disabledLip");
        public static SKColor DisabledText { get; } = Colour("color.disabledText");
        public static SKColor Correct { get; } = Colour("color.correct");
        public static SKColor Wrong { get; } = Colour("color.wrong");
        public static SKColor Already { get; } = Colour("color.already");
        public static SKColor Extra { get; } = Colour("color.extra");
        public static SKColor ToastGood { get; } = Colour("color.toastGood");
        public static SKColor ToastBad { get; } = Colour("color.toastBad");
        public static SKColor TimerCalm { get; } = Colour("color.timerCalm");
        public static SKColor TimerWarning { get; } = Colour("color.timerWarning");
        public static SKColor TimerCritical { get; } = Colour("color.timerCritical");
    }

    /// <summary>The glazes of faces. Those of the season are in <see cref="SeasonTokens"/>.</summary>
    public static class Button
    {
        /// <summary>
        /// Also the base of Cell.Bonus, which takes its text and shine from here.
        /// </summary>
        public static Glaze Primary { get; } = ReadGlaze("button.primary");
        /// <summary>
        /// Also the base of Cell.Empty and of the White and Soft glazes in SeasonTokens. They
        /// replace some of the colours and inherit the rest, the shine among them.
        /// </summary>
        public static Glaze White { get; } = ReadGlaze("button.white");
        /// <summary>
        /// Glaze.From starts from this one and keeps its text and shine, so a change here reaches
        /// the glazes worked out from a single colour.
        /// </summary>
        public static Glaze Positive { get; } = ReadGlaze("button.positive");
        public static Glaze Danger { get; } = ReadGlaze("button.danger");
        public static Glaze Lapis { get; } = ReadGlaze("button.lapis");
        public static Glaze Quiet { get; } = ReadGlaze("button.quiet");
        public static Glaze Disabled { get; } = ReadGlaze("button.disabled");
    }

    /// <summary>The steps of the leaderboard's podium.</summary>
    public static class Podium
    {
        public static Glaze Gold { get; } = ReadGlaze("podium.gold");
        public static Glaze Silver { get; } = ReadGlaze("podium.silver");
        public static Glaze Bronze { get; } = ReadGlaze("podium.bronze");
    }

    /// <summary>Gaps, in canvas units.</summary>
    public static class Space
    {
        public static float Xs { get; } = Number("space.xs");
        public static float S { get; } = Number("space.s");
        public static float M { get; } = Number("space.m");
        public static float L { get; } = Number("space.l");
        public static float Xl { get; } = Number("space.xl");
        public static float Xxl { get; } = Number("space.xxl");
        /// <summary>
        /// Comes from the canvas section of the JSON, not from space like its neighbours.
        /// </summary>
        public static float SafeMargin { get; } = Number("canvas.safeMargin");
    }

    /// <summary>Corner radii, in canvas units.</summary>
    public static class Radius
    {
        public static float Chip { get; } = Number("radius.chip");
        public static float Button { get; } = Number("radius.button");
        public static float ButtonSmall { get; } = Number("radius.buttonSmall");
        public static float Card { get; } = Number("radius.card");
        public static float Panel { get; } = Number("radius.panel");
        public static float Field { get; } = Number("radius.field");
    }

    /// <summary>Sizes of widgets, in canvas units.</summary>
    public static class Size
    {
        public static float TouchMin { get; } = Number("size.touchMin");
        public static float IconButton { get; } = Number("size.iconButton");
        public static float PlayButton { get; } = Number("size.playButton");
        public static float ButtonHeight { get; } = Number("size.buttonHeight");
        public static float ButtonSmallHeight { get; } = Number("size.buttonSmallHeight");
        public static float ChipHeight { get; } = Number("size.chipHeight");
        public static float Lip { get; } = Number("size.lip");
        public static float LipSmall { get; } = Number("size.lipSmall");
        public static float PanelWidth { get; } = Number("size.panelWidth");
        public static float PanelFrameInset { get; } = Number("size.panelFrameInset");
        public static float PanelFrameNotch { get; } = Number("size.panelFrameNotch");
        public static float TitleBandHeight { get; } = Number("size.titleBandHeight");
        /// <summary>
        /// The toggle's three sizes sit one level deeper, in an object of their own, so their paths
        /// have three parts.
        /// </summary>
        public static float ToggleWidth { get; } = Number("size.toggle.width");
        public static float ToggleHeight { get; } = Number("size.toggle.height");
        public static float ToggleThumb { get; } = Number("size.toggle.thumb");
        public static float ProgressHeight { get; } = Number("size.progress.height");
    }

    /// <summary>Drop shadows.</summary>
    public static class Shadow
    {
        public static DropShadow Soft { get; } = ReadShadow("shadow.soft");
        public static DropShadow Panel { get; } = ReadShadow("shadow.panel");
        public static DropShadow Button { get; } = ReadShadow("shadow.button");
        public static DropShadow Cell { get; } = ReadShadow("shadow.cell");
    }

    /// <summary>Cells of the answer grid. Numbers are fractions of the cell's edge.</summary>
    public static class Cell
    {
        /// <summary>
        /// As a fraction it has to be multiplied by the edge: 0.2 would be 20 units on a cell of
        /// 100.
        /// </summary>
        public static float Radius { get; } = Number("cell.radius");
        public static float Lip { get; } = Number("cell.lip");
        public static float Letter { get; } = Number("cell.letter");
        public static float LetterMaxWidth { get; } = Number("cell.letterMaxWidth");
        public static float LetterInkCentring { get; } = Number("cell.letterInkCentring");
        public static float OutlineWidth { get; } = Number("cell.outline.width");
        /// <summary>
        /// Just these three colours are read for an empty cell; text and shine are those of
        /// Button.White. Reading it initializes Button first, so Button must not in turn depend on
        /// Cell.
        /// </summary>
        public static Glaze Empty { get; } = Button.White with
        {
            Top = Colour("cell.empty.top"),
            Bottom = Colour("cell.empty.bottom"),
            Lip = Colour("cell.empty.lip"),
        };
        /// <summary>
        /// Built in the same way on Button.Primary, so its text and shine follow that glaze.
        /// </summary>
        public static Glaze Bonus { get; } = Button.Primary with
        {
            Top = Colour("cell.bonus.top"),
            Bottom = Colour("cell.bonus.bottom"),
            Lip = Colour("cell.bonus.lip"),
        };
    }

    /// <summary>The letter plate and the word preview, on the 1080 × 1920 stage.</summary>
    public static class Wheel
    {
        public static float Plate { get; } = Number("wheel.plate");
        public static float LetterRadius { get; } = Number("wheel.letterRadius");
        public static float BadgeRadius { get; } = Number("wheel.badgeRadius");
        /// <summary>
        /// Stored as an array of two numbers, x before y.
        /// </summary>
        public static SKPoint Center { get; } = Point("wheel.center");
        public static SKColor LetterColor { get; } = Colour("wheel.letterColor");
        public static SKColor LineShadow { get; } = Colour("wheel.lineShadow");
        public static SKPoint PreviewCenter { get; } = Point("wheel.preview.center");
        public static float PreviewHeight { get; } = Number("wheel.preview.height");
        public static float PreviewPadding { get; } = Number("wheel.preview.padding");
    }

    /// <summary>The typefaces. Each falls back on others, since a player's name may be in any script.</summary>
    public static class Font
    {
        /// <summary>
        /// The order of the files is the order of the chain: the display face comes first, then the
        /// second entries of the fa and en lists, which are the ones Bold uses. Word spacing is set
        /// here and not in ReadFont because the other chains have no such token.
        /// </summary>
        public static FontChain Display { get; } =
            ReadFont("font.display", Word("font.display.file"), Word("font.text.fa", 1), Word("font.text.en", 1)) with
            {
                WordSpacing = Number("font.display.wordSpacing"),
            };
        /// <summary>
        /// Has a single fallback, the second entry of the fa list.
        /// </summary>
        public static FontChain Letter { get; } = ReadFont("font.letter", Word("font.letter.file"), Word("font.text.fa", 1));
        /// <summary>
        /// The weight is an index into both the en and the fa list: 0 here, 1 for Bold. The two
        /// lists therefore need the same order of weights and at least two entries each.
        /// </summary>
        public static FontChain Medium { get; } = ReadTextFont(weight: 0);
        public static FontChain Bold { get; } = ReadTextFont(weight: 1);
    }

    /// <summary>The styles of text.</summary>
    public static class Type
    {
        /// <summary>
        /// The typeface is chosen here in code, while size and line come from the JSON. The styles
        /// draw on Font, which is thereby initialized first and must not refer back to Type.
        /// </summary>
        public static TypeStyle Logo { get; } = ReadType("type.logo", Font.Display);
        public static TypeStyle Hero { get; } = ReadType("type.hero", Font.Display);
        public static TypeStyle Title { get; } = ReadType("type.title", Font.Display);
        public static TypeStyle Heading { get; } = ReadType("type.heading", Font.Display);
        public static TypeStyle Button { get; } = ReadType("type.button", Font.Display);
        public static TypeStyle ButtonSmall { get; } = ReadType("type.buttonSmall", Font.Display);
        public static TypeStyle Number { get; } = ReadType("type.number", Font.Display);
        public static TypeStyle Body { get; } = ReadType("type.body", Font.Medium);
        public static TypeStyle BodyStrong { get; } = ReadType("type.bodyStrong", Font.Bold);
        public static TypeStyle Label { get; } = ReadType("type.label", Font.Bold);
        public static TypeStyle Small { get; } = ReadType("type.small", Font.Bold);
    }

    /// <summary>Durations and eases, and the distances that go with them.</summary>
    public static class Motion
    {
        public static Timing Press { get; } = ReadTiming("motion.press");
        /// <summary>
        /// Sits in the same JSON object as the duration and ease of Press, and ReadTiming ignores
        /// it. The other scales and offsets here are stored likewise.
        /// </summary>
        public static float PressScale { get; } = Number("motion.press.scale");
        public static Timing Release { get; } = ReadTiming("motion.release");
        public static Timing PanelIn { get; } = ReadTiming("motion.panelIn");
        public static float PanelInFromScale { get; } = Number("motion.panelIn.fromScale");
        public static float PanelInFromY { get; } = Number("motion.panelIn.fromY");
        public static Timing PanelOut { get; } = ReadTiming("motion.panelOut");
        public static float PanelOutToScale { get; } = Number("motion.panelOut.toScale");
        public static Timing Scrim { get; } = ReadTiming("motion.scrim");
        /// <summary>
        /// The JSON holds milliseconds and the code works in seconds, so 40 becomes 0.04. The
        /// durations read with Number are divided here, whereas ReadTiming divides its own.
        /// </summary>
        public static float StaggerSeconds { get; } = Number("motion.stagger.ms") / 1000;
        public static Timing CellPop { get; } = ReadTiming("motion.cellPop");
        public static float LetterFlyArc { get; } = Number("motion.letterFly.arc");
        public static Timing Glaze { get; } = ReadTiming("motion.glaze");
        /// <summary>
        /// A duration per cell and not a total, converted from milliseconds too.
        /// </summary>
        public static float GlazePerCellSeconds { get; } = Number("motion.glaze.perCell") / 1000;
        public static Timing CountUp { get; } = ReadTiming("motion.countUp");
        public static Timing CoinFly { get; } = ReadTiming("motion.coinFly");
        public static Timing Toast { get; } = ReadTiming("motion.toast");
        /// <summary>
        /// Kept apart from the Toast timing, which has its own length under ms in the same object.
        /// </summary>
        public static float ToastHoldSeconds { get; } = Number("motion.toast.hold") / 1000;
        public static Timing IdleBreath { get; } = ReadTiming("motion.idleBreath");
        public static float IdleBreathScale { get; } = Number("motion.idleBreath.scale");
        public static Timing Drift { get; } = ReadTiming("motion.drift");
        public static Timing SceneFade { get; } = ReadTiming("motion.sceneFade");
    }

    /// <summary>
    /// The file has to be embedded under exactly this name; without it the stream is null and Parse
    /// throws.
    /// </summary>
    private static JsonElement Load()
    {
        using Stream file = typeof(Tokens).Assembly.GetManifestResourceStream("tokens.json")!;
        // The document is deliberately left undisposed, since Root reads from its memory and would
        // throw afterwards. The stream can be closed, because Parse has read it to the end.
        return JsonDocument.Parse(file).RootElement;
    }

    /// <summary>
    /// Walks down one object for each part: "size.toggle.width" goes from the root to size, then
    /// toggle, then width. Names are case-sensitive, and an unknown one throws.
    /// </summary>
    private static JsonElement At(string path)
    {
        JsonElement element = Root;
        // Every part is taken as a property name, so a path cannot point into an array. The
        // readers that need an entry index the element they get back.
        foreach (string name in path.Split('.'))
            element = element.GetProperty(name);
        return element;
    }

    /// <summary>
    /// The element must be a JSON number; a number in quotes throws.
    /// </summary>
    private static float Number(string path) => At(path).GetSingle();

    private static string Word(string path) => At(path).GetString()!;

    /// <summary>
    /// Reads one entry of a list of words, counted from 0; an index past the end throws.
    /// </summary>
    private static string Word(string path, int index) => At(path)[index].GetString()!;

    /// <summary>
    /// Entries after the second are ignored, and fewer than two throw.
    /// </summary>
    private static SKPoint Point(string path) => new(At(path)[0].GetSingle(), At(path)[1].GetSingle());

    private static SKColor Colour(string path) => Colour(At(path));

    // The file has alpha last, Skia wants it first.
    private static SKColor Colour(JsonElement element)
    {
        // Expected with a leading # and two digits a channel, which makes seven characters without
        // alpha and nine with it.
        string hex = element.GetString()!;
        // "#11223380" becomes "80112233": the last two digits move to the front and the # is
        // dropped. A colour without alpha, such as "#112233", goes to Skia as it is and comes out
        // opaque.
        return SKColor.Parse(hex.Length == 9 ? hex[7..] + hex[1..7] : hex);
    }

    /// <summary>
    /// All five colours must be present. A glaze that lacks some is built with a with expression on
    /// another one, as in Cell.
    /// </summary>
    private static Glaze ReadGlaze(string path) =>
        new(Colour(path + ".top"), Colour(path + ".bottom"), Colour(path + ".lip"), Colour(path + ".text"), Colour(path + ".shine"));

    /// <summary>
    /// DropShadow works out its reach from these two numbers: y 4 and blur 8 give 14.
    /// </summary>
    private static DropShadow ReadShadow(string path) => new(Number(path + ".y"), Number(path + ".blur"), Colour(path + ".color"));

    /// <summary>
    /// Files are tried in the order given, so callers put the preferred face first. The baselines
    /// belong to the path and not to a file, so chains read from one path share them.
    /// </summary>
    private static FontChain ReadFont(string path, params string[] files) =>
        new(files, Number(path + ".baseline.latin"), Number(path + ".baseline.arabic"));

    private static FontChain ReadTextFont(int weight)
    {
        // The same weight is taken from both lists, so a text that mixes scripts keeps an even
        // weight.
        string latin = Word("font.text.en", weight), arabic = Word("font.text.fa", weight);
        // Makes two chains from the same two files. The outer one puts the latin face first, the
        // one in RightToLeft the arabic face, and each has the scale that goes with its leading
        // face.
        return ReadFont("font.text", latin, arabic) with
        {
            Scale = Number("font.text.scale.en"),
            RightToLeft = ReadFont("font.text", arabic, latin) with { Scale = Number("font.text.scale.fa") },
        };
    }

    private static TypeStyle ReadType(string path, FontChain font) => new(font, Number(path + ".size"), Number(path + ".line"));

    /// <summary>
    /// Needs ms at the path; ease is optional, and overshoot is read for outBack alone.
    /// </summary>
    private static Timing ReadTiming(string path)
    {
        // No ease at all means linear, but a misspelt one throws, so that a typing error does not
        // pass as a linear motion. A new name needs a case here before the JSON can use it.
        Ease ease = !At(path).TryGetProperty("ease", out JsonElement name) ? Ease.Linear : name.GetString() switch
        {
            "linear" => Ease.Linear,
            "inQuad" => Ease.InQuad,
            "outQuad" => Ease.OutQuad,
            "inOutQuad" => Ease.InOutQuad,
            "outCubic" => Ease.OutCubic,
            "inOutSine" => Ease.InOutSine,
            "outBack" => Ease.OutBackBy(Number(path + ".overshoot")),
            _ => throw new InvalidDataException($"The ease of {path} is unknown."),
        };
        // Milliseconds become seconds: 250 gives 0.25.
        return new Timing(Number(path + ".ms") / 1000, ease);
    }

    /// <summary>
    /// The name is the key under seasons, and each season must have the full set of tokens.
    /// </summary>
    private static SeasonTokens ReadSeason(string name)
    {
        // Ends in a dot so that the names below can be appended: for spring, "art.home" gives
        // "seasons.spring.art.home".
        string path = $"seasons.{name}.";
        // Drift takes exactly the first two colours of its list: a third would be ignored, and a
        // single one would throw. White and Soft are not read, since SeasonTokens derives them
        // from the accent colours.
        return new SeasonTokens
        {
            Accent = ReadGlaze(path + "accent"),
            AccentText = Colour(path + "accentText"),
            AccentSoft = Colour(path + "accentSoft"),
            Second = Colour(path + "second"),
            Line = Colour(path + "line"),
            SkyTop = Colour(path + "skyTop"),
            Scrim = Colour(path + "scrim"),
            Drift = [Colour(At(path + "drift")[0]), Colour(At(path + "drift")[1])],
            HomePicture = Word(path + "art.home"),
            PlayPicture = Word(path + "art.play"),
            PlatePicture = Word(path + "art.plate"),
            EmblemPicture = Word(path + "art.emblem"),
        };
    }
}
