using SkiaSharp;

namespace Quorvanta.Headless;

// What a player can see and do. A thing on the screen is called by its object's name, by the text it shows, or by a path
// of names that may skip steps: "Win/Next".
public sealed partial class HeadlessGame
{
    /// <summary>In hierarchy order.</summary>
    public IReadOnlyList<string> ShownTexts => [.. VisibleObjects().Select(TextOf).OfType<string>().Where(text => text.Length > 0)];

    public bool Shows(string what) => FindAll(what).Any();

    public void WaitFor(string what, double mostSeconds = 30) => AdvanceUntil(() => Shows(what), mostSeconds, awaited: $"\"{what}\" shows");

    public SceneObject Find(string what) => FindAll(what).LastOrDefault() ?? throw Missing($"\"{what}\" is not shown.");

    public IEnumerable<SceneObject> FindAll(string what)
    {
        // Tests ask this in nearly every frame, about every object. Whether one can be seen takes longest to tell, so that comes last.
        App.MakeCurrent();
        string[] path = what.Split('/');
        return App.Stage.Window.Branch().Where(found => (HasPath(found, path) || TextOf(found) == what) && IsVisible(found));
    }

    /// <summary>All that a thing and its children say, joined by spaces.</summary>
    public string TextIn(string what) =>
        string.Join(' ', Find(what).Branch().Where(IsVisible).Select(TextOf).Where(text => !string.IsNullOrEmpty(text)));

    public bool CanTap(string what) => FindAll(what).Any(IsReachable);

    /// <summary>Presses and releases over two frames. Fails if the thing is missing or covered.</summary>
    public void Tap(string what)
    {
        if (FindAll(what).LastOrDefault(IsReachable) is { } target)
        {
            TapAt(target.WorldCentre);
            return;
        }

        string cover = App.Input.ObjectAt(Find(what).WorldCentre)?.ToString() ?? "a modal panel, or is no control";
        throw Missing($"\"{what}\" is covered by {cover}.");
    }

    public void TapAt(Vector2 world)
    {
        PressAt(world);
        Release();
    }

    public void PressAt(Vector2 world) => Do(() => App.Input.PointerDown(App.Stage.ToPixels(world)));

    /// <summary>All the samples arrive within one frame.</summary>
    public void MoveThrough(params Vector2[] world) =>
        Do(() => Array.ForEach(world, point => App.Input.PointerMove(App.Stage.ToPixels(point))));

    public void Release() => Do(() => App.Input.PointerUp(App.Stage.ToPixels(App.Input.Pointer)));

    /// <summary>Presses on the first point, reaches one more in every frame, and releases.</summary>
    public void Drag(params Vector2[] world)
    {
        PressAt(world[0]);
        foreach (Vector2 point in world[1..])
            MoveThrough(point);
        Release();
    }

    public void TurnWheel(Vector2 world, float notches) => Do(() => App.Input.Wheel(App.Stage.ToPixels(world), notches));

    public void Press(Key key, bool shift = false, bool command = false) => Do(() => App.Input.KeyDown(new KeyPress(key, shift, command)));

    public void Type(string text) => Do(() => App.Input.TypeText(text));

    /// <summary>Leaves the screen for one on which nothing happens.</summary>
    public void ShowEmptyScreen()
    {
        UiManager ui = Get<UiManager>();
        var screen = ViewObject.Main<EmptyScreen>(nameof(EmptyScreen));
        if (!App.Assets.Has(screen.ViewReference))
            ui.AddViews(screen);
        Await(ui.ShowMain(nameof(EmptyScreen)));
    }

    public SKBitmap Picture()
    {
        App.MakeCurrent();
        using SKImage picture = App.TakePicture();
        return SKBitmap.FromImage(picture);
    }

    /// <summary>Saves a PNG and answers its path. A name that is not an absolute path goes to <c>artifacts/pictures</c>.</summary>
    public string SavePicture(string name)
    {
        string path = Path.GetFullPath(Path.Combine(
            AppContext.BaseDirectory, "../../../pictures", name.EndsWith(".png", StringComparison.Ordinal) ? name : name + ".png"));
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using SKBitmap picture = Picture();
        using SKPixmap pixels = picture.PeekPixels();
        using SKData png = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, zLibLevel: 1))!;
        File.WriteAllBytes(path, png.ToArray());
        return path;
    }

    private static string? TextOf(SceneObject shown) =>
        shown.Components.Where(component => component.IsActiveAndEnabled).OfType<IShowsText>().FirstOrDefault()?.ShownText;

    private static bool IsVisible(SceneObject candidate) =>
        candidate.AlphaInHierarchy > 0.01f && candidate.WorldMatrix.GetDeterminant() != 0;

    private static bool HasPath(SceneObject candidate, ReadOnlySpan<string> path)
    {
        if (candidate.Name != path[^1])
            return false;
        int step = path.Length - 2;
        for (SceneObject? above = candidate.Parent; above is not null && step >= 0; above = above.Parent)
            step -= above.Name == path[step] ? 1 : 0;
        return step < 0;
    }

    private IEnumerable<SceneObject> VisibleObjects()
    {
        App.MakeCurrent();
        return App.Stage.Window.Branch().Where(IsVisible);
    }

    private bool IsReachable(SceneObject target) =>
        App.Input.ObjectAt(target.WorldCentre) is { } hit && (hit.IsInside(target) || target.IsInside(hit));

    private InvalidOperationException Missing(string what) => new($"{what}\n{Describe()}");

    private string Describe() => $"""
        Controls: {string.Join(", ", VisibleObjects().Where(shown => shown.Find<IPointerTarget>() is not null).Select(shown => shown.Name))}
        Texts: {string.Join(" | ", ShownTexts)}
        Errors: {string.Join("\n", Errors.TakeLast(5))}
        """;

    private sealed class EmptyScreen : Component;
}
