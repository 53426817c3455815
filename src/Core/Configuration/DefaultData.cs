namespace Quorvanta.Core.Configuration;

/// <summary>What the game knows before any server has told it anything.</summary>
public static class DefaultData
{
    public const string DocumentPath = "configuration/default.json";

    public static string GetDefaultData() => App.Current.Assets.ReadText(DocumentPath);

    public static string GetDefaultLevelsInformation() => App.Current.Assets.ReadText("configuration/levels-information.json");

    public static string GetDefaultLanguage() => "Persian";
}
