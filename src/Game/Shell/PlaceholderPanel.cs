namespace Quorvanta.Game.Shell;

/// <summary>Stands in for a panel that is not built yet.</summary>
public sealed class PlaceholderPanel : Component
{
    protected override void Build()
    {
        UiPanel panel = Object.Get<UiPanel>();
        panel.BackButton = Object.AddChild("Close").Stretch().Add<Button>();
        panel.BackButton.Clicked += panel.Hide;
    }
}
