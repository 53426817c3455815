using System.Text.Json.Nodes;
using Quorvanta.Game.Account;

namespace Quorvanta.Headless;

/// <summary>Another player on the running game's account service, who gets onto its boards by the service's own calls.</summary>
public sealed class Rival
{
    private static readonly string[] Names =
    [
        "نیلوفر", "Oliver", "کوروش بزرگ", "Şebnem Işık", "مریم 2024", "Christopher Alexanderson", "عبدالرحمن بن عبدالعزیز", "Sara سارا",
        "WWWWWWWWWWWWWWWWWWWW", "two\nlines", "آرش", "Emma", "باغبان خسته",
    ];

    private readonly string? _ticket;

    /// <param name="name">Null for an account without one.</param>
    public Rival(string? name = null, string? avatar = null)
    {
        JsonNode login = Call("RegisterPlayFabUser",
            new() { ["TitleId"] = AccountClient.TitleId, ["Username"] = Guid.NewGuid().ToString("N")[..20], ["Password"] = "a rival" });
        (Id, _ticket) = ((string)login["PlayFabId"]!, (string?)login["SessionTicket"]);
        if (name is not null)
            Call("UpdateUserTitleDisplayName", new() { ["DisplayName"] = name });
        if (avatar is not null)
            Call("UpdateAvatarUrl", new() { ["ImageUrl"] = avatar });
    }

    public string Id { get; }

    /// <summary>This week's score of the one who comes at a place of <see cref="Crowd"/>; that of all time is ten times as much.</summary>
    public static int ScoreAt(int place) => 18_300 - 100 * place;

    /// <summary>The best first, with names of every awkward kind.</summary>
    public static Rival[] Crowd(int count) => [.. Enumerable.Range(0, count).Select(index =>
    {
        IReadOnlyList<ItemImage> avatars = ImageKeeper.Instance.GetAllAvatars();
        var rival = new Rival(index % 14 < Names.Length ? Names[index % 14] : null, avatars[(index * 5 + 6) % avatars.Count].Name);
        rival.Upload(10 * ScoreAt(index + 1), new() { ["weeklyScoreV2"] = ScoreAt(index + 1), ["weeklyProtocolVersion"] = 2 });
        return rival;
    })];

    /// <param name="weekly">The upload's weekly members; the week is the game's own unless they name one.</param>
    public void Upload(int totalScore, JsonObject weekly)
    {
        (weekly["language"], weekly["level"], weekly["totalScore"]) = ("English", 1, totalScore);
        DateTime week = LeaderboardCache.GetWeekStartUtc(TimeController.GetCurrentTime(DateTimeKind.Utc));
        weekly.TryAdd("weeklyPeriodStartUtc", week.ToString("O"));
        Call("ExecuteCloudScript", new() { ["FunctionName"] = "UpdatePlayerLevelStat", ["FunctionParameter"] = weekly });
    }

    public JsonNode Call(string call, JsonObject request)
    {
        using HttpClient http = App.Current.Http.CreateClient();
        using var body = new StringContent(request.ToJsonString());
        if (_ticket is not null)
            http.DefaultRequestHeaders.Add("X-Authorization", _ticket);
        using HttpResponseMessage answer = http.PostAsync($"{AccountClient.Address}/Client/{call}", body).Result;
        return JsonNode.Parse(answer.EnsureSuccessStatusCode().Content.ReadAsStream())!["data"]!;
    }
}
