/*
 * Pairs table names with entry keys, so that features refer to a text by a compiler-checked
 * property instead of a repeated string. Each nested class covers one table, and its properties
 * build a LocalizeKey on every read without looking anything up. The caller hands that value to
 * LocalizationUtils, which finds the text for the locale in force at that moment, so a key
 * outlives a language switch while a fetched text does not. The strings have to match the entries
 * in content/texts; a mismatch compiles, and shows only when GetLocalizedString logs a warning and
 * returns the key.
 */
namespace Quorvanta.Core.Localization;

/// <summary>The texts that several features share or that code picks by state. A screen keeps its own static labels to itself.</summary>
public static class LocalizeStringKey
{
    /// <summary>
    /// Parts such as NETWORK or VIDEO belong to the key and do not name a second table. Written as
    /// one reference, SlowNetworkAlert is "ALERT/NETWORK/SLOW", the form that LocalizeKey.ToString
    /// gives and Parse takes.
    /// </summary>
    public static class Alert
    {
        /// <summary>
        /// The properties of this class take their table from this constant alone, so a new value
        /// moves them together. Being const, it can also be used in constant expressions, and an
        /// assembly compiled against it keeps the old value until it is rebuilt.
        /// </summary>
        public const string TableName = "ALERT";

        /// <summary>
        /// LocalizeKey is a record struct: two reads compare equal by table and key, and neither
        /// allocates an object.
        /// </summary>
        public static LocalizeKey LeaderboardCachedAlert => new(TableName, "LEADERBOARD/CACHED");
        public static LocalizeKey WeeklyLeaderboardUnavailableAlert => new(TableName, "LEADERBOARD/WEEKLY_UNAVAILABLE");
        public static LocalizeKey LeaderboardEmptyAlert => new(TableName, "LEADERBOARD/EMPTY");
        public static LocalizeKey ServerTimeOutAlert => new(TableName, "NETWORK/SERVER_TIMEOUT");
        public static LocalizeKey ServerUnAvailableAlert => new(TableName, "NETWORK/SERVER_UNAVAILABLE");
        public static LocalizeKey ServerMaintenanceAlert => new(TableName, "NETWORK/SERVER_MAINTENANCE");
        public static LocalizeKey UnavailableNetworkAlert => new(TableName, "NETWORK/UNAVAILABLE");
        public static LocalizeKey SlowNetworkAlert => new(TableName, "NETWORK/SLOW");
        public static LocalizeKey VpnRequiredAlert => new(TableName, "NETWORK/VPN_REQUIRED");
        public static LocalizeKey VpnOffAlert => new(TableName, "NETWORK/VPN_OFF");
        public static LocalizeKey VpnOnAlert => new(TableName, "NETWORK/VPN_ON");
        public static LocalizeKey VideoNotReadyAlert => new(TableName, "VIDEO/NOT_READY");
        public static LocalizeKey VideoUnavailableAlert => new(TableName, "VIDEO/UNAVAILABLE");
        public static LocalizeKey VideoNotCompleteAlert => new(TableName, "VIDEO/NOT_COMPLETE");
        public static LocalizeKey VideoLimitationAlert => new(TableName, "VIDEO/LIMITATION");
        /// <summary>
        /// GetLocalizedString returns the text unformatted, so a placeholder in it would be shown
        /// as "{0}". An entry that has one must go through GetLocalizedStringWithParameters.
        /// </summary>
        public static LocalizeKey VideoNextAvailableAlert => new(TableName, "VIDEO/NEXT_AVAILABLE_IN");
        public static LocalizeKey NameInvalidAlert => new(TableName, "NAME/INVALID");
        public static LocalizeKey NameLengthMinAlert => new(TableName, "NAME/LENGTH_MIN");
        public static LocalizeKey NameLengthMaxAlert => new(TableName, "NAME/LENGTH_MAX");
        public static LocalizeKey DataSaveFailedAlert => new(TableName, "DATA/SAVE_FAILED");
        public static LocalizeKey DataSaveSuccessfulAlert => new(TableName, "DATA/SAVE_SUCCESSFUL");
        public static LocalizeKey AccountSaveSuccessfulAlert => new(TableName, "ACCOUNT/SAVE_SUCCESSFUL");
        public static LocalizeKey AccountSignInFailedAlert => new(TableName, "ACCOUNT/SIGN_IN_FAILED");
        public static LocalizeKey AccountAlreadyRegisteredAlert => new(TableName, "ACCOUNT/ALREADY_REGISTERED");
        public static LocalizeKey AccountOtherIdentityAlert => new(TableName, "ACCOUNT/OTHER_IDENTITY");
        public static LocalizeKey AccountSignedOutAlert => new(TableName, "ACCOUNT/SIGNED_OUT");
        public static LocalizeKey FeedbackSuccessfulAlert => new(TableName, "FEEDBACK/SUCCESSFUL");
        public static LocalizeKey FeedbackFailedAlert => new(TableName, "FEEDBACK/FAILED");
        public static LocalizeKey FeedbackThanksAlert => new(TableName, "FEEDBACK/THANKS");
        public static LocalizeKey GeneralProblemAlert => new(TableName, "GENERAL/PROBLEM");
        public static LocalizeKey AddressCopiedAlert => new(TableName, "LINK/ADDRESS_COPIED");
        public static LocalizeKey InvalidInputAlert => new(TableName, "INPUT/INVALID");
        public static LocalizeKey ShopNotReadyAlert => new(TableName, "SHOP/NOT_READY");
        public static LocalizeKey ReferralCodeInvalidAlert => new(TableName, "REFERRAL/CODE_INVALID");
        public static LocalizeKey ReferralCodeSubmittedAlert => new(TableName, "REFERRAL/CODE_SUBMITTED");
        public static LocalizeKey ReferralSelfInviteAlert => new(TableName, "REFERRAL/SELF_INVITE");
        public static LocalizeKey ReferralHaveReferredAlert => new(TableName, "REFERRAL/HAVE_REFERRED");
        public static LocalizeKey DailyChallengeReachLevelAlert => new(TableName, "DAILYCHALLENGE/REACH_LEVEL");
        /// <summary>
        /// The key says OPEN where the property says UnlockLevel, so search the tables for the
        /// string and not for the name.
        /// </summary>
        public static LocalizeKey DailyChallengeUnlockLevelAlert => new(TableName, "DAILYCHALLENGE/OPEN");
        public static LocalizeKey DailyChallengeNotAvailableAlert => new(TableName, "DAILYCHALLENGE/NOT_AVAILABLE");
        public static LocalizeKey DailyChallengeTimeOutAlert => new(TableName, "DAILYCHALLENGE/TIMEOUT");
        public static LocalizeKey DailyChallengeCompleteAlert => new(TableName, "DAILYCHALLENGE/COMPLETE");
    }

    public static class Common
    {
        public const string TableName = "COMMON";

        /// <summary>
        /// If a level fills this text, its type matters. The int 1250 is grouped to "1,250" in
        /// English, whereas LevelName(1249) gives the string "1250", which Fill leaves as it is.
        /// </summary>
        public static LocalizeKey StartLevelButton => new(TableName, "LEVEL/FORMAT");
        public static LocalizeKey Free => new(TableName, "BUTTON/FREE");
        /// <summary>
        /// GetCurrency uses this for "IRT" and fills it with a price that is already a string, so
        /// the price is not grouped a second time. In Turkish, 25000 passes through
        /// AddDividerToNumber first and arrives as "25.000".
        /// </summary>
        public static LocalizeKey TomanDisplay => new(TableName, "CURRENCY/TOMAN/DISPLAY");
        /// <summary>
        /// Used when GetCurrency is called directly with "USD". FormatPriceWithCurrency answers
        /// that code itself, 4.5 becoming "$4.50" in English, and so does not read this entry.
        /// </summary>
        public static LocalizeKey DollarDisplay => new(TableName, "CURRENCY/USD/DISPLAY");
        /// <summary>
        /// FormatPriceWithCurrency bypasses this one too and writes the euro sign before the
        /// number. A code that GetCurrency does not list gives an empty string, so a new currency
        /// needs an entry here and a case there.
        /// </summary>
        public static LocalizeKey EuroDisplay => new(TableName, "CURRENCY/EUR/DISPLAY");
        /// <summary>
        /// The template sets the order on screen and the caller sets what each position means. A
        /// text "{0}/{1}" given 3 and 10 reads "3/10"; if one language's text asked for {2} as
        /// well, string.Format would throw a FormatException in that language.
        /// </summary>
        public static LocalizeKey ProgressFormat => new(TableName, "PROGRESS/FORMAT");
        /// <summary>
        /// Pass the amount as a number and it follows the language: 1250 is written "1,250" in
        /// English and "1.250" in Turkish.
        /// </summary>
        public static LocalizeKey CoinDisplay => new(TableName, "COIN/DISPLAY");
        /// <summary>
        /// Fill turns numbers into strings before string.Format sees them, so a placeholder such as
        /// {0:00} pads nothing and 5 stays "5". A caller that wants "05" has to pass that string.
        /// </summary>
        public static LocalizeKey TimeFormatDayHour => new(TableName, "TIME_FORMAT/DAY_HOUR");
        public static LocalizeKey TimeFormatDayHourSecond => new(TableName, "TIME_FORMAT/DAY_HOUR_SECOND");
        public static LocalizeKey TimeFormatHourMinute => new(TableName, "TIME_FORMAT/HOUR_MINUTE");
        public static LocalizeKey TimeFormatMinuteSecond => new(TableName, "TIME_FORMAT/MINUTE_SECOND");
        public static LocalizeKey ClaimReward => new(TableName, "BUTTON/CLAIM_REWARD");
        public static LocalizeKey Exit => new(TableName, "BUTTON/EXIT");
        public static LocalizeKey Continue => new(TableName, "BUTTON/CONTINUE");
        /// <summary>
        /// The message for a failed start does not use this entry. It takes its button text from
        /// Locale.RetryMessage, so a wording meant for both has to be changed in both places.
        /// </summary>
        public static LocalizeKey TryAgain => new(TableName, "BUTTON/TRYAGAIN");
        public static LocalizeKey Later => new(TableName, "BUTTON/LATER");
        public static LocalizeKey Confirm => new(TableName, "BUTTON/CONFIRM");
        public static LocalizeKey Cancel => new(TableName, "BUTTON/CANCEL");
        public static LocalizeKey Update => new(TableName, "BUTTON/UPDATE");
        public static LocalizeKey Ok => new(TableName, "BUTTON/OK");
        public static LocalizeKey Day => new(TableName, "DAY/NAME");
        public static LocalizeKey Hour => new(TableName, "HOUR/NAME");
        public static LocalizeKey Minute => new(TableName, "MINUTE/NAME");
        public static LocalizeKey Hard => new(TableName, "DIFFICULTY/HARD");
        public static LocalizeKey VeryHard => new(TableName, "DIFFICULTY/VERYHARD");
        public static LocalizeKey SuperHard => new(TableName, "DIFFICULTY/SUPERHARD");
    }

    public static class Gameplay
    {
        public const string TableName = "GAMEPLAY";

        /// <summary>
        /// The leading zero is part of the key. A key put together from the number 1 must read
        /// "COMPLIMENT/01", since "COMPLIMENT/1" is a different string.
        /// </summary>
        public static LocalizeKey Compliment01 => new(TableName, "COMPLIMENT/01");
        public static LocalizeKey Compliment02 => new(TableName, "COMPLIMENT/02");
        public static LocalizeKey Compliment03 => new(TableName, "COMPLIMENT/03");
        public static LocalizeKey Compliment04 => new(TableName, "COMPLIMENT/04");
        public static LocalizeKey Compliment05 => new(TableName, "COMPLIMENT/05");
        public static LocalizeKey EndingTitle => new(TableName, "ENDING/TITLE");
        public static LocalizeKey WordLimitInfo => new(TableName, "TOAST/WORDCOUNT_INFO");
        public static LocalizeKey ExistWord => new(TableName, "TOAST/BONUS_ALREADY_FOUND");
    }

    /// <summary>
    /// It holds the table name only. Code that wants an entry adds the key itself, as in new
    /// LocalizeKey(LiveOps.TableName, key), or takes a whole "LIVEOPS/..." reference, which the
    /// implicit conversion parses.
    /// </summary>
    public static class LiveOps
    {
        public const string TableName = "LIVEOPS";
    }

    /// <summary>
    /// Several features share this table, and the first part of the key keeps them apart. Without
    /// it, endings such as TITLE, DESC or COMPLETED could collide between, say, the chapter and the
    /// reward texts.
    /// </summary>
    public static class Menu
    {
        public const string TableName = "MENU";

        public static LocalizeKey BadgeDiscount => new(TableName, "SHOP/BADGE/DISCOUNT");
        public static LocalizeKey BadgeBonus => new(TableName, "SHOP/BADGE/BONUS");
        public static LocalizeKey TimeUpTitle => new(TableName, "DAILYCHALLENGE/TIMEUP/TITLE");
        public static LocalizeKey TimeUpDescription => new(TableName, "DAILYCHALLENGE/TIMEUP/DESC");
        public static LocalizeKey DailyChallengeLeaveNotCompletedDescription => new(TableName, "DAILYCHALLENGE//LEAVE_NOT_COMPLETED/DESC");
        public static LocalizeKey DailyChallengeLeaveCompletedDescription => new(TableName, "DAILYCHALLENGE//LEAVE_COMPLETED/DESC");
        public static LocalizeKey StreakDefaultDescription => new(TableName, "DAILYCHALLENGE/STREAK/DESC_DEFAULT");
        public static LocalizeKey StreakClaimedDescription => new(TableName, "DAILYCHALLENGE/STREAK/DESC_CLAIMED");
        public static LocalizeKey StreakSaveButtonText => new(TableName, "DAILYCHALLENGE/FREEZE_STREAK/BUTTON_SAVE");
        /// <summary>
        /// Each state has a whole text of its own, so a translation can phrase each one freely. The
        /// choice between default, pending and claimed is the caller's.
        /// </summary>
        public static LocalizeKey TodayRewardDefaultTitle => new(TableName, "DAILYCHALLENGE/TODAY/REWARD_TITLE_DEFAULT");
        public static LocalizeKey TodayRewardPendingTitle => new(TableName, "DAILYCHALLENGE/TODAY/REWARD_TITLE_PENDING");
        public static LocalizeKey TodayRewardClaimedTitle => new(TableName, "DAILYCHALLENGE/TODAY/REWARD_TITLE_CLAIMED");
        public static LocalizeKey DailyChallengeCompletedStatus => new(TableName, "DAILYCHALLENGE/ENDING/STATUS_COMPLETED");
        public static LocalizeKey DailyChallengeNotCompletedStatus => new(TableName, "DAILYCHALLENGE/ENDING/STATUS_NOT_COMPLETED");
        public static LocalizeKey DailyChallengeCompletedSubtitle => new(TableName, "DAILYCHALLENGE/ENDING/SUBTITLE_COMPLETED");
        /// <summary>
        /// SUBTITLE stands before the state here, while the completed counterpart is
        /// ENDING/SUBTITLE_COMPLETED. Neither key can be derived from the other by swapping the
        /// state.
        /// </summary>
        public static LocalizeKey DailyChallengeNotCompletedSubtitle => new(TableName, "DAILYCHALLENGE/SUBTITLE/NOT_COMPLETED");
        public static LocalizeKey SeasonTitle => new(TableName, "CHAPTER/SEASON/TITLE");
        public static LocalizeKey LastChapterCard => new(TableName, "CHAPTER/SEASON/LAST");
        public static LocalizeKey CardTitle => new(TableName, "CHAPTER/CARD/TITLE");
        public static LocalizeKey LevelRange => new(TableName, "CHAPTER/INFO/LEVEL_RANGE");
        public static LocalizeKey RetryButton => new(TableName, "DAILYCHALLENGE/BUTTON/RETRY");
        public static LocalizeKey RetryFreeButton => new(TableName, "DAILYCHALLENGE/BUTTON/RETRY_FREE");
        public static LocalizeKey DailyChallengeWinTitle => new(TableName, "DAILYCHALLENGE/ENDING/WIN_TITLE");
        public static LocalizeKey DailyChallengeLoseTitle => new(TableName, "DAILYCHALLENGE/ENDING/LOSE_TITLE");
        public static LocalizeKey DailyChallengeStarsTitle => new(TableName, "DAILYCHALLENGE/ENDING/STARS_TITLE");
        public static LocalizeKey MonthlyMilestoneTitle => new(TableName, "DAILYCHALLENGE/MILESTONE/TITLE");
        public static LocalizeKey MonthlyMilestoneSubtitle => new(TableName, "DAILYCHALLENGE/MILESTONE/SUBTITLE");
        public static LocalizeKey MonthlyChallengeStartFree => new(TableName, "MONTHLYCHALLENGE/BUTTON/START_FREE");
        public static LocalizeKey MonthlyChallengeRetryPaid => new(TableName, "MONTHLYCHALLENGE/BUTTON/RETRY_PAID");
        /// <summary>
        /// No method here maps a state to these four keys. A further state needs an entry, a
        /// property and a branch in the code that chooses.
        /// </summary>
        public static LocalizeKey MonthlyChallengeLocked => new(TableName, "MONTHLYCHALLENGE/STATE/LOCKED");
        public static LocalizeKey MonthlyChallengeCompleted => new(TableName, "MONTHLYCHALLENGE/STATE/COMPLETED");
        public static LocalizeKey MonthlyChallengeLost => new(TableName, "MONTHLYCHALLENGE/STATE/LOST");
        public static LocalizeKey MonthlyChallengeInProgress => new(TableName, "MONTHLYCHALLENGE/STATE/IN_PROGRESS");
        public static LocalizeKey CompleteSeasonTitle => new(TableName, "REWARD/COMPLETE_SEASON/TITLE");
        public static LocalizeKey CompleteSeasonSubtitle => new(TableName, "REWARD/COMPLETE_SEASON/SUBTITLE");
        public static LocalizeKey CompleteStreakTitle => new(TableName, "REWARD/COMPLETE_STREAK/TITLE");
        public static LocalizeKey CompleteStreakSubtitle => new(TableName, "REWARD/COMPLETE_STREAK/SUBTITLE");
        public static LocalizeKey WeeklyTopTitle => new(TableName, "REWARD/LEADERBOARD_WEEKLY/TITLE");
        public static LocalizeKey WeeklyTopSubtitle => new(TableName, "REWARD/LEADERBOARD_WEEKLY/SUBTITLE");
        public static LocalizeKey DailyTopTitle => new(TableName, "REWARD/LEADERBOARD_DAILY/TITLE");
        public static LocalizeKey DailyTopSubtitle => new(TableName, "REWARD/LEADERBOARD_DAILY/SUBTITLE");
    }

    /// <summary>
    /// Title and description are looked up separately. If only the description of the delete prompt
    /// were missing, its title would still be translated and the player would read
    /// "CONFIRM/DELETE/DESC" with it.
    /// </summary>
    public static class Message
    {
        public const string TableName = "MESSAGE";

        public static LocalizeKey ConfirmExitGameTitle => new(TableName, "CONFIRM/EXIT_GAME/TITLE");
        public static LocalizeKey ConfirmExitGameDescription => new(TableName, "CONFIRM/EXIT_GAME/DESC");
        public static LocalizeKey ConfirmDeleteTitle => new(TableName, "CONFIRM/DELETE/TITLE");
        public static LocalizeKey ConfirmDeleteDescription => new(TableName, "CONFIRM/DELETE/DESC");
        public static LocalizeKey ConfirmRestoreTitle => new(TableName, "CONFIRM/RESTORE/TITLE");
        public static LocalizeKey ConfirmRestoreDescription => new(TableName, "CONFIRM/RESTORE/DESC");
        public static LocalizeKey AppUpdateRequiredTitle => new(TableName, "APP/UPDATE_REQUIRED/TITLE");
        public static LocalizeKey AppUpdateRequiredDescription => new(TableName, "APP/UPDATE_REQUIRED/DESC");
        public static LocalizeKey AppUpdateSuccessfulTitle => new(TableName, "APP/UPDATE_SUCCESSFUL/TITLE");
        public static LocalizeKey AppUpdateSuccessfulDescription => new(TableName, "APP/UPDATE_SUCCESSFUL/DESC");
        public static LocalizeKey ReferralFriendRewardTitle => new(TableName, "REFERRAL/FRIENDREWARD/TITLE");
        public static LocalizeKey ReferralFriendRewardDescription => new(TableName, "REFERRAL/FRIENDREWARD/DESC");
        public static LocalizeKey RatingSuccessTitle => new(TableName, "RATING/SUCCESS/TITLE");
        public static LocalizeKey RatingSuccessDescription => new(TableName, "RATING/SUCCESS/DESC");
        public static LocalizeKey RewardTitle => new(TableName, "REWARD/TITLE");
        public static LocalizeKey RewardDescription => new(TableName, "REWARD/DESC");
        /// <summary>
        /// One title and one button go with two descriptions. The variant is in the middle part of
        /// the key, ERROR_GAMEPLAY or ERROR_DAILYCHALLENGE, and no property offers a plain
        /// LEVEL/ERROR/DESC to fall back on.
        /// </summary>
        public static LocalizeKey LevelErrorTitle => new(TableName, "LEVEL/ERROR/TITLE");
        public static LocalizeKey LevelErrorButton => new(TableName, "LEVEL/ERROR/BUTTON");
        public static LocalizeKey LevelErrorGameplayDescription => new(TableName, "LEVEL/ERROR_GAMEPLAY/DESC");
        public static LocalizeKey LevelErrorDailyChallengeDescription => new(TableName, "LEVEL/ERROR_DAILYCHALLENGE/DESC");
    }

    /// <summary>
    /// The table is NOTIF and the message keys end in BODY, although the names say Notification and
    /// Message; written out, UpdateNotificationMessage is "NOTIF/UPDATE/BODY". A lookup returns a
    /// plain string, so a text fetched before a language switch keeps the former language.
    /// </summary>
    public static class Notification
    {
        public const string TableName = "NOTIF";

        public static LocalizeKey FirstRevealLetterTitle => new(TableName, "HINT/REVEAL_LETTER_1/TITLE");
        public static LocalizeKey FirstRevealLetterMessage => new(TableName, "HINT/REVEAL_LETTER_1/BODY");
        public static LocalizeKey SecondRevealLetterTitle => new(TableName, "HINT/REVEAL_LETTER_2/TITLE");
        public static LocalizeKey SecondRevealLetterMessage => new(TableName, "HINT/REVEAL_LETTER_2/BODY");
        public static LocalizeKey DailyChallengeNotificationTitle => new(TableName, "DAILYCHALLENGE/TITLE");
        public static LocalizeKey DailyChallengeNotificationMessage => new(TableName, "DAILYCHALLENGE/BODY");
        public static LocalizeKey WeekendNotificationTitle => new(TableName, "WEEKEND/TITLE");
        public static LocalizeKey WeekendNotificationMessage => new(TableName, "WEEKEND/BODY");
        public static LocalizeKey UpdateNotificationTitle => new(TableName, "UPDATE/TITLE");
        public static LocalizeKey UpdateNotificationMessage => new(TableName, "UPDATE/BODY");
        public static LocalizeKey YaldaNotificationTitle => new(TableName, "YALDA/TITLE");
        public static LocalizeKey YaldaNotificationMessage => new(TableName, "YALDA/BODY");
        public static LocalizeKey NowruzNotificationTitle => new(TableName, "NOWRUZ/TITLE");
        public static LocalizeKey NowruzNotificationMessage => new(TableName, "NOWRUZ/BODY");
    }

    public static class Popup
    {
        public const string TableName = "POPUP";

        public static LocalizeKey GoogleSignIn => new(TableName, "SAVE/GOOGLE");
        public static LocalizeKey GameCenterSignIn => new(TableName, "SAVE/GAME_CENTER");
        public static LocalizeKey SaveCompletedDescription => new(TableName, "SAVE/DESC_SAVED");
        public static LocalizeKey SignOut => new(TableName, "SAVE/SIGN_OUT");
        public static LocalizeKey SignOutDescription => new(TableName, "SAVE/SIGN_OUT_DESC");
        public static LocalizeKey PlayerCodeLabel => new(TableName, "PROFILE/PLAYER/CODE");
        public static LocalizeKey FreeCoinInviteButton => new(TableName, "FREECOINS/BUTTON/INVITE");
        public static LocalizeKey FreeCoinInstagramButton => new(TableName, "FREECOINS/BUTTON/INSTAGRAM");
        public static LocalizeKey FreeCoinWatchAdButton => new(TableName, "FREECOINS/BUTTON/WATCHAD");
        public static LocalizeKey InviteFriendPopupDescription => new(TableName, "INVITE/DESC");
        /// <summary>
        /// Pass the version as a string. As a double, 1.10 would count as a number and be written
        /// "1.1" in English and "1,1" in Turkish.
        /// </summary>
        public static LocalizeKey Version => new(TableName, "SETTINGS/VERSION");
    }

    /// <summary>
    /// SHARE is both the table and the first part of the key, so the full reference is
    /// "SHARE/SHARE/MESSAGE". The shorter "SHARE/MESSAGE" would parse to the key "MESSAGE", which
    /// is a different key.
    /// </summary>
    public static class Share
    {
        public const string TableName = "SHARE";

        public static LocalizeKey ShareMessage => new(TableName, "SHARE/MESSAGE");
    }

    /// <summary>
    /// MENU is here a prefix inside the TUTORIAL table; it has no link to the table of the Menu
    /// class.
    /// </summary>
    public static class Tutorial
    {
        public const string TableName = "TUTORIAL";

        public static LocalizeKey HomeDailyChallengeTutorial => new(TableName, "MENU/DAILYCHALLENGE");
        public static LocalizeKey HomeProfileButtonTutorial => new(TableName, "MENU/PROFILE");
        public static LocalizeKey UnlockLetterButtonDescription => new(TableName, "UNLOCKLETTER_BUTTON/DESC");
        public static LocalizeKey ExtraWordButtonDescription => new(TableName, "EXTRAWORD_BUTTON/DESC");
        public static LocalizeKey ExtraWordToastDescription => new(TableName, "EXTRAWORD_TOAST/DESC");
    }

    /// <summary>
    /// Video is a key without a slash. As a reference it needs its table in front, "Unused/Video",
    /// because Parse gives a bare "Video" an empty table name.
    /// </summary>
    public static class Unused
    {
        public const string TableName = "Unused";

        public static LocalizeKey DailyChallengeReward => new(TableName, "Daily challenge");
        public static LocalizeKey WeeklyLeaderboardReward => new(TableName, "WeeklyLeaderboard");
        public static LocalizeKey VideoReward => new(TableName, "Video");
        public static LocalizeKey RateReward => new(TableName, "RATE/REWARD/DESC");
    }
}
