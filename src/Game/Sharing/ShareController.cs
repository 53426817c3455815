using Quorvanta.Engine.Storage;
using Quorvanta.Game.Account;
using SkiaSharp;

namespace Quorvanta.Game.Sharing;

/// <summary>Invites a friend: the invitation's text with a screenshot or a poster, handed to the <see cref="ShareSheet"/>.</summary>
public sealed class ShareController : Component
{
    private const double LongestWaitForCode = 10;

    private IUiManager _uiManager = null!;
    private AssetHandle<SKImage>? _spriteHandle;
    private bool _isPreparing;

    /// <summary>The player is back from sharing, whether or not anything was copied or saved.</summary>
    public event Action? SheetClosed;

    public static ShareController Instance => App.Service<ShareController>();

    private static string PosterImageName => LocalizationUtils.GetLocalizedString("SHARE_ASSETS/POSTER");

    public static void ShareText(string shareText, string url = "", string subject = "") => ShareImage(shareText, null, url, subject);

    public static void ShareImage(string shareText, string? imagePath, string url = "", string subject = "")
    {
        string message = string.Join('\n', new[] { subject, shareText, url }.Where(part => !string.IsNullOrWhiteSpace(part)));
        Instance.RunWhileAlive(alive => Instance.OpenSheetAsync(message, imagePath, alive));
    }

    /// <summary>Counts an invitation. The game cannot know whether a share was sent, so one that the player dropped counts too.</summary>
    public static void SetInviterType() => Prefs.InviteCount++;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    /// <param name="whileWanted">Of the panel, button or screen that asks: the sheet may be late, and must not open over something else.</param>
    public void ShareWithScreenShot(CancellationToken whileWanted = default)
    {
        Prepare(Path.Combine(App.Current.DataFolder, "screenshot.png"), WriteScreenshotAsync, whileWanted);
        SetInviterType();
    }

    /// <summary>Only the first share of a language's poster counts as an invitation.</summary>
    /// <inheritdoc cref="ShareWithScreenShot" path="/param"/>
    public void ShareWithPosterImage(CancellationToken whileWanted = default)
    {
        // PNG data, in spite of the name.
        string path = Path.Combine(App.Current.DataFolder, PosterImageName + ".jpg");
        if (File.Exists(path))
        {
            Prepare(path, _ => Task.FromResult(true), whileWanted);
        }
        else if (!_isPreparing)
        {
            Prepare(path, LoadAndApplyTextureAsync, whileWanted);
            SetInviterType();
        }
    }

    public void ReleaseSprite() => _spriteHandle?.Dispose();

    protected override void OnDestroyed() => ReleaseSprite();

    private static async Task<string> WriteInvitationAsync()
    {
        // Only after a change of account the code must be asked for. Until it has come, the account's id stands in, which helps no friend.
        Task<string> code = Callbacks.Answer<string>(PlayFabController.RefreshActiveInviteCode);
        await Task.WhenAny(code, Wait.RealSeconds(LongestWaitForCode));
        return LocalizationUtils.GetLocalizedStringWithParameters(
            LocalizeStringKey.Share.ShareMessage, PlayFabController.ActiveInviteCode, RemoteConfigController.Instance.ShareConfig.Link);
    }

    private static async Task<bool> WriteScreenshotAsync(string path)
    {
        await Wait.EndOfFrame();
        using SKImage screen = App.Current.TakePicture();
        return await TryWriteAsync(screen, path, "The screenshot cannot be written.");
    }

    private static async Task<bool> TryWriteAsync(SKImage picture, string path, string complaint)
    {
        try
        {
            await App.Current.RunInBackground(() =>
            {
                using SKPixmap pixels = picture.PeekPixels();
                using SKPixmap opaque = pixels.WithAlphaType(SKAlphaType.Opaque);
                using SKData png = opaque.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, zLibLevel: 3))
                    ?? throw new IOException("The picture cannot be encoded.");
                File.Delete(path);
                AtomicFile.Write(path, png.AsSpan());
            });
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            MyDebug.LogError($"{complaint} {e.Message}");
            return false;
        }
    }

    /// <summary>
    /// Writes the picture and shares it with the invitation, or the text alone if writing fails. A call during the writing, as from a
    /// double click, is ignored: both would write the same file.
    /// </summary>
    private void Prepare(string path, Func<string, Task<bool>> writePicture, CancellationToken whileWanted)
    {
        if (_isPreparing)
            return;

        _isPreparing = true;
        RunWhileAlive(async alive =>
        {
            try
            {
                bool isWritten = await writePicture(path).WaitAsync(alive);
                string text = await WriteInvitationAsync().WaitAsync(alive).WaitAsync(whileWanted);

                // Where the code was known already, there was nothing to wait for, and nothing has looked at the token.
                whileWanted.ThrowIfCancellationRequested();
                if (isWritten)
                    ShareImage(text, path);
                else
                    ShareText(text);
            }
            finally
            {
                _isPreparing = false;
            }
        });
    }

    private async Task<bool> LoadAndApplyTextureAsync(string path)
    {
        string key = PosterImageName;
        AssetHandle<SKImage> poster;
        try
        {
            poster = await App.Current.Assets.LoadAsync<SKImage>(key);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            MyDebug.LogError($"[AssetLoader] Failed to load sprite at address: {key}", "LoadAndApplyTexture");
            return false;
        }

        // The handle is stored only after the writing: a ReleaseSprite meanwhile would free the pixels that the encoder is reading.
        bool isWritten = await TryWriteAsync(poster.Value, path, "<><><> Can't load share image.");
        ReleaseSprite();
        _spriteHandle = poster;
        return isWritten;
    }

    private async Task OpenSheetAsync(string message, string? imagePath, CancellationToken alive)
    {
        if (await _uiManager.GetView(ViewNames.ShareSheet).WaitAsync(alive) is not { IsOpen: false } view)
            return;

        view.Object.Get<ShareSheet>().Fill(message, imagePath);
        await _uiManager.ShowPanel(ViewNames.ShareSheet, ShowOrder.OVERRIDE_CURRENT, onHidden: () =>
        {
            ReleaseSprite();
            SheetClosed?.Invoke();
        });
    }
}
