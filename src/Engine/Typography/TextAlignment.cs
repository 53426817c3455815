namespace Quorvanta.Engine.Typography;

/// <summary>Across: the side where reading starts, the middle, the far side. Down: top, middle, bottom.</summary>
public enum TextAlignment
{
    Start,
    Center,
    End,
}
