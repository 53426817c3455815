/*
 * Answers a player's requests to read or change their account, and lookups of other accounts by
 * name or id. Methods take their input from the caller's StoredAccount and the request's JSON and
 * build a JSON answer; a refusal leaves as an exception instead. A change to the account is made
 * on the object in memory first and then handed to AccountBook.Save, the order that Change keeps.
 * User data, generic ids and events do not go through that save: they are written directly through
 * the book or the store.
 */
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Accounts;

/// <summary>What a player who is logged in may read and write directly.</summary>
internal sealed class PlayerCalls(ServiceContext context, AccountBook book, CoinBook coins)
{
    /// <summary>Keeps the latest event of each name and account.</summary>
    private const string Events = "accounts.events";

    private const int LongestKey = 256;
    /// <summary>
    /// Limits one value of user data and also the whole JSON text of an event.
    /// </summary>
    private const int LongestValue = 300_000;
    /// <summary>
    /// A repeated subtraction is recognised only while its receipt is among these; after 50 newer
    /// ones it would be taken as a new one.
    /// </summary>
    private const int MostReceipts = 50;

    public static JsonObject GetStatistics(StoredAccount caller) => new()
    {
        ["Statistics"] = caller.Statistics.Select(entry => new JsonObject { ["StatisticName"] = entry.Key, ["Value"] = entry.Value })
            .ToJsonArray(),
    };

    public JsonObject GetInventory(StoredAccount caller, JsonObject body) => new()
    {
        ["Inventory"] = caller.Items.Select(item => new JsonObject { ["ItemId"] = item }).ToJsonArray(),
        ["VirtualCurrency"] = new JsonObject(caller.Currencies.Select(entry => KeyValuePair.Create(entry.Key, (JsonNode?)entry.Value))),
        ["CoinShares"] = coins.Tell(caller, CoinBook.ReadNames(body["CustomTags"], "CoinShares")),
        ["Receipts"] = caller.Receipts.Select(receipt => (JsonNode)receipt).ToJsonArray(),
    };

    /// <summary>
    /// Saves only after the action has run, so an action that throws leaves nothing saved.
    /// </summary>
    public JsonObject Change(StoredAccount caller, Action change)
    {
        change();
        book.Save(caller);
        return [];
    }

    public JsonObject GetAccountInfo(StoredAccount caller, JsonObject body)
    {
        StoredAccount account = body.OptionalText("Username") is { } name ? Existing(book.OwnerOf(AccountBook.UsernameKey(name))) : caller;
        JsonObject info = account.ToAccountInfo();
        // Compared by id, so callers who ask for their own username get the private fields too.
        if (account.Id == caller.Id)
        {
            info["Username"] = account.Username;
            info["OpenIdInfo"] = account.OpenIds.Keys.Select(connection => new JsonObject { ["ConnectionId"] = connection }).ToJsonArray();
        }

        return new JsonObject { ["AccountInfo"] = info };
    }

    public JsonObject GetProfile(StoredAccount caller, JsonObject body) =>
        new() { ["PlayerProfile"] = Existing(book.Find(body.OptionalText("PlayFabId") ?? caller.Id)).ToProfile() };

    /// <summary>
    /// With a balance of 30, an amount of 10 answers Balance 20 and BalanceChange -10; the same
    /// receipt again answers 20 and 0. The receipt is looked up before the balance is checked, or a
    /// repeat after the last coins were spent would be refused.
    /// </summary>
    public JsonObject Subtract(StoredAccount caller, JsonObject body)
    {
        (string currency, int amount) = (body.Text("VirtualCurrency", 2, 2), body.Count("Amount"));
        string? receipt = body["CustomTags"].Member("Receipt") is null ? null : body["CustomTags"].Text("Receipt");

        // The answer was lost, so the game asks again.
        if (receipt is not null && caller.Receipts.Contains(receipt))
            return Changed(amount: 0);
        if (caller.Currencies.GetValueOrDefault(currency) < amount)
            throw new RefusedException(Refusal.InsufficientFunds, "The account holds less than that");
        // Set before Change, so that one save stores the receipt together with the new balance.
        // The last 49 and the new one make 50.
        if (receipt is not null)
            caller.Receipts = [.. caller.Receipts.TakeLast(MostReceipts - 1), receipt];
        Change(caller, () => caller.Grant(currency, -amount));
        return Changed(amount);

        // Reads the balance when it is called, so it must be called after the grant.
        JsonObject Changed(int amount) => new()
        {
            ["VirtualCurrency"] = currency,
            ["Balance"] = caller.Currencies.GetValueOrDefault(currency),
            ["BalanceChange"] = -amount,
        };
    }

    public JsonObject GetData(StoredAccount caller, JsonObject body)
    {
        JsonObject data = [];
        foreach (string key in body.List("Keys").Select(key => key.AsText() ?? throw Arguments.Invalid("Keys")))
        {
            // A key without a value is left out of the answer and is no error.
            if (book.GetData(caller.Id, key) is { } value)
                data[key] = new JsonObject { ["Value"] = value };
        }

        return new JsonObject { ["Data"] = data };
    }

    public JsonObject UpdateData(StoredAccount caller, JsonObject body)
    {
        JsonObject data = body.Entries("Data", most: 10) ?? throw Arguments.Invalid("Data");
        foreach ((string key, _) in data)
        {
            if (key.Length > LongestKey)
                throw Arguments.Invalid("Data");
            book.SetData(caller.Id, key, data.Text(key, shortest: 0, LongestValue));
        }

        return [];
    }

    /// <summary>
    /// An id that nobody has claimed stays in the answer with a null PlayFabId. The clone is needed
    /// because a JsonNode can have only one parent, and the id still belongs to the request's body.
    /// </summary>
    public JsonObject FindGenericIds(JsonObject body) => new()
    {
        ["Data"] = body.List("GenericIDs")
            .Select(id => new JsonObject { ["GenericId"] = id?.DeepClone(), ["PlayFabId"] = book.OwnerOf(KeyOf(id))?.Id })
            .ToJsonArray(),
    };

    public JsonObject AddGenericId(StoredAccount caller, JsonObject body) => book.TryClaim(KeyOf(body["GenericId"]), caller.Id)
        ? []
        : throw new RefusedException(Refusal.IdentifierAlreadyClaimed, "Another account has this id");

    public JsonObject WriteEvent(StoredAccount caller, JsonObject body)
    {
        string json = body.ToJsonString() is { Length: <= LongestValue } fitting ? fitting : throw Arguments.Invalid("Body");
        context.Store.Set(Events, $"{caller.Id} {body.Text("EventName")}", json);
        return [];
    }

    private static string KeyOf(JsonNode? genericId) => AccountBook.GenericKey(genericId.Text("ServiceName"), genericId.Text("UserId"));

    private static StoredAccount Existing(StoredAccount? account) =>
        account ?? throw new RefusedException(Refusal.AccountNotFound, "User not found");
}
