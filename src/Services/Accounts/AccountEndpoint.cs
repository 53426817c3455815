/*
 * Turns a posted JSON object into one answer of the account service. Answer opens a store
 * transaction, lets the week turn, then tries the login calls, and only after them the calls that
 * need a ticket. Helpers signal failure by throwing RefusedException, which becomes an error
 * envelope here, or an error inside the answer when a cloud function threw it. The helpers share
 * one store and one AccountBook, and work on the caller's account as a loaded copy.
 */
using System.Net;
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Accounts;

/// <summary>The account service: a JSON object is posted to "/Client/" and the call's name. Each call is one transaction.</summary>
public sealed class AccountEndpoint(ServiceContext context) : IEndpoint
{
    /// <summary>
    /// Serves both the route and the cut in Answer that leaves the call's name, so the two must
    /// stay the same text.
    /// </summary>
    private const string Prefix = "/Client/";

    public Route Route { get; } = new("accounts.*", Prefix + "*");

    public AccountBook Book { get; } = new(context.Store);

    private CoinBook Coins { get; } = new(context.Store);

    /// <summary>
    /// Built on first use and then kept, because a property initializer cannot read another
    /// instance property such as Book.
    /// </summary>
    private Logins Logins => field ??= new(context, Book);

    private PlayerCalls Players => field ??= new(context, Book, Coins);

    private Leaderboards Boards => field ??= new(context, Book);

    private ProgressFunctions Progress => field ??= new(Book, Coins, Boards);

    private FriendFunctions Friends => field ??= new(Book);

    public ServiceResponse Answer(ServiceRequest request)
    {
        if (request.Method != HttpMethod.Post)
            return ServiceResponse.Empty(HttpStatusCode.MethodNotAllowed);

        try
        {
            // Read inside the try, so that a null body is answered with a 400 envelope like other
            // refusals.
            JsonObject body = request.ReadJsonObject() ?? throw Arguments.Invalid("The body");
            // "/Client/GetTime" gives "GetTime". The cut counts on the route having matched the
            // prefix.
            string call = request.Address.AbsolutePath[Prefix.Length..];
            JsonObject data = context.Store.Transaction(() =>
            {
                // This may save every account. A caller loaded before it would be an outdated
                // copy, and saving that copy would undo the prizes and the reset scores.
                Boards.TurnWeek();
                // Null from LogIn means only that the name is no login call. A failed login
                // throws, so it does not fall through to the ticket check.
                return LogIn(call, body) ?? AnswerPlayer(call, body, request);
            });
            return Envelope(HttpStatusCode.OK, new JsonObject { ["data"] = data });
        }
        catch (RefusedException e)
        {
            // A bad ticket gives 401, so a game can tell that it must log in again; other refusals
            // give 400. The error carries the refusal both as its name and as its number.
            return Envelope(
                e.Refusal == Refusal.NotAuthenticated ? HttpStatusCode.Unauthorized : HttpStatusCode.BadRequest,
                new JsonObject { ["error"] = e.Refusal.ToString(), ["errorCode"] = (int)e.Refusal, ["errorMessage"] = e.Message });
        }
    }

    /// <summary>
    /// Adds the members common to success and failure: a refused call gets code 400 and status
    /// "BadRequest". It runs after the transaction, and reading ServiceId may itself write to the
    /// store the first time.
    /// </summary>
    private ServiceResponse Envelope(HttpStatusCode status, JsonObject content)
    {
        (content["code"], content["status"], content["serviceId"]) = ((int)status, status.ToString(), Book.ServiceId);
        return ServiceResponse.Json(content.ToJsonString(), status);
    }

    private JsonObject? LogIn(string call, JsonObject body) => call switch
    {
        "RegisterPlayFabUser" => Logins.Register(body),
        "LoginWithPlayFab" => Logins.WithPassword(body),
        "LoginWithCustomID" => Logins.WithCustomId(body),
        "LoginWithOpenIdConnect" => Logins.WithOpenId(body),
        _ => null,
    };

    private JsonObject AnswerPlayer(string call, JsonObject body, ServiceRequest request)
    {
        // The ticket is checked before the name, so an unknown call without a valid ticket is
        // refused as NotAuthenticated, and with one as InvalidParams.
        StoredAccount caller = Logins.HolderOf(request.Header("X-Authorization"));
        return call switch
        {
            "LinkCustomID" => Logins.LinkCustomId(caller, body),
            "LinkOpenIdConnect" => Logins.LinkOpenId(caller, body),
            "GetAccountInfo" => Players.GetAccountInfo(caller, body),
            "GetPlayerProfile" => Players.GetProfile(caller, body),
            "UpdateUserTitleDisplayName" => Players.Change(caller, () => caller.DisplayName = body.Text("DisplayName", 3, 25)),
            "UpdateAvatarUrl" => Players.Change(caller, () => caller.AvatarUrl = body.Text("ImageUrl")),
            "AddOrUpdateContactEmail" => Players.Change(caller, () => caller.Email = body.Text("EmailAddress")),
            "AndroidDevicePushNotificationRegistration" =>
                Players.Change(caller, () => caller.PushToken = body.Text("DeviceToken", longest: 4096)),
            "GetPlayerStatistics" => PlayerCalls.GetStatistics(caller),
            "GetUserInventory" => Players.GetInventory(caller, body),
            "SubtractUserVirtualCurrency" => Players.Subtract(caller, body),
            "GetUserData" => Players.GetData(caller, body),
            "UpdateUserData" => Players.UpdateData(caller, body),
            "GetPlayFabIDsFromGenericIDs" => Players.FindGenericIds(body),
            "AddGenericID" => Players.AddGenericId(caller, body),
            "WritePlayerEvent" => Players.WriteEvent(caller, body),
            "GetFriendsList" => Friends.List(caller),
            "GetLeaderboard" => Boards.Top(body),
            "GetLeaderboardAroundPlayer" => Boards.Around(caller, body),
            "GetTime" => new JsonObject { ["Time"] = context.Clock.GetUtcNow().UtcDateTime.ToString("O") },
            "ExecuteCloudScript" => Execute(caller, body.Text("FunctionName"), body["FunctionParameter"]),
            _ => throw Arguments.Invalid("The call's name"),
        };
    }

    /// <summary>A function that fails is still a call that worked: its error travels inside the answer.</summary>
    private JsonObject Execute(StoredAccount caller, string function, JsonNode? arguments)
    {
        var answer = new JsonObject { ["FunctionName"] = function };
        try
        {
            // The inner transaction covers the function alone. Its refusal is caught below, within
            // the outer transaction, which therefore still returns normally and gives status 200.
            // FunctionResult is set only if the function returns, so an answer never holds both a
            // result and an error.
            answer["FunctionResult"] = context.Store.Transaction<JsonNode>(() => function switch
            {
                "UpdatePlayerLevelStat" => Progress.UpdateLevel(caller, arguments),
                "UpdateVirtualCurrency" => Progress.UpdateCoins(caller, arguments),
                "RedeemReferral" => Progress.RedeemReferral(caller, arguments),
                "FriendRequestHandlers" => Friends.Request(caller, arguments),
                "AcceptFriendRequest" => Friends.Accept(caller, arguments),
                "RemoveFriendRequest" => Friends.Remove(caller, arguments),
                "GetAllPendingRequestProfiles" => Friends.Pending(caller),
                _ => throw new RefusedException(Refusal.CloudScriptNotFound, "There is no such function"),
            });
        }
        catch (RefusedException e)
        {
            answer["Error"] = new JsonObject { ["Error"] = e.Refusal.ToString(), ["Message"] = e.Message };
        }

        return answer;
    }
}
