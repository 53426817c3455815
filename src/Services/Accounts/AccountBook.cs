using System.Text.Json;

namespace Quorvanta.Services.Accounts;

/// <summary>The accounts, the keys that lead to them, and their user data. An account is a copy: changes count once it is saved.</summary>
public sealed class AccountBook(ServiceStore store)
{
    public const string Accounts = "accounts";

    private const string Keys = "accounts.keys";
    private const string Data = "accounts.data";
    private const string Service = "accounts.service";

    /// <summary>Made with the first answer. A game that meets another one than before knows that its account is not here.</summary>
    public string ServiceId
    {
        get
        {
            store.TryAdd(Service, "id", Guid.NewGuid().ToString("N"));
            return store.Get(Service, "id")!;
        }
    }

    public IEnumerable<StoredAccount> All => store.Values(Accounts).Select(Read);

    /// <summary>Opens the store and reads one account, which the first time takes longer than a frame.</summary>
    public void WarmUp() => _ = (StoredAccountJson.Default.StoredAccount, All.FirstOrDefault());

    public StoredAccount? Find(string? id) => id is not null && store.Get(Accounts, id.ToUpperInvariant()) is { } json ? Read(json) : null;

    public void Save(StoredAccount account) =>
        store.Set(Accounts, account.Id, JsonSerializer.Serialize(account, StoredAccountJson.Default.StoredAccount));

    public string? GetData(string accountId, string key) => store.Get(Data, $"{accountId} {key}");

    public void SetData(string accountId, string key, string value) => store.Set(Data, $"{accountId} {key}", value);

    internal static string UsernameKey(string username) => $"user {username.ToUpperInvariant()}";

    internal static string CustomKey(string customId) => $"custom {Secret.Hash(customId)}";

    internal static string OpenIdKey(string connection, string subject) => $"openid {Uri.EscapeDataString(connection)} {subject}";

    internal static string GenericKey(string service, string userId) => $"generic {Uri.EscapeDataString(service)} {userId}";

    internal StoredAccount? OwnerOf(string key) => Find(store.Get(Keys, key));

    /// <summary>False when the key leads to another account.</summary>
    internal bool TryClaim(string key, string accountId) => store.TryAdd(Keys, key, accountId) || store.Get(Keys, key) == accountId;

    private static StoredAccount Read(string json) => JsonSerializer.Deserialize(json, StoredAccountJson.Default.StoredAccount)!;
}
