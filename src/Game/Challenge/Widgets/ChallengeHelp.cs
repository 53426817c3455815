/*
 * Builds a help panel from a title, a picture and a list of steps, closed by an OK button that
 * hides the view. Subclasses supply the content through the constructor and can reach the last
 * step through LastLine once Build has run.
 */
namespace Quorvanta.Game.Challenge.Widgets;

/// <summary>A panel that explains a screen of the challenge in three lines.</summary>
public abstract class ChallengeHelp(LocalizeKey title, string picture, params (Icon Icon, LocalizeKey Text)[] lines) : Component
{
    protected SceneObject LastLine { get; private set; } = null!;

    protected override void Build()
    {
        SceneObject column = Object.AddPanel(title).Content;
        column.AddShowpiece(picture, 240);
        foreach ((Icon icon, LocalizeKey text) in lines)
            column.AddStep(icon, text);
        // Read before the button is added, or the last child would be the button. With no lines
        // given it would be the picture.
        LastLine = column.Children[^1];

        UiPanel view = Object.Get<UiPanel>();
        column.AddButton("OK", LocalizeStringKey.Common.Ok, ButtonLook.Primary, onTapped: view.Hide);
        view.IgnoreDoubleClickWhenShowing();
    }
}
