/*
 * Checks the widget kit from several sides: language changes, button presses, icon files and
 * avatar loading. Each test that needs a game starts its own and disposes of it, so nothing
 * carries over between them. Layout is tested on the page from Gallery, while the avatar test
 * makes one file fail through the machine's load hook.
 */
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Game.Tests.Look;

public class KitTests
{
    [Fact]
    public void The_widgets_follow_a_change_of_language_and_no_text_leaves_its_box()
    {
        using var game = HeadlessGame.StartEmpty();
        Scenery.Show(Garden.Play);
        // The page is built in a third language, so Persian and English are both real changes to
        // widgets that already exist.
        game.Await(LanguageHandler.SetLanguage("Turkish"));
        SceneObject page = Gallery.Build(game.App.Stage.Root);

        // The last value is the side of the knob on a switch that is on: -1 is left of its centre
        // for right-to-left Persian, 1 is right of it for English.
        foreach ((string language, string name, int forwards) in new[] { ("Persian", "کوروانتا", -1), ("English", "Quorvanta", 1) })
        {
            game.Await(LanguageHandler.SetLanguage(language));
            game.Advance(0.5);
            game.SavePicture($"widgets-{language}");

            Assert.Equal(name, game.TextIn("Play"));
            Assert.Equal(forwards, Math.Sign(game.Find("On/Body/Knob").WorldCentre.X - game.Find("On").WorldCentre.X));
            Assert.DoesNotContain(page.FindInChildren<Text>(), text => text.Overflows);
        }
    }

    [Fact]
    public void A_button_sinks_under_the_finger_and_a_disabled_one_stays_still()
    {
        using var game = HeadlessGame.StartEmpty();
        FaceButton button = game.App.Stage.Root.AddButton("Play", null, ButtonLook.Primary);

        game.PressAt(button.Object.WorldCentre);
        game.Advance(0.1);
        // The press moves Body and not the outer object, so the area under the finger keeps its
        // place.
        Assert.Equal((Tokens.Motion.PressScale, Tokens.Size.Lip - 3), (button.Body.Scale.X, button.Body.Position.Y));

        game.Release();
        button.Button.Interactable = false;
        game.PressAt(button.Object.WorldCentre);
        // Long enough for the earlier press to spring back, so a value other than (1, 0) means
        // that the disabled button reacted.
        game.Advance(0.3);
        Assert.Equal((1, 0), (button.Body.Scale.X, button.Body.Position.Y));
        Assert.Equal(Tokens.Button.Disabled.Text, button.Label.Color);
    }

    /// <summary>
    /// Compares the Name of each property of Icons with the file names on disk. Both lists are
    /// sorted ordinally because neither source promises an order. A missing file, a spare file or a
    /// name used twice makes them differ.
    /// </summary>
    [Fact]
    public void Every_icon_has_its_picture_and_every_picture_its_icon() => Assert.Equal(
        typeof(Icons).GetProperties().Select(icon => ((Icon)icon.GetValue(null)!).Name).Order(StringComparer.Ordinal),
        Directory.EnumerateFiles(Path.Combine(AppOptions.ShippedContent, "pictures", "icons"), "*.webp")
            .Select(picture => Path.GetFileNameWithoutExtension(picture)).Order(StringComparer.Ordinal));

    [Fact]
    public void The_default_avatar_stands_in_for_one_that_is_unknown_or_failed_to_load()
    {
        // The hook runs before an asset loads: a key ending in "-lion" throws, and other keys go
        // through at once.
        using var machine = new TestMachine
        {
            Prepare = app => app.Assets.BeforeLoad = key =>
                key.EndsWith("-lion", StringComparison.Ordinal) ? throw new IOException() : Task.CompletedTask,
        };
        using var game = HeadlessGame.Start(machine);
        var keeper = game.Get<ImageKeeper>();
        // An image on the last avatar is taken as the sign that loading has come to its end, past
        // the failed one.
        game.AdvanceUntil(() => keeper.GetAllAvatars()[^1].Image is not null);

        SKImage? fallback = keeper.GetAvatarImageByName("Default");
        Assert.Equal(["Lion"], keeper.GetAllAvatars().Where(avatar => avatar.Image is null).Select(avatar => avatar.Name));
        // "cat" falls back while "Cat" below has its own picture, so the lookup minds upper and
        // lower case.
        Assert.All(["Lion", "cat", ""], name => Assert.Same(fallback, keeper.GetAvatarImageByName(name)));
        Assert.NotSame(fallback, keeper.GetAvatarImageByName("Cat"));
        Assert.Single(game.Errors, line => line.Contains("Failed to load sprite at address: avatar-04-lion"));
    }
}
