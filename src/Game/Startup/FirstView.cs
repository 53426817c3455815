using Quorvanta.Game.Notifications;

namespace Quorvanta.Game.Startup;

/// <summary>Where the player lands after the splash: at which level, and on which screen.</summary>
internal static class FirstView
{
    /// <summary>
    /// The play screen when a notification has revealed a letter, or for a newcomer who has just chosen a
    /// language; otherwise the home screen.
    /// </summary>
    public static string Name =>
        NotificationController.Instance.HasUnlockedLetter || (Prefs.FirstAskLanguage && !Prefs.IsPlayedGame())
            ? ViewNames.Main
            : ViewNames.Home;

    /// <summary>False when no level can be played.</summary>
    public static bool TryChooseLevel()
    {
        int requested = NotificationController.Instance.HasUnlockedLetter ? Prefs.UnlockedLevel : Prefs.GetStartupRequestedMainLevel();
        if (!LevelsManager.Instance.TryGetPlayableMainLevelIndex(requested, out int playable))
            return false;

        if (playable == requested)
        {
            if (Prefs.PendingMainLevel >= 0 || Prefs.LastPlayedLevel != playable)
                Prefs.LastPlayedLevel = playable;
            Prefs.PendingMainLevel = -1;
        }
        else
        {
            Prefs.PreservePendingMainLevel(requested);
            MyDebug.LogWarning($"Requested main level {requested} is not bundled locally yet. "
                + $"Using temporary playable level {playable} without overwriting player progress.");
        }

        GameState.CurrentLevel = playable;
        return true;
    }
}
