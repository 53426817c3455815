using Quorvanta.Game.Look;

namespace Quorvanta.Game.Shell;

/// <summary>Stands in for the home screen: the garden and the way into the next level.</summary>
public sealed class PlaceholderHome : Component
{
    protected override void Build()
    {
        Object.AddLogo().At(Anchor.Top, 0, 380);
        Object.AddButton("Play", null, ButtonLook.Primary, Icons.Play).At(Anchor.Bottom, 0, -590).Sized(620, 168).Object.Add<ButtonPlay>();
    }

    protected override void OnEnabled() => Scenery.Show(Garden.Home);
}
