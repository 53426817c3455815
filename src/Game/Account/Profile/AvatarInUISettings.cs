using R3;

namespace Quorvanta.Game.Account;

/// <summary>The player's avatar in a white and gilt frame. It follows the stored one.</summary>
public sealed class AvatarInUISettings : Component
{
    private Image _image = null!;
    private ImageKeeper _imageKeeper = null!;
    private string? _shown;

    public void Construct(ImageKeeper imageKeeper) => _imageKeeper = imageKeeper;

    /// <summary>Shows the named avatar without storing it; without a name, the stored avatar again.</summary>
    public void UpdateAvatar(string? avatar = null)
    {
        _shown = string.IsNullOrWhiteSpace(avatar) ? Prefs.UserAvatar : avatar;
        Redraw();
    }

    protected override void Build() => _image = Object.AddFramedAvatar();

    protected override void OnCreated()
    {
        Prefs.OnAvatarChanged.Subscribe(UpdateAvatar).RegisterTo(WhileAlive);
        _imageKeeper.AvatarsLoaded += Redraw;
    }

    protected override void OnEnabled() => UpdateAvatar();

    protected override void OnDestroyed() => _imageKeeper.AvatarsLoaded -= Redraw;

    private void Redraw() => _image.Picture = _imageKeeper.GetAvatarImageByName(_shown);
}
