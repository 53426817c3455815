using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Game.Challenge.Rules.Saving;

public static partial class PlayerPrefsMonthlyChallengeRepository
{
    /// <summary>Reads and normalises the saved record. Every call returns a new copy.</summary>
    public static MonthlyChallengeSaveData Load()
    {
        MonthlyChallengeSaveData data = Parse(Prefs.MonthlyChallengeSaveData) ?? new();
        data.Normalize();
        return data;
    }

    public static void Save(MonthlyChallengeSaveData data)
    {
        string text = JsonSerializer.Serialize(data, Json.Default.MonthlyChallengeSaveData);

        // Every visit to the home screen saves the record, mostly unchanged, so it is written only when it differs.
        if (text != Prefs.MonthlyChallengeSaveData)
            Prefs.MonthlyChallengeSaveData = text;
    }

    internal static void WarmUp() => JsonSerializer.Serialize(new(), Json.Default.MonthlyChallengeSaveData);

    private static MonthlyChallengeSaveData? Parse(string text)
    {
        try
        {
            return text == "" ? null : JsonSerializer.Deserialize(text, Json.Default.MonthlyChallengeSaveData);
        }
        catch (JsonException e)
        {
            MyDebug.LogWarning($"[MonthlyChallenge] Corrupt save data ignored: {e.Message}");
            Prefs.UnreadableMonthlyChallengeSaveData = text;
            return null;
        }
    }

    [JsonSerializable(typeof(MonthlyChallengeSaveData))]
    private sealed partial class Json : JsonSerializerContext;
}
