/*
 * Gives the active account its invite code, and resolves codes to the accounts that own them.
 * EnsureAsync keeps a stored code, else takes the account's user name, else lets AllocateAsync
 * register one derived from the id. The result is stored in Prefs together with its owner's id,
 * from where Active reads it without a call to the service. Referrals uses the same lookup for a
 * code that a player enters.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>The short code by which friends name an account: its user name, or six characters that are registered for it.</summary>
internal sealed class InviteCodes(AccountSession session, WritePolicy policy)
{
    /// <summary>
    /// Try 0 takes the end of the id itself, so "1A2B3C4D5E6F" gives "4D5E6F". Tries 1 to 3 take
    /// the end of a hash of the id and the try's number.
    /// </summary>
    private const int Candidates = 4;
    private const int Length = 6;

    /// <summary>Until the account's code is known, its id stands in; without an account, the device's user name.</summary>
    public string Active => IsCached ? Prefs.PlayFabInviteCode : session.ActiveId is { Length: > 0 } id ? id : Prefs.Username;

    /// <summary>
    /// The stored owner must be the active account, so a code left from another account is ignored
    /// after a switch.
    /// </summary>
    private bool IsCached => session.IsActive(Prefs.PlayFabInviteCodeOwnerId) && !string.IsNullOrWhiteSpace(Prefs.PlayFabInviteCode);

    /// <summary>The owner is empty when the code is free, and when the lookup failed.</summary>
    public async Task<(string Owner, AccountAnswer Answer)> LookUpAsync(string code)
    {
        AccountAnswer answer = await session.CallAsync("GetPlayFabIDsFromGenericIDs", new() { ["GenericIDs"] = new JsonArray(IdOf(code)) });
        return (answer.Data.List("Data").FirstOrDefault().Text("PlayFabId") ?? "", answer);
    }

    public async Task<bool> EnsureAsync()
    {
        string id = session.ActiveId;
        if (!session.IsLoggedIn || IsCached)
            return session.IsLoggedIn;

        AccountAnswer answer = await session.CallAsync("GetAccountInfo");
        JsonNode? info = answer.Data.Member("AccountInfo");
        // A failed lookup is no dead end: without a user name, a code is allocated. Otherwise the
        // answer must name the account that was active at the start, or its name could be cached
        // for the wrong one.
        if (answer is { Error: { } error, IsStale: false })
            MyDebug.LogWarning($"Invite code account lookup failed. code={error.Name}.");
        else if (!AccountSession.AreSame(info.Text("PlayFabId"), id))
            return false;
        return info.Text("Username") is { } name && !string.IsNullOrWhiteSpace(name) ? Cache(id, name) : await AllocateAsync(id);
    }

    /// <summary>
    /// Lookup and registration both build the key here, so they mean the same entry.
    /// </summary>
    private static JsonObject IdOf(string code) => new() { ["ServiceName"] = "Invite", ["UserId"] = code };

    // The candidates depend on the account's id alone, so that all its installations arrive at the same code.
    private static string Candidate(string id, int retry) =>
        (retry == 0 ? id : Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes($"{id}:{retry}")), 0, 16))
        .GetLast(Length).ToUpperInvariant();

    private static bool Cache(string id, string code)
    {
        (Prefs.PlayFabInviteCodeOwnerId, Prefs.PlayFabInviteCode) = (id, code.Trim());
        MyDebug.Info($"[GoogleOIDC] Invite code refreshed for PlayFab account {id}.");
        return true;
    }

    private async Task<bool> AllocateAsync(string id)
    {
        for (int retry = 0; retry < Candidates; retry++)
        {
            string code = Candidate(id, retry);
            (string owner, AccountAnswer lookup) = await LookUpAsync(code);
            if (lookup.IsStale)
                return false;
            if (lookup.Error is { } error)
                MyDebug.LogWarning($"Invite code lookup failed. code={error.Name}.");
            // Registered earlier for this very account, perhaps by another installation, so
            // nothing needs writing.
            if (AccountSession.AreSame(owner, id))
                return Cache(id, code);
            if (owner.Length > 0)
                continue;
            // Asked only before a write, so a code the account already owns is found even while
            // writes are blocked.
            if (!policy.Allows("Invite-code creation"))
                return false;

            AccountAnswer added = await session.WriteAsync("AddGenericID", new() { ["GenericId"] = IdOf(code) });
            if (added.Error is null)
                return Cache(id, code);
            // A claimed code leads to the next candidate. Any other error, or a claim on the last
            // try, ends the search.
            if (added.Error.Code is not (PlayFabErrorCode.IdentifierAlreadyClaimed or PlayFabErrorCode.LinkedIdentifierAlreadyClaimed)
                || retry == Candidates - 1)
            {
                session.Report(added);
                return false;
            }
        }

        // Reached only when the lookup finds another owner for the last candidate.
        MyDebug.LogWarning("Could not allocate a unique invite code for the active PlayFab account.");
        return false;
    }
}
