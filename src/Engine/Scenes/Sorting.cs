namespace Quorvanta.Engine.Scenes;

/// <summary>
/// Higher layers are drawn over lower ones, then higher orders; among equals the tree's order decides. The stage is (0, 0).
/// </summary>
public readonly record struct Sorting(int Layer, int Order = 0);
