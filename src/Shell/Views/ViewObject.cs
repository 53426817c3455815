namespace Quorvanta.Shell;

/// <summary>An entry of the catalogue. The template builds the view into a given object, starting with its <see cref="UiView"/>.</summary>
public sealed record ViewObject(string ViewName, Action<SceneObject> Template)
{
    /// <summary>The template's key in the asset loader.</summary>
    public string ViewReference => $"Views/{ViewName}";

    /// <summary>The level, counted from 1, from which the template is loaded ahead of use.</summary>
    public int? LevelToPreload { get; init; }

    /// <summary>Built while the manager initialises.</summary>
    public bool LoadOnStart { get; init; }

    /// <summary>Active from the moment it is built.</summary>
    public bool ShowOnStart { get; init; }

    public static ViewObject Main<TScreen>(string viewName) where TScreen : Component, new() => Of<UiMain, TScreen>(viewName);

    public static ViewObject Panel<TScreen>(string viewName) where TScreen : Component, new() => Of<UiPanel, TScreen>(viewName);

    public static ViewObject Of<TLayer, TScreen>(string viewName) where TLayer : UiView, new() where TScreen : Component, new() =>
        new(viewName, view =>
        {
            view.Name = viewName;
            view.Stretch().Add(new TLayer { ViewName = viewName });
            view.Add<TScreen>();
            if (view.Find<UiAnimation>() is null)
                view.Add<UiAnimation>();
        });
}
