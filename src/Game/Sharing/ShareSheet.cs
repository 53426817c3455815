/*
 * Shows a message with an optional PNG, and lets the player copy either or save the picture. Fill
 * must run before the view is shown: it stores the message and path and builds the lines of text,
 * and OnEnabled then has LoadPictureAsync read that path in the background. Copying and saving the
 * picture use the bytes in _png, so they do nothing until the loading is done. OnDisabled drops
 * the picture, its bytes and the save task, while the message and path stay until the next Fill.
 */
using Quorvanta.Engine.Storage;
using SkiaSharp;

namespace Quorvanta.Game.Sharing;

/// <summary>The view "ShareSheet": a desktop has no sheet of the system's, so this shows the message and ways to carry it off.</summary>
public sealed class ShareSheet : Component
{
    private const float BubbleWidth = 780;
    private const float PictureHeight = 620;
    /// <summary>
    /// Two buttons of this width leave 780 - 2 * 378 = 24 of the row, which Build passes to AddRow.
    /// </summary>
    private const float TwinWidth = 378;

    private IUiManager _uiManager = null!;
    private Image _preview = null!;
    private SceneObject _bubble = null!;
    private SceneObject _pictureButtons = null!;
    private string _message = "";
    private string? _imagePath;
    /// <summary>
    /// The file's bytes as read, kept beside the decoded preview so that copying and saving need no
    /// new encoding. Null until loaded and again after closing.
    /// </summary>
    private byte[]? _png;
    /// <summary>
    /// The save begun during this showing, whose result is the file's name. Later clicks await the
    /// same task instead of writing a second file.
    /// </summary>
    private Task<string>? _saved;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    /// <param name="imagePath">A PNG, whatever its name says; null for a text alone.</param>
    public void Fill(string message, string? imagePath)
    {
        (_message, _imagePath) = (message, imagePath);
        // Set in both directions, because an earlier text-only share or a failed load may have
        // left these parts hidden.
        ShowPictureParts(imagePath is not null);

        // As in a messenger, each line runs in its own direction: the link is Latin in any language.
        foreach (Text old in _bubble.FindInChildren<Text>(includeInactive: true).ToArray())
            old.Object.Destroy();
        foreach (string line in message.Split('\n'))
        {
            Text text = _bubble.AddParagraph("Line", null);
            (text.Value, text.IsForeign, text.Size, text.Color) = (line, true, Tokens.Type.Label.Size, Tokens.Color.Ink);
        }
    }

    protected override void Build()
    {
        Panel panel = Object.AddPanel("SHARE/SHEET/TITLE");
        Object.Get<UiPanel>().IgnoreDoubleClickWhenShowing();
        _bubble = panel.Content.AddInset("Bubble", BubbleWidth, PictureHeight);
        _bubble.Add(new VerticalLayout
        {
            Padding = new Padding(Tokens.Space.M, Tokens.Space.M, Tokens.Space.M, Tokens.Space.M),
            Spacing = Tokens.Space.S,
            FitsHeight = true,
            FillsAcross = true,
            UsesPreferredSizes = true,
        });
        _preview = _bubble.AddChild("Picture").Sized(BubbleWidth, PictureHeight).Add(new Image { BakesAhead = true });

        panel.Content.AddButton("CopyText", "SHARE/SHEET/COPY_TEXT", ButtonLook.Primary, Icons.Copy, onTapped: CopyText)
            .Sized(BubbleWidth, Tokens.Size.ButtonHeight);
        _pictureButtons = panel.Content.AddRow("PictureButtons", Tokens.Size.ButtonSmallHeight, BubbleWidth - 2 * TwinWidth);
        AddTwin("CopyPicture", "SHARE/SHEET/COPY_PICTURE", CopyPicture);
        AddTwin("SavePicture", "SHARE/SHEET/SAVE_PICTURE", () => RunWhileAlive(SavePictureAsync));
    }

    protected override void OnEnabled() => RunWhileEnabled(LoadPictureAsync);

    protected override void OnDisabled()
    {
        // The picture is taken off the preview before it is disposed, so the preview is not left
        // holding freed pixels.
        SKImage? shown = _preview.Picture;
        (_preview.Picture, _png, _saved) = (null, null, null);
        shown?.Dispose();
    }

    /// <summary>
    /// Runs in the background. A file that does not decode is turned into an IOException, so
    /// LoadPictureAsync handles it just like one that cannot be read.
    /// </summary>
    private static (byte[] Png, SKImage Picture) Read(string path)
    {
        byte[] png = File.ReadAllBytes(path);
        return (png, ForeignPicture.Decode(png) ?? throw new IOException($"{path} is no picture."));
    }

    /// <summary>Saves the picture under a name that no file in the folder has yet, and returns that name.</summary>
    private static string Save(byte[] png, string folder, DateTimeOffset now)
    {
        string stem = $"Quorvanta-{now:yyyy-MM-dd}";
        // Candidates are made one at a time until one is free: if the plain name and the one
        // ending in -2 exist, number reaches 3 and the name ends in -3.png.
        string name = Enumerable.Range(1, int.MaxValue).Select(number => number == 1 ? $"{stem}.png" : $"{stem}-{number}.png")
            .First(candidate => !Path.Exists(Path.Combine(folder, candidate)));
        AtomicFile.Write(Path.Combine(folder, name), png);
        return name;
    }

    private void AddTwin(string name, LocalizeKey label, Action onTapped) =>
        _pictureButtons.AddButton(name, label, ButtonLook.Season, onTapped: onTapped).Sized(TwinWidth, Tokens.Size.ButtonSmallHeight);

    private void ShowPictureParts(bool hasPicture)
    {
        _preview.Object.SetActive(hasPicture);
        _pictureButtons.SetActive(hasPicture);
    }

    private async Task LoadPictureAsync(CancellationToken closed)
    {
        if (_imagePath is not { } path)
            return;

        try
        {
            (byte[] png, SKImage picture) = await App.Current.RunInBackground(() => Read(path));
            // The view may have closed during the reading. OnDisabled has then already done its
            // clearing, so a picture stored now would outlive the showing; it is disposed here
            // instead.
            if (closed.IsCancellationRequested)
                picture.Dispose();
            else
                (_png, _preview.Picture) = (png, picture);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            MyDebug.LogError($"The picture to share cannot be read. {e.Message}");
            // Without the picture the sheet still serves for the text. A load whose showing has
            // ended must not hide parts that a newer Fill has switched on.
            if (!closed.IsCancellationRequested)
                ShowPictureParts(false);
        }
    }

    private void CopyText()
    {
        App.Current.Platform.ClipboardText = _message;
        Confirm("SHARE/SHEET/TEXT_COPIED");
    }

    private void CopyPicture()
    {
        if (_png is null)
            return;
        if (App.Current.Platform.CopyPicture(_png))
            Confirm("SHARE/SHEET/PICTURE_COPIED");
        else
            _uiManager.Complain("SHARE/SHEET/COPY_FAILED");
    }

    private async Task SavePictureAsync(CancellationToken alive)
    {
        if (_png is not { } png)
            return;

        // Once for each showing, however often the button is clicked.
        App app = App.Current;
        DateTimeOffset now = app.Clock.GetLocalNow();
        _saved ??= app.RunInBackground(() => Save(png, app.Platform.PicturesFolder, now));
        try
        {
            // Cancelling alive ends only this wait; a write that has begun goes on in the
            // background.
            Confirm("SHARE/SHEET/PICTURE_SAVED", await _saved.WaitAsync(alive));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Forgetting the failed task lets the next click try again; otherwise the assignment
            // above would keep returning the same failure.
            _saved = null;
            MyDebug.LogError($"The picture cannot be saved. {e.Message}");
            _uiManager.Complain("SHARE/SHEET/SAVE_FAILED");
        }
    }

    // The toast is marked as foreign text, so that a file's name keeps its Latin digits.
    private void Confirm(LocalizeKey notice, params object[] parameters) =>
        _uiManager.ShowAlertToast(LocalizationUtils.GetLocalizedStringWithParameters(notice, parameters), isForeign: true).Forget();
}
