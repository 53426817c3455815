/*
 * Builds a fixed notice of picture, heading and advice, then adds an OK button that hides the
 * view.
 */
namespace Quorvanta.Shell;

/// <summary>Stands in for a panel that is not built yet: says so, and can be closed.</summary>
public sealed class PlaceholderPanel : Component
{
    private const float PictureSize = 320;

    /// <summary>
    /// Returns the panel so that the caller can append its own button below the notice.
    /// </summary>
    private static Panel AddNotice(SceneObject view)
    {
        Panel panel = view.AddPanel("PLACEHOLDER/TITLE");
        panel.Content.Get<VerticalLayout>().Spacing = Tokens.Space.M;
        SceneObject showpiece = panel.Content.AddChild("Showpiece").Sized(PictureSize, PictureSize + Tokens.Space.L);
        showpiece.AddHalo(250, Tokens.Color.Saffron);
        showpiece.AddPicture("logo-mark", PictureSize);
        panel.Content.AddLabel("Heading", "PLACEHOLDER/HEADING", Tokens.Type.Heading);
        panel.Content.AddParagraph("Advice", "PLACEHOLDER/DESC");
        panel.Content.AddPicture("divider", 200, 92);
        return panel;
    }

    protected override void Build()
    {
        // Needs a UiView on the same object, since OK calls its Hide.
        AddNotice(Object).Content.AddButton("OK", "COMMON/BUTTON/OK", ButtonLook.Primary, onTapped: Object.Get<UiView>().Hide);
    }
}
