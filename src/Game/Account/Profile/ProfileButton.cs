namespace Quorvanta.Game.Account;

/// <summary>The player's avatar on the home screen, which opens the profile.</summary>
public sealed class ProfileButton() : ButtonOpenPanel(ViewNames.Profile)
{
    public static void AddTo(SceneObject place)
    {
        TapArea area = place.AddTapArea("OpenProfile", Outline.Pill).Sized(place.Width);
        area.Body.AddChild("Avatar").Sized(place.Width).Add<AvatarInUISettings>();
        area.Object.Add<ProfileButton>();
    }

    public override void OnButtonClick()
    {
        // The tutorial that points here has been followed.
        UiManager.HideViewPanel(ViewNames.HomeTutorial);
        base.OnButtonClick();
    }
}
