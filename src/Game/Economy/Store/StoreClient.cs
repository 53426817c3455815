using System.Text.Json;
using Quorvanta.Engine.Net;

namespace Quorvanta.Game.Economy.Store;

/// <summary>The two questions that a store answers. Null stands for no answer, or one that is neither yes nor no.</summary>
internal static class StoreClient
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    public static bool HasAddress => !string.IsNullOrWhiteSpace(Address);

    private static string Address => App.Current.Settings.Get("Store.Url").TrimEnd('/');

    /// <summary>Asks the store to sell. The store takes a repeated attempt id for the same purchase.</summary>
    public static Task<Answer?> BuyAsync(PurchaseNote note) => AskAsync("purchases", note);

    /// <summary>Was it bought? A no is final: the store refuses the attempt from then on.</summary>
    public static Task<Answer?> InquireAsync(PurchaseNote note) => AskAsync("inquiries", note);

    private static async Task<Answer?> AskAsync(string path, PurchaseNote note)
    {
        byte[] question = JsonSerializer.SerializeToUtf8Bytes(
            new Question(note.AttemptId, note.Id, note.Price, note.CurrencyCode), PurchaseJson.Default.Question);
        HttpResult result = await App.Current.Http.PostAsync($"{Address}/{path}", question, "application/json", Patience);
        string trouble = result.Error;
        try
        {
            if (result.IsSuccess && JsonSerializer.Deserialize(result.Text, PurchaseJson.Default.Answer) is { } answer
                && answer.AttemptId == note.AttemptId && answer is { Bought: false } or { TransactionId.Length: > 0 })
                return answer;
        }
        catch (JsonException failure)
        {
            trouble = failure.Message;
        }

        MyDebug.LogWarning($"The store has not answered about {note.Id}. {trouble}");
        return null;
    }

    internal sealed record Question(string AttemptId, string ItemId, double Price, string? Currency);

    internal sealed record Answer(string AttemptId, bool Bought, string? TransactionId = null);
}
