namespace Quorvanta.Shell;

/// <summary>Stands in for a panel that is not built yet: says so, and can be closed.</summary>
public sealed class PlaceholderPanel : Component
{
    private const float PictureSize = 320;

    private static Panel AddNotice(SceneObject view)
    {
        // Players reach this one from the home screen, so they are told what is missing and what to do meanwhile.
        (string Picture, LocalizeKey Heading, LocalizeKey Advice) notice = view.Get<UiView>().ViewName switch
        {
            ViewNames.Leaderboard => ("trophy", "PLACEHOLDER/LEADERBOARD/HEADING", "PLACEHOLDER/LEADERBOARD/DESC"),
            _ => ("logo-mark", "PLACEHOLDER/HEADING", "PLACEHOLDER/DESC"),
        };

        Panel panel = view.AddPanel("PLACEHOLDER/TITLE");
        panel.Content.Get<VerticalLayout>().Spacing = Tokens.Space.M;
        SceneObject showpiece = panel.Content.AddChild("Showpiece").Sized(PictureSize, PictureSize + Tokens.Space.L);
        showpiece.AddHalo(250, Tokens.Color.Saffron);
        showpiece.AddPicture(notice.Picture, PictureSize);
        panel.Content.AddLabel("Heading", notice.Heading, Tokens.Type.Heading);
        panel.Content.AddParagraph("Advice", notice.Advice);
        panel.Content.AddPicture("divider", 200, 92);
        return panel;
    }

    protected override void Build()
    {
        AddNotice(Object).Content.AddButton("OK", "COMMON/BUTTON/OK", ButtonLook.Primary, onTapped: Object.Get<UiView>().Hide);
    }
}
