/*
 * Proves who a caller is and hands out the tickets that later calls carry. Each login turns its
 * proof into a key, finds the key's owner in the AccountBook and ends in Admit, which stores a new
 * ticket's hash on the account. HolderOf goes the other way, from ticket to account. Linking
 * claims another key for an account that is already logged in.
 */
using System.Security.Cryptography;
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Accounts;

/// <summary>
/// The ways into an account, and the tickets that they hand out. Only registering makes an account; no link is ever moved.
/// </summary>
internal sealed class Logins(ServiceContext context, AccountBook book)
{
    private const int MostTickets = 50;

    private static readonly TimeSpan TicketLifetime = TimeSpan.FromHours(24);

    private readonly IdentityTokens _identityTokens = new(context);

    public JsonObject Register(JsonObject body)
    {
        RequireTitle(body);
        // Sixteen hex digits in upper case, the form in which AccountBook.Find looks ids up. They
        // hold no hyphen, which HolderOf relies on.
        string id = RandomNumberGenerator.GetHexString(16);
        string username = body.Text("Username", 3, 20);
        // The key ignores case, so "Ann" and "ANN" are the same name.
        if (!book.TryClaim(AccountBook.UsernameKey(username), id))
            throw new RefusedException(Refusal.UsernameNotAvailable, "The user name is taken");
        return Admit(new StoredAccount { Id = id, Username = username, PasswordHash = HashPassword(id, body) });
    }

    public JsonObject WithPassword(JsonObject body)
    {
        StoredAccount account = Find(AccountBook.UsernameKey(body.Text("Username")), body);
        return account.PasswordHash == HashPassword(account.Id, body)
            ? Admit(account)
            : throw new RefusedException(Refusal.InvalidUsernameOrPassword, "The user name or the password is wrong");
    }

    public JsonObject WithCustomId(JsonObject body) => Admit(Find(AccountBook.CustomKey(body.Text("CustomId")), body));

    public JsonObject WithOpenId(JsonObject body) => Admit(Find(AccountBook.OpenIdKey(body.Text("ConnectionId"), SubjectOf(body)), body));

    /// <summary>
    /// Only the key's row is written, so the account needs no save. Claiming one's own key again
    /// succeeds.
    /// </summary>
    public JsonObject LinkCustomId(StoredAccount caller, JsonObject body) => Claim(AccountBook.CustomKey(body.Text("CustomId")), caller);

    public JsonObject LinkOpenId(StoredAccount caller, JsonObject body)
    {
        (string connection, string subject) = (body.Text("ConnectionId"), SubjectOf(body));
        JsonObject linked = Claim(AccountBook.OpenIdKey(connection, subject), caller);
        // One identity per connection. Linking the same one twice passes Claim but is refused
        // here.
        if (!caller.OpenIds.TryAdd(connection, subject))
            throw new RefusedException(Refusal.AccountAlreadyLinked, "The account has an identity of this connection already");
        book.Save(caller);
        return linked;
    }

    /// <summary>
    /// The part before the first hyphen names the account, and the whole ticket's hash must be on
    /// it. An unknown hash yields the default time, which is never later than now, so it fails like
    /// an expired ticket.
    /// </summary>
    public StoredAccount HolderOf(string? ticket) =>
        ticket is not null && book.Find(ticket.Split('-')[0]) is { } account
        && account.Tickets.GetValueOrDefault(Secret.Hash(ticket)) > context.Clock.GetUtcNow()
            ? account
            : throw new RefusedException(Refusal.NotAuthenticated, "The ticket is unknown or has expired");

    /// <summary>
    /// The account id goes into the hash, so equal passwords on two accounts are stored
    /// differently.
    /// </summary>
    private static string HashPassword(string accountId, JsonObject body) => Secret.Hash($"{accountId} {body.Text("Password", 6, 100)}");

    private void RequireTitle(JsonObject body)
    {
        if (body.OptionalText("TitleId") != context.Setting("Account.TitleId"))
            throw new RefusedException(Refusal.InvalidTitleId, "This service belongs to another title");
    }

    private StoredAccount Find(string key, JsonObject body)
    {
        RequireTitle(body);
        return book.OwnerOf(key) ?? throw new RefusedException(Refusal.AccountNotFound, "User not found");
    }

    /// <summary>
    /// A token outgrows the usual limit of 256 characters, hence the longer one.
    /// </summary>
    private string SubjectOf(JsonObject body) => _identityTokens.SubjectOf(body.Text("IdToken", longest: 8192))
        ?? throw new RefusedException(Refusal.InvalidIdentityProviderToken, "The token is not this service's, or has expired");

    private JsonObject Claim(string key, StoredAccount caller) => book.TryClaim(key, caller.Id)
        ? []
        : throw new RefusedException(Refusal.LinkedIdentifierAlreadyClaimed, "Another account has this identity");

    private JsonObject Admit(StoredAccount account)
    {
        DateTimeOffset now = context.Clock.GetUtcNow();
        string ticket = $"{account.Id}-{Secret.Create()}";
        // Drops expired tickets and leaves room for the new one: of 50 live tickets 49 stay, and
        // the next line makes 50 again.
        account.Tickets = account.Tickets.Where(held => held.Value > now).TakeLast(MostTickets - 1).ToDictionary();
        account.Tickets[Secret.Hash(ticket)] = now + TicketLifetime;
        // For a newly registered account this is also the save that creates it.
        book.Save(account);
        return new JsonObject { ["PlayFabId"] = account.Id, ["SessionTicket"] = ticket };
    }
}
