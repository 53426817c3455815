namespace Quorvanta.Engine.Typography;

public enum TextDirection
{
    /// <summary>As the stage runs, unless the letters of the text say otherwise.</summary>
    Auto,

    /// <summary>Numbers are shown as they are written, also on a right-to-left stage.</summary>
    LeftToRight,

    RightToLeft,
}
