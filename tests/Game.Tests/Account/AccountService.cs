using System.Net;
using System.Text;
using System.Text.Json.Nodes;
using Microsoft.Extensions.Time.Testing;
using Quorvanta.Desktop;
using Quorvanta.Services;
using Quorvanta.Services.Accounts;

namespace Quorvanta.Game.Tests.Account;

/// <summary>One account service for several installations, which tells what it was asked and can be made to misbehave.</summary>
public sealed class AccountService : IEndpoint, IDisposable
{
    private readonly LocalServices _services;

    public AccountService() =>
        _services = new LocalServices(new ServiceContext(Store, Clock, Composition.ShippedSettings().Get, AppOptions.ShippedContent));

    public ServiceStore Store { get; } = ServiceStore.InMemory();

    public FakeTimeProvider Clock { get; } = new(new DateTimeOffset(2026, 7, 15, 12, 0, 0, TimeSpan.Zero));

    public Route Route { get; } = new("accounts.*", "*");

    public AccountBook Book => _services.Endpoint<AccountEndpoint>().Book;

    public List<Call> Calls { get; } = [];

    public IEnumerable<string> Names => Calls.Select(call => call.Name);

    /// <summary>Gets each call and the way to have it answered. Null leaves it to the service.</summary>
    public Func<Call, Func<ServiceResponse>, ServiceResponse?>? Script { get; set; }

    /// <summary>Off, it answers as a service that knows only the balance.</summary>
    public bool KeepsShares { get; set; } = true;

    /// <summary>A server function's result comes as a text, which holds the JSON.</summary>
    public bool SendsResultsAsText { get; set; }

    public static ServiceResponse Down => ServiceResponse.Empty(HttpStatusCode.ServiceUnavailable);

    public static ServiceResponse Error(int code, string name = "") =>
        ServiceResponse.Json($$"""{"error":"{{name}}","errorCode":{{code}}}""", HttpStatusCode.BadRequest);

    /// <summary>How a server function refuses: inside a good answer.</summary>
    public static ServiceResponse Refused(string reason) =>
        ServiceResponse.Json($$"""{"code":200,"data":{"Error":{"Message":"{{reason}}"} } }""");

    public void Fail(params string[] names) => Script = (call, _) => names.Contains(call.Name) ? Down : null;

    public void Change(string id, Action<StoredAccount> change)
    {
        StoredAccount account = Book.Find(id)!;
        change(account);
        Book.Save(account);
    }

    /// <summary>For <see cref="SetBack"/>: the account's record, and the rows of its older coin entries.</summary>
    public (StoredAccount Account, Dictionary<string, string> Coins) BackUp(string id) =>
        (Book.Find(id)!, Store.Keys(CoinsOf(id)).ToDictionary(name => name, name => Store.Get(CoinsOf(id), name)!));

    public void SetBack((StoredAccount Account, Dictionary<string, string> Coins) backup)
    {
        string shelf = CoinsOf(backup.Account.Id);
        Store.Keys(shelf).ForEach(name => Store.Delete(shelf, name));
        foreach ((string name, string entry) in backup.Coins)
            Store.Set(shelf, name, entry);
        Book.Save(backup.Account);
    }

    public int Currency(string id, string code = "GC") => Book.Find(id)!.Currencies.GetValueOrDefault(code);

    public ServiceResponse Answer(ServiceRequest request)
    {
        JsonObject? body = request.ReadJsonObject();
        var call = new Call((string?)body?["FunctionName"] ?? request.Address.Segments[^1], body?["FunctionParameter"] ?? body);
        lock (Calls)
            Calls.Add(call);
        ServiceResponse response = Script?.Invoke(call, () => _services.Answer(request)) ?? _services.Answer(request);
        if (SendsResultsAsText && JsonNode.Parse(response.Body) is { } answer && answer["data"]?["FunctionResult"] is { } result)
        {
            answer["data"]!["FunctionResult"] = result.ToJsonString();
            response = response with { Body = Encoding.UTF8.GetBytes(answer.ToJsonString()) };
        }

        return KeepsShares
            ? response
            : response with { Body = Encoding.UTF8.GetBytes(Encoding.UTF8.GetString(response.Body).Replace("oinShares", "Other")) };
    }

    public void Dispose() => Store.Dispose();

    private static string CoinsOf(string id) => $"accounts.coins {id}";

    /// <param name="Name">Of the server function, where one is called.</param>
    public sealed record Call(string Name, JsonNode? Arguments);
}
