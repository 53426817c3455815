// Sets the posters that players share from the game's own widgets, into content/pictures/. Run it from the repository's root.
using Quorvanta.Game.Play.Grid;
using Quorvanta.Headless;
using SkiaSharp;

Bake("Share-Fa", "Persian", word: "گلستان", call: "بیا با کلمه‌ها باغ بسازیم!");
Bake("Share-En", "English", word: "GARDEN", call: "Grow a garden of words!");

// Each call starts a machine and game of its own and disposes both on return, the game first.
static void Bake(string name, string language, string word, string call)
{
    // The stage is then 1536 × 1920 units, in the summer of the machine's clock.
    using var machine = new TestMachine { WindowSize = new SKSizeI(1080, 1350) };
    using var game = HeadlessGame.StartEmpty(machine);
    // The language must be in place before the widgets below are built.
    game.Await(LanguageHandler.SetLanguage(language));
    SceneObject poster = game.App.Stage.Root;
    poster.AddPicture("bg-spring", 3440 * 1.2f, 1920 * 1.2f).Docked(Anchor.Top);
    poster.AddLogo().At(Anchor.Top, 0, 345).Object.Scale = new Vector2(1.5f);

    const float Edge = 216;
    // Six letters take 6 × 216 + 5 × 16 = 1376 units, the width of the card below, which leaves 80
    // on each side of the stage. A longer word needs a smaller edge.
    SceneObject row = poster.AddRow("Word", Edge, spacing: 16).At(Anchor.Bottom, 0, -440);
    // Goes by UTF-16 units, so a combining mark would take a tile of its own.
    foreach ((int index, char letter) in word.Index())
    {
        Glaze glaze = index == word.Length - 1 ? Tokens.Cell.Bonus : ThemeHandler.Season.Accent;
        SceneObject tile = row.AddPainted("Tile", new CellTile(glaze, CellTile.Mark.InnerLine)).Object.Sized(Edge);
        Text text = tile.AddLabel("Letter", null, new TypeStyle(Tokens.Font.Letter, Edge * Tokens.Cell.Letter * 0.9f, 1), glaze.Text)
            .Stretch(bottom: Edge * Tokens.Cell.Lip);
        (text.Value, text.InkCentring) = (letter.ToString(), Tokens.Cell.LetterInkCentring);
    }

    SceneObject card = poster.AddCard("Call", 1376, 220, radius: 72).At(Anchor.Bottom, 0, -180);
    card.AddLabel("Words", null, Tokens.Type.Hero with { Size = 108 }).Stretch(40, 0, 40).Value = call;
    game.Advance(1);

    using SKBitmap picture = game.Picture();
    using SKData webp = picture.Encode(SKEncodedImageFormat.Webp, 92);
    // Replaces a picture of the same name. The folder must exist, as WriteAllBytes does not create
    // it.
    File.WriteAllBytes($"content/pictures/{name}.webp", webp.ToArray());
}
