namespace Quorvanta.Shell.Look;

/// <summary>Chooses the season that the game wears: the one that the configuration forces, or else that of the local date.</summary>
public static class ThemeHandler
{
    /// <summary>Chosen anew at every read, so that a new date or configuration shows on the next screen.</summary>
    public static ThemeData CurrentTheme => new(FindCorrectTheme());

    /// <summary>The current season's colours and pictures.</summary>
    public static SeasonTokens Season => Tokens.Of(FindCorrectTheme());

    public static ThemeType FindCorrectTheme() =>
        RemoteConfigController.Instance.ThemeConfig is { IsSpecialEvent: true } config
            ? GetThemeBySpecialEvent(config.SpecialEvent)
            : GetThemeByTime();

    private static ThemeType GetThemeBySpecialEvent(string specialEvent) => specialEvent switch
    {
        "Spring" => ThemeType.Spring,
        "Summer" => ThemeType.Summer,
        "Fall" => ThemeType.Fall,
        "Winter" => ThemeType.Winter,
        _ => GetThemeByTime(),
    };

    private static ThemeType GetThemeByTime()
    {
        DateTime today = TimeController.GetCurrentTime(DateTimeKind.Local);
        return (today.Month, today.Day) switch
        {
            ( < 3, _) or (3, < 20) => ThemeType.Winter,
            ( < 6, _) or (6, < 20) => ThemeType.Spring,
            ( < 9, _) or (9, < 23) => ThemeType.Summer,
            ( < 12, _) or (12, < 21) => ThemeType.Fall,
            _ => ThemeType.Winter,
        };
    }
}
