namespace Quorvanta.Shell;

/// <summary>Stands in for a screen that is not built yet: says so, and leads home.</summary>
public sealed class PlaceholderMain : Component
{
    protected override void Build()
    {
        Panel panel = PlaceholderPanel.AddNotice(Object);
        panel.Scrim.SetActive(false);
        panel.CloseButton.Object.SetActive(false);
        panel.Content.AddButton("GoHome", "PLACEHOLDER/HOME", ButtonLook.Primary, Icons.Home)
            .Object.Add(new ButtonGotoMain(ViewNames.Home) { KeyCode = Key.Escape });
    }

    protected override void OnEnabled() => Scenery.Show(Garden.Play);
}
