/*
 * Turns the string pairs of a push message into a typed prompt, or refuses them whole. TryCreate
 * matches the status and the texts it needs in one switch, so a half-filled model never leaves it.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Shell;

/// <summary>The prompt that a push message asks for.</summary>
public sealed record PushNotificationFlowModel(
    PushNotificationType Type, string Message, string Title = "", string ButtonText = "", string Link = "", int PrizeValue = 0)
{
    /// <summary>
    /// Null data, an unknown status or a missing required text gives false and a null model.
    /// </summary>
    public static bool TryCreate(IReadOnlyDictionary<string, string>? data, [NotNullWhen(true)] out PushNotificationFlowModel? model)
    {
        // A blank value counts as missing; others are passed on untrimmed.
        string? Read(string key) => data?.GetValueOrDefault(key) is { } value && !string.IsNullOrWhiteSpace(value) ? value : null;

        // Status is matched case-sensitively. "Prize" with PrizeValue "50" gives 50; "0" or "abc"
        // falls through to null.
        model = (Read("Status"), Read("Message"), Read("Title"), Read("ButtonText")) switch
        {
            ("Prize", { } message, _, _) when int.TryParse(Read("PrizeValue"), out int prize) && prize > 0 =>
                new(PushNotificationType.Prize, message, PrizeValue: prize),
            ("OpenURL", { } message, { } title, { } button) when Read("Link") is { } link =>
                new(PushNotificationType.OpenUrl, message, title, button, link),
            ("Invite", { } message, { } title, { } button) =>
                new(PushNotificationType.Invite, message, title, button),
            _ => null,
        };
        return model is not null;
    }
}
