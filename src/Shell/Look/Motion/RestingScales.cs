namespace Quorvanta.Shell.Look;

internal static class RestingScales
{
    /// <summary>The scale to come back to. One of nearly zero is the start of some other animation, not a size.</summary>
    public static Vector2 RestingScale(this SceneObject target) => target.Scale.LengthSquared() > 0.0001f ? target.Scale : Vector2.One;
}
