using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>The extra words that the player has found in a language, as one text in the account's user data.</summary>
internal sealed class ExtraWordSync(AccountSession session, WritePolicy policy, AccountLogin login)
{
    /// <summary>Empty when the account has none; null when it could not be asked.</summary>
    public async Task<string?> ReadAsync(string language)
    {
        AccountAnswer answer = await session.CallAsync("GetUserData", new() { ["Keys"] = new JsonArray(Key(language)) });
        return answer.Error is null ? answer.Data.Member("Data").Member(Key(language)).Text("Value") ?? "" : null;
    }

    public async Task<bool> WriteAsync(string words, string language)
    {
        string owner = Prefs.ProgressOwner;
        if (!MayWrite() || !await login.EnsureAsync() || !MayWrite())
            return false;

        // What was waited for may have been a sign-out, and the words are the earlier account's.
        if (owner.Length > 0 && owner != Prefs.ProgressOwner)
            return false;

        AccountAnswer answer = await session.WriteAsync("UpdateUserData", new() { ["Data"] = new JsonObject { [Key(language)] = words } });
        if (answer.Error is null)
            Prefs.SetLastExtraWordsSyncedTime(language, TimeController.GetCurrentTime(DateTimeKind.Local).Ticks);
        return answer.Error is null;
    }

    public async Task UploadAsync()
    {
        (string language, string id) = (LanguageHandler.CurrentLanguage, session.ActiveId);

        if (Prefs.IsExtraWordRestoreDue)
            await DownloadAsync();
        if (!session.IsActive(id) || await ReadAsync(language) is not { } copy)
            return;

        string[] server = Words(copy), local = Words(string.Join(',', Prefs.GetExtraWords(language)));
        if (!server.ToHashSet().SetEquals(local))
            await WriteAsync(string.Join(',', server.Union(local)), language);
    }

    public async Task DownloadAsync()
    {
        // What the device account has is no answer while it stands in for the Google account.
        if (!session.IsActive(Prefs.ProgressOwner))
            return;
        bool[] areAnswered = await Task.WhenAll(LanguageHandler.SupportedLanguages.Select(async language =>
        {
            string? copy = await ReadAsync(language);
            if (Words(copy ?? "") is { Length: > 0 } words)
                Prefs.SetExtraWords([.. words.Union(Prefs.GetExtraWords(language))], language);
            return copy is not null;
        }));
        if (!areAnswered.Contains(false))
            Prefs.IsExtraWordRestoreDue = false;
    }

    private static string Key(string language) => "Extra_" + language;

    private static string[] Words(string text) => [.. text.Split(',').Where(word => !string.IsNullOrWhiteSpace(word)).Distinct()];

    private bool MayWrite()
    {
        if (!policy.Allows("Extra-word upload"))
            return false;
        if (Prefs.RequiresProgressRecoveryConsent)
            MyDebug.LogWarning("[GoogleOIDC] Extra-word upload blocked while legacy recovery is unresolved.");
        return !Prefs.RequiresProgressRecoveryConsent;
    }
}
