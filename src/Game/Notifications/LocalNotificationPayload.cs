using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Game.Notifications;

public static class LocalNotificationTypes
{
    public const string Letter = "Letter";
    public const string Coin = "Coin";
    public const string Reminder = "Reminder";
    public const string DailyChallenge = "DailyChallenge";
}

/// <summary>What a notification carries back to the game. The names and their order are the stored form.</summary>
/// <param name="ConfigIndex">Of its entry in the configuration's list.</param>
/// <param name="LetterCount">The letter notifications of its batch up to and including this one.</param>
public sealed partial record LocalNotificationPayload(
    string Id, string BatchId, string Type, int ConfigIndex = 0, int LetterCount = 0, int PrizeValue = 0, string? Message = "")
{
    /// <summary>Null for a text that is no payload.</summary>
    public static LocalNotificationPayload? Parse(string json)
    {
        try
        {
            return JsonSerializer.Deserialize(json, Serializer.Default.LocalNotificationPayload) is { } payload
                && !new[] { payload.Id, payload.BatchId, payload.Type }.Any(string.IsNullOrWhiteSpace) ? payload : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public string ToJson() => JsonSerializer.Serialize(this, Serializer.Default.LocalNotificationPayload);

    [JsonSerializable(typeof(LocalNotificationPayload))]
    private sealed partial class Serializer : JsonSerializerContext;
}
