using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>What a call brought: its data, or an error.</summary>
public sealed record AccountAnswer(JsonObject? Data, PlayFabError? Error)
{
    /// <summary>Another account became active while the call was under way. What it brought is dropped.</summary>
    public static AccountAnswer Stale { get; } = Failed(PlayFabErrorCode.Unknown, "The answer belongs to the previous account.");

    public bool IsStale => ReferenceEquals(this, Stale);

    /// <summary>Tells the game's own services apart. Other services send none.</summary>
    public string? ServiceId { get; init; }

    /// <summary>The account's id, in the answer to a login.</summary>
    public string PlayFabId => Data.Text("PlayFabId") ?? "";

    /// <summary>What a server function returned, in the answer to running it. Some services send it as a text.</summary>
    public JsonNode? FunctionResult => Data.Text("FunctionResult") is { } text
        ? AccountClient.Parse(text) ?? Data.Member("FunctionResult")
        : Data.Member("FunctionResult");

    public static AccountAnswer Failed(PlayFabErrorCode code, string message, int httpStatus = 0) =>
        new(null, new PlayFabError(code, message, httpStatus));
}
