namespace Quorvanta.Engine.Ui;

/// <summary>A component that puts words on the screen. The headless player reads screens through it.</summary>
public interface IShowsText
{
    /// <summary>In reading order, without markup, with the digits that the player sees.</summary>
    string ShownText { get; }
}
