namespace Quorvanta.Shell.Look;

/// <summary>The season's veil over the whole window. Nothing behind it hears the pointer.</summary>
public sealed class Scrim : Component
{
    private Fill _fill = null!;

    protected override void Build()
    {
        Object.CoversWindow = Object.BlocksPointer = true;
        _fill = Object.Add<Fill>();
        Object.Add<FadeUiAnimation>();
    }

    protected override void OnEnabled() => _fill.Color = ThemeHandler.Season.Scrim;
}
