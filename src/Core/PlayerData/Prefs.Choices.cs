/*
 * Keeps the player's switches and the marks of what was shown in the encrypted store. A getter
 * reads the store anew and a setter writes straight to it, so no copy in memory can go stale. The
 * keys are plain strings, not the OwnKey of an account's progress, so these values stay the same
 * when another account's progress is shown.
 */
namespace Quorvanta.Core.PlayerData;

// The player's switches, and what they have been shown once.
public static partial class Prefs
{
    /// <summary>The language to start in; empty until one was set.</summary>
    public static string Language
    {
        get => Encrypted.GetString("language");
        set => Encrypted.SetString("language", value);
    }

    /// <summary>
    /// Reads true while nothing is stored, so music, like sound and haptics below, is on until a
    /// false is written.
    /// </summary>
    public static bool IsMusicOn
    {
        get => Encrypted.GetBool("music_enabled", true);
        set => Encrypted.SetBool("music_enabled", value);
    }

    public static bool IsSoundOn
    {
        get => Encrypted.GetBool("sound_enabled", true);
        set => Encrypted.SetBool("sound_enabled", value);
    }

    public static bool IsHapticOn
    {
        get => Encrypted.GetBool("haptic_enabled", true);
        set => Encrypted.SetBool("haptic_enabled", value);
    }

    /// <summary>
    /// Stored apart from IsDeveloper and true by default, so it can read true while IsDeveloper is
    /// false.
    /// </summary>
    public static bool IsSpinnerInDevModeOn
    {
        get => Encrypted.GetBool("IsSpinnerInDevModeOn", true);
        set => Encrypted.SetBool("IsSpinnerInDevModeOn", value);
    }

    public static bool IsDeveloper
    {
        get => Encrypted.GetBool("IsDeveloper");
        set => Encrypted.SetBool("IsDeveloper", value);
    }

    public static bool VerboseLog
    {
        get => Encrypted.GetBool("VerboseLog");
        set => Encrypted.SetBool("VerboseLog", value);
    }

    public static bool FirstAskLanguage
    {
        get => Encrypted.GetBool("FirstAskLanguage");
        set => Encrypted.SetBool("FirstAskLanguage", value);
    }

    /// <summary>
    /// A tutorial counts as unseen until true is stored; writing false makes it unseen again.
    /// </summary>
    public static bool SeenRewardAdHintTutorial
    {
        get => Encrypted.GetBool("SeenRewardAdHintTutorial");
        set => Encrypted.SetBool("SeenRewardAdHintTutorial", value);
    }

    public static bool SeenHomeDailyChallengeTutorial
    {
        get => Encrypted.GetBool("SeenHomeDailyChallengeTutorial");
        set => Encrypted.SetBool("SeenHomeDailyChallengeTutorial", value);
    }

    public static bool SeenHomeProfileButtonTutorial
    {
        get => Encrypted.GetBool("SeenHomeProfileButtonTutorial");
        set => Encrypted.SetBool("SeenHomeProfileButtonTutorial", value);
    }

    public static bool SeenDailyChallengeGameplayTutorial
    {
        get => Encrypted.GetBool("SeenDailyChallengeGameplayTutorial");
        set => Encrypted.SetBool("SeenDailyChallengeGameplayTutorial", value);
    }

    public static bool SeenDailyChallengeStreakTutorial
    {
        get => Encrypted.GetBool("SeenDailyChallengeStreakTutorial");
        set => Encrypted.SetBool("SeenDailyChallengeStreakTutorial", value);
    }

    public static bool SeenWeeklyLeaderboardTutorial
    {
        get => Encrypted.GetBool("SeenWeeklyLeaderboardTutorial");
        set => Encrypted.SetBool("SeenWeeklyLeaderboardTutorial", value);
    }

    public static bool SeenReferralCodePopup
    {
        get => Encrypted.GetBool("SeenReferralCodePopup");
        set => Encrypted.SetBool("SeenReferralCodePopup", value);
    }

    /// <summary>
    /// The name becomes part of the stored key: "Shop" is kept under "SeenTutorial_Shop". Renaming
    /// a tutorial therefore makes it unseen. The properties above have keys of their own, which
    /// this does not reach.
    /// </summary>
    public static bool GetSeenTutorial(string tutorial) => Encrypted.GetBool($"SeenTutorial_{tutorial}");

    public static void SetSeenTutorial(string tutorial) => Encrypted.SetBool($"SeenTutorial_{tutorial}", true);
}
