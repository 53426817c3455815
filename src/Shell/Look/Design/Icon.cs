namespace Quorvanta.Shell.Look;

/// <summary>A white shape that is tinted where it is shown.</summary>
/// <param name="Name">Its file in content/pictures/icons.</param>
/// <param name="IsMirrored">Whether it points the other way in right-to-left languages.</param>
public readonly record struct Icon(string Name, bool IsMirrored = false);
