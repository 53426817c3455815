namespace Quorvanta.Core.PlayerData;

/// <summary>Where the player's comments and suggestions go. No screen takes suggestions yet, so their addresses are not set.</summary>
public sealed class LevelDesignerController
{
    public static LevelDesignerController Instance => App.Shared<LevelDesignerController>();

    public string CommentURL { get; } = App.Current.Settings.Get("Feedback.CommentUrl");

    public string WordSuggestURL { get; } = App.Current.Settings.Get("Feedback.WordSuggestUrl");

    public string LevelSuggestURL { get; } = App.Current.Settings.Get("Feedback.LevelSuggestUrl");
}
