/*
 * Loads the avatar pictures one after another once the component is created, and serves them by
 * name from one shared array. Until the default picture has loaded, a lookup can return null;
 * AvatarsLoaded is raised after the loop has gone through the array, even if some pictures failed.
 * The button look is worked out on each call from the current main view and the last played level.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>What many screens share: the avatars, and the look of the buttons that follow a level's difficulty.</summary>
public sealed class ImageKeeper : Component
{
    public const string DefaultAvatar = "Default";

    private static readonly string[] AvatarNames =
        ["Cat", "Nightingale", "Hoopoe", "Lion", "Goldfish", "Pomegranate", "Gazelle", "Owl", "Turtle", "Fox", "Teapot", "Cheetah"];

    /// <summary>
    /// The default stays first because lookups fall back to index 0. File numbers come from
    /// positions in AvatarNames, so Cat at index 0 asks for avatar-01-cat, and reordering the names
    /// changes the pictures requested.
    /// </summary>
    private readonly ItemImage[] _avatars =
    [
        new(DefaultAvatar, "avatar-default"),
        .. AvatarNames.Select((name, index) => new ItemImage(name, $"avatar-{index + 1:00}-{name.ToLowerInvariant()}")),
    ];

    private IUiManager _uiManager = null!;

    public event Action? AvatarsLoaded;

    public static ImageKeeper Instance => App.Service<ImageKeeper>();

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    /// <summary>In display order.</summary>
    public IReadOnlyList<ItemImage> GetAllAvatars() => _avatars;

    /// <summary>The default avatar stands in for one that is unknown or not loaded.</summary>
    public SKImage? GetAvatarImageByName(string? avatarName) =>
        Array.Find(_avatars, avatar => avatar.Name == avatarName)?.Image ?? _avatars[0].Image;

    public ButtonLook GetButtonBackgroundByLevelDifficulty() => _uiManager.CurrentMain == ViewNames.DailyChallenge
        ? ButtonLook.Season
        : LevelsManager.GetDifficultyOfLevel(Prefs.LastPlayedLevel) switch
        {
            Difficulty.VeryHard => ButtonLook.Danger,
            Difficulty.Hard => ButtonLook.Lapis,
            _ => ButtonLook.Primary,
        };

    protected override void OnCreated()
    {
        InlineIcons.Set(0, "coin");
        InlineIcons.Set(2, "star-full");
        RunWhileAlive(LoadProfilesIcon);
    }

    private async Task LoadProfilesIcon(CancellationToken destroyed)
    {
        foreach (ItemImage avatar in _avatars)
        {
            SKImage? image = await LoadSprite(avatar.Picture, destroyed);
            // If destruction came during the load, registering the disposal ran it at once;
            // throwing here keeps that disposed image out of the avatar.
            destroyed.ThrowIfCancellationRequested();
            avatar.Image = image;
        }
        AvatarsLoaded?.Invoke();
    }

    private static async Task<SKImage?> LoadSprite(string spriteName, CancellationToken destroyed)
    {
        try
        {
            AssetHandle<SKImage> sprite = await App.Current.Assets.LoadAsync<SKImage>(spriteName);
            destroyed.Register(sprite.Dispose);
            return sprite.Value;
        }
        catch (Exception e) when (e is KeyNotFoundException or IOException or InvalidDataException)
        {
            // Null lets the loop go on to the next avatar; another kind of exception would end it
            // before AvatarsLoaded.
            MyDebug.LogError("[Addressable] Failed to load sprite at address: " + spriteName);
            return null;
        }
    }
}
