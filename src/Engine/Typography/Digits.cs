namespace Quorvanta.Engine.Typography;

/// <summary>The two sets of digits of the Arabic script. They differ: the Persian zero looks like the Arabic five.</summary>
public enum Digits
{
    Persian,
    Arabic,
}
