/*
 * Keeps friendships and requests in step across two accounts. A request leaves two marks: the
 * asker's id in the other player's user data, and the asked player's id in the asker's own Asked.
 * Accept demands both marks, and Relate clears them in both directions before it adds or ends the
 * friendship. Several writes belong together in each change, so callers run these methods inside a
 * store transaction, as AccountEndpoint does.
 */
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Accounts;

/// <summary>Friendships, which always go both ways. A request waits in the user data of the player who was asked.</summary>
internal sealed class FriendFunctions(AccountBook book)
{
    /// <summary>
    /// The value is account ids joined by commas; a missing or empty one means that nobody is
    /// waiting.
    /// </summary>
    private const string PendingKey = "PendingFriendRequests";

    public JsonObject List(StoredAccount caller) => new()
    {
        ["Friends"] = Accounts(caller.Friends).Select(friend => new JsonObject
        {
            ["FriendPlayFabId"] = friend.Id,
            ["TitleDisplayName"] = friend.DisplayName,
            ["Profile"] = friend.ToProfile(),
        }).ToJsonArray(),
    };

    // The game tells this answer from the next by the capital letter.
    public JsonObject Pending(StoredAccount caller) => new()
    {
        ["status"] = "Success",
        ["profiles"] = Accounts(PendingOf(caller)).Select(asker => new JsonObject { ["UserInfo"] = asker.ToAccountInfo() }).ToJsonArray(),
    };

    public JsonObject Request(StoredAccount caller, JsonNode? arguments)
    {
        // An unknown player, the caller or a present friend gives an ordinary result with status
        // "error", whereas a missing FriendId throws.
        if (book.Find(arguments.Text("FriendId")) is not { } asked || asked.Id == caller.Id || caller.Friends.Contains(asked.Id))
            return new JsonObject { ["status"] = "error", ["error"] = "This player cannot be asked" };

        // Union keeps a repeated request from listing the caller twice. Only the user data of the
        // asked player changes, so that account needs no save.
        SetPending(asked, PendingOf(asked).Union([caller.Id]));
        caller.Asked.Add(asked.Id);
        book.Save(caller);
        return Success(asked);
    }

    public JsonObject Accept(StoredAccount caller, JsonNode? arguments)
    {
        StoredAccount asker = Named(arguments);

        // A player can write anything into their own user data, so the asker's account must agree.
        if (!PendingOf(caller).Contains(asker.Id) || !asker.Asked.Contains(caller.Id))
            throw new RefusedException(Refusal.InvalidParams, "This player has not asked");

        // Clears the request on both sides as well, so it cannot be accepted a second time.
        Relate(caller, asker, areFriends: true);
        return Success(asker);
    }

    /// <summary>
    /// Ends a friendship, turns down a request or withdraws one, since Relate clears all three.
    /// Where there was nothing to remove it still answers success.
    /// </summary>
    public JsonObject Remove(StoredAccount caller, JsonNode? arguments)
    {
        StoredAccount friend = Named(arguments);
        Relate(caller, friend, areFriends: false);
        return Success(friend);
    }

    private static JsonObject Success(StoredAccount other) => new() { ["status"] = "success", ["playerID"] = other.Id };

    private StoredAccount Named(JsonNode? arguments) =>
        book.Find(arguments.Text("FriendId")) ?? throw new RefusedException(Refusal.AccountNotFound, "User not found");

    /// <summary>
    /// Ids that lead to no account are dropped, so a stale or invented one does not spoil the list.
    /// </summary>
    private IEnumerable<StoredAccount> Accounts(IEnumerable<string> ids) => ids.Select(book.Find).OfType<StoredAccount>();

    /// <summary>
    /// Distinct and the removal of empty parts matter because players can write this text
    /// themselves: "A,,A" gives just "A".
    /// </summary>
    private string[] PendingOf(StoredAccount account) =>
        [.. (book.GetData(account.Id, PendingKey) ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries).Distinct()];

    private void SetPending(StoredAccount account, IEnumerable<string> ids) => book.SetData(account.Id, PendingKey, string.Join(',', ids));

    private void Relate(StoredAccount one, StoredAccount other, bool areFriends)
    {
        foreach ((StoredAccount account, string otherId) in new[] { (one, other.Id), (other, one.Id) })
        {
            account.Asked.Remove(otherId);
            // Removed even when it is about to be added, so accepting a present friend does not
            // enter the id twice.
            account.Friends.Remove(otherId);
            if (areFriends)
                account.Friends.Add(otherId);
            book.Save(account);
            SetPending(account, PendingOf(account).Except([otherId]));
        }
    }
}
