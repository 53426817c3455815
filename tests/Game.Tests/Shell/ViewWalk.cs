/*
 * Builds, shows, checks and closes the catalogue's views in a headless game, one run per supported
 * language. A run goes through the three window sizes in one game and hands each sample to Visit,
 * which drives the UI manager and passes the visible texts to Check. Both add what they dislike to
 * one shared list instead of asserting, so a single run can report many faults at its end. Within
 * a visit the order matters: fill, show, fill what needs a shown view, let time pass, and then
 * look.
 */
using System.Text.RegularExpressions;
using Quorvanta.Game.Startup;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Game.Tests.Shell;

/// <summary>
/// Opens and closes every view of the catalogue and leaves its pictures in <c>artifacts/pictures/walk</c>; sample data comes from
/// <see cref="ViewSamples"/>.
/// </summary>
public sealed partial class ViewWalk
{
    // Tall first: what was laid out for it must follow when the window is widened.
    private static readonly (string Name, int Width, int Height)[] Windows = [("tall", 450, 1000), ("wide", 1138, 640), ("tiny", 240, 320)];

    /// <summary>
    /// xUnit makes a new instance for each language, so the list starts empty in each run.
    /// </summary>
    private readonly List<string> _faults = [];

    public static TheoryData<string> Languages => [.. LanguageHandler.SupportedLanguages];

    [Theory]
    [MemberData(nameof(Languages))]
    public void Every_view_opens_and_closes_with_its_texts_in_their_boxes(string language)
    {
        using var machine = new TestMachine { Prepare = _ => Prefs.Language = language };
        using var game = HeadlessGame.Start(machine);
        // Attached once the game has started, so lines written during the start are not collected.
        // A localization line counts at whatever level it is written.
        game.App.Console.LineWritten += line =>
        {
            if (line.Level == ConsoleLevel.Error || line.Text.StartsWith("[Localization]", StringComparison.Ordinal))
                _faults.Add(line.Text);
        };

        foreach ((string window, int width, int height) in Windows)
        {
            game.Resize(width, height);
            foreach (ViewSample sample in Samples())
                Visit(game, sample, $"{language}/{sample.ViewName}{(sample.Variant == "" ? "" : "-")}{sample.Variant}-{window}");
        }

        // A console line can come back in each window, so Distinct prints it once; faults of a
        // view carry the window in their name and stay apart.
        Assert.True(_faults.Count == 0, string.Join('\n', _faults.Distinct()));
    }

    // "Intro" shows nothing and is gone in the next frame.
    private static IEnumerable<ViewSample> Samples() => ViewCatalogue.Views.Where(entry => entry.ViewName != "Intro").SelectMany(entry =>
        ViewSamples.All.Where(sample => sample.ViewName == entry.ViewName).DefaultIfEmpty(new ViewSample(entry.ViewName)));

    /// <summary>
    /// Catches "SHOP/OFFER" or "{0}" on the screen. "AB/CD" passes, because three capitals must
    /// stand before the separator, and so does "{10}", because just one digit is allowed.
    /// </summary>
    [GeneratedRegex(@"[A-Z]{3,}[/_][A-Z]{2,}|\{\d\}|<sprite")]
    private static partial Regex KeyOrTemplate();

    private void Visit(HeadlessGame game, ViewSample sample, string name)
    {
        IUiManager ui = game.Get<IUiManager>();
        UiView view = game.Await(ui.GetView(sample.ViewName)) ?? throw new InvalidOperationException($"{name} cannot be built.");
        // A panel is examined above Home. Switching there hides all views, so the panel is fetched
        // again afterwards instead of trusting the earlier reference.
        if (view is UiPanel && ui.CurrentMain != "Home")
        {
            game.Await(ui.ShowMain("Home"));
            game.Advance(1);
            ui.HideAllViews();
            view = game.Await(ui.GetView(sample.ViewName))!;
        }

        sample.Fill?.Invoke(view.Object);
        game.Await(view is UiPanel ? ui.ShowPanel(sample.ViewName, ShowOrder.OVERRIDE_CURRENT) : ui.ShowMain(sample.ViewName));
        sample.FillShowing?.Invoke(view.Object);
        game.Advance(sample.Seconds);
        // The state check that follows still expects a main view to be Shown, so HideAllViews has
        // to leave it standing.
        if (view is UiMain)
            ui.HideAllViews();
        if (view.State != DisplayableLayoutStateEnum.Shown)
            _faults.Add($"{name} is {view.State}, not shown.");

        foreach (Text text in view.Object.FindInChildren<Text>().Where(text => text.ShownText != "" && text.Object.AlphaInHierarchy > 0))
            Check(game, text, name);

        // An object with two MyButton components turns up twice here; the repeated fault
        // disappears in the final Distinct.
        foreach (SceneObject button in view.Object.FindInChildren<MyButton>().Select(click => click.Object))
        {
            if (button.Components.OfType<MyButton>().Count(click => click.HaveSound) > 1)
                _faults.Add($"{name}: {button.Name} clicks twice.");
        }

        game.SavePicture($"walk/{name}");

        if (view is UiPanel)
        {
            view.Hide();
            game.AdvanceUntil(() => view.State == DisplayableLayoutStateEnum.Hidden, mostSeconds: 2, awaited: $"{name} closes");
            ui.HideAllViews();
        }
    }

    private void Check(HeadlessGame game, Text text, string name)
    {
        string where = $"{name}: \"{text.ShownText}\" in {text.Object.Parent?.Name}/{text.Object.Name}";
        if (text.Overflows)
            _faults.Add($"{where} leaves its box.");
        if (KeyOrTemplate().IsMatch(text.ShownText))
            _faults.Add($"{where} is a key or an unfilled template.");

        SKRect window = game.App.Stage.Window.WorldRect;
        SKRect ink = text.Bounds;
        Vector2[] corners = [text.Object.ToWorld(new Vector2(ink.Left, ink.Top)), text.Object.ToWorld(new Vector2(ink.Right, ink.Bottom))];
        // Two opposite corners of the ink decide. SKRect.Contains excludes the right and bottom
        // edges, so ink that ends exactly there counts as outside. Text in a ScrollView may lie
        // beyond the window.
        if (text.Object.FindInParents<ScrollView>() is null && corners.Any(corner => !window.Contains(corner.X, corner.Y)))
            _faults.Add($"{where} leaves the window.");
    }
}
