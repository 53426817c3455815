using Quorvanta.Game.Look;

namespace Quorvanta.Game.Shell;

/// <summary>Stands in for a panel that is not built yet: says so, and can be closed.</summary>
public sealed class PlaceholderPanel : Component
{
    internal static Panel AddNotice(SceneObject view)
    {
        Panel panel = view.AddPanel("PLACEHOLDER/TITLE");
        panel.Content.AddPicture("logo-mark", 240);
        panel.Content.AddParagraph("Notice", "PLACEHOLDER/DESC");
        return panel;
    }

    protected override void Build()
    {
        FaceButton ok = AddNotice(Object).Content.AddButton("OK", "COMMON/BUTTON/OK", ButtonLook.Primary);
        ok.Object.Add<MyButton>();
        ok.Button.Clicked += Object.Get<UiView>().Hide;
    }
}
