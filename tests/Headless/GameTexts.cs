namespace Quorvanta.Headless;

public static class GameTexts
{
    /// <summary>What the game says in its present language, so that a text can be reworded. Means the game that was used last.</summary>
    public static string Say(LocalizeKey key, params object[] values) => LocalizationUtils.GetLocalizedStringWithParameters(key, values);
}
