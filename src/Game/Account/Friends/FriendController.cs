/*
 * Loads the active account's friends and pending requests, keeps both lists, and changes them on
 * the server. Deliver turns a finished task into the caller's success or failure callback.
 * Accepting or removing a friend reloads the friends, and that load also drops pending requests
 * from people who are friends by now, then raises OnPlayerFriendsChanged. Changes are refused
 * while PlayFabController blocks uploads; loading the lists is not.
 */
using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>
/// The player's friends and the requests that wait for an answer. Every request ends in exactly one of its own callbacks.
/// </summary>
public sealed class FriendController : Component
{
    /// <summary>
    /// NotAuthorized does not count as a network failure, so FriendActions shows the general alert
    /// for it.
    /// </summary>
    private static readonly AccountAnswer WriteBlocked =
        AccountAnswer.Failed(PlayFabErrorCode.NotAuthorized, "PlayFab writes are disabled until Google sign-in is active.");

    /// <summary>
    /// Each list is stored with the account it was loaded for. After a switch the public properties
    /// read as empty until the next load, without anyone clearing them.
    /// </summary>
    private (string Owner, List<FriendInfo> Players) _friends = ("", []);
    private (string Owner, List<FriendInfo> Players) _pending = ("", []);

    /// <summary>
    /// Raised at the end of a successful load, even when the list is the same as before.
    /// </summary>
    public event Action<IReadOnlyList<FriendInfo>>? OnPlayerFriendsChanged;

    public static FriendController Instance => App.Service<FriendController>();

    /// <summary>As last loaded for the active account.</summary>
    public IReadOnlyList<FriendInfo> Friends => Session.IsActive(_friends.Owner) ? _friends.Players : [];

    /// <inheritdoc cref="Friends"/>
    public IReadOnlyList<FriendInfo> PendingAccounts => Session.IsActive(_pending.Owner) ? _pending.Players : [];

    private static AccountSession Session => PlayFabController.Session;

    public static void SendFriendRequest(string friendId, Action? onSuccess, Action<PlayFabError>? onFailure) =>
        Deliver(SendRequestAsync(friendId), _ => onSuccess?.Invoke(), onFailure);

    public static void GetPlayerAccountInfo(string playFabId, Action<FriendInfo>? onSuccess, Action<PlayFabError>? onFailure) => Deliver(
        Session.CallAsync(
            "GetPlayerProfile", new() { ["PlayFabId"] = playFabId, ["ProfileConstraints"] = ProfileConstraints.NameAndAvatar() }),
        answer => onSuccess?.Invoke(FriendInfo.From(playFabId, answer.Data.Member("PlayerProfile"))),
        onFailure);

    /// <summary>
    /// Takes two calls: the code gives the owner's id, and the id gives the profile. A lookup that
    /// succeeds but finds no owner has no error of its own, so AccountNotFound is made here.
    /// </summary>
    public static void GetFriendInfoByInviteCode(string inviteCode, Action<FriendInfo>? onSuccess, Action<PlayFabError>? onFailure) =>
        PlayFabController.Account.InviteCodes.LookUpAsync(inviteCode).Then(found =>
        {
            if (found.Owner.Length > 0)
                GetPlayerAccountInfo(found.Owner, onSuccess, onFailure);
            else
                onFailure?.Invoke(found.Answer.Error ?? new PlayFabError(PlayFabErrorCode.AccountNotFound, "No account has this code."));
        });

    public bool IsFriend(string playFabId) => Friends.Any(friend => friend.PlayFabId == playFabId);

    public bool IsPendingRequest(string playFabId) => PendingAccounts.Any(asker => asker.PlayFabId == playFabId);

    /// <summary>
    /// The callback runs after OnPlayerFriendsChanged and gets the list as it stands at that
    /// moment.
    /// </summary>
    public void GetFriendsList(Action<IReadOnlyList<FriendInfo>>? onSuccess = null, Action<PlayFabError>? onFailure = null) =>
        Deliver(LoadFriendsAsync(), _ => onSuccess?.Invoke(Friends), onFailure);

    public void GetAllPendingRequests(Action<IReadOnlyList<FriendInfo>>? onSuccess = null, Action<PlayFabError>? onFailure = null) =>
        Deliver(LoadPendingAsync(), _ => onSuccess?.Invoke(PendingAccounts), onFailure);

    /// <summary>
    /// The request is not taken off the pending list here. The reload does that, once the asker
    /// appears among the friends.
    /// </summary>
    public void AcceptFriendRequest(string friendId, Action? onSuccess, Action<PlayFabError>? onFailure) =>
        Deliver(ChangeAsync("AcceptFriendRequest", friendId), _ => Reload(after: onSuccess), onFailure);

    public void RemoveFriend(string friendId, Action? onSuccess, Action<PlayFabError>? onFailure) =>
        Deliver(ChangeAsync("RemoveFriendRequest", friendId), _ => Reload(after: onSuccess), onFailure);

    /// <summary>
    /// Also succeeds, without writing, when no request from this id is waiting.
    /// </summary>
    public void DeclineFriendRequest(string friendId, Action? onSuccess, Action<PlayFabError>? onFailure) =>
        Deliver(DropRequestsAsync(asker => asker == friendId), _ => onSuccess?.Invoke(), onFailure);

    /// <summary>
    /// The error alone decides the way, so a stale answer after an account switch ends in onFailure
    /// too. Failures are logged even when nobody listens.
    /// </summary>
    private static void Deliver(Task<AccountAnswer> request, Action<AccountAnswer> onSuccess, Action<PlayFabError>? onFailure) =>
        request.Then(answer =>
        {
            if (answer.Error is not { } error)
            {
                onSuccess(answer);
                return;
            }

            MyDebug.LogWarning($"[Friends] {error.Report}");
            onFailure?.Invoke(error);
        });

    private static Task<AccountAnswer> ChangeAsync(string function, string friendId) => PlayFabController.IsPlayerProgressUploadBlocked
        ? Task.FromResult(WriteBlocked)
        : Session.ExecuteAsync(function, new() { ["FriendId"] = friendId });

    /// <summary>
    /// A refusal can arrive inside a good answer. A result with status "failed" and error "full"
    /// becomes an UnknownError with the message "full".
    /// </summary>
    private static async Task<AccountAnswer> SendRequestAsync(string friendId) =>
        Require(await ChangeAsync("FriendRequestHandlers", friendId), status: "success", reasonKey: "error");

    /// <summary>Turns a refusal into an error. A server function reports one in its result, each under keys of its own.</summary>
    private static AccountAnswer Require(AccountAnswer answer, string status, string reasonKey) =>
        answer.Error is not null || answer.FunctionResult.Text("status") == status
            ? answer
            : AccountAnswer.Failed(PlayFabErrorCode.UnknownError, answer.FunctionResult.Text(reasonKey) ?? "The function gave no result.");

    /// <summary>
    /// The callback runs before the new list is there and still sees the old one. Fresh friends
    /// arrive through OnPlayerFriendsChanged, and a failed reload is only logged.
    /// </summary>
    private void Reload(Action? after)
    {
        after?.Invoke();
        GetFriendsList();
    }

    private async Task<AccountAnswer> LoadFriendsAsync()
    {
        AccountAnswer answer = await Session.CallAsync(
            "GetFriendsList", new() { ["ProfileConstraints"] = ProfileConstraints.NameAndAvatar() });
        if (answer.Error is not null)
            return answer;

        // Reading ActiveId after the wait is right, because CallAsync returns an error if the
        // account changed meanwhile. A failed load never gets here and keeps the former list.
        _friends = (Session.ActiveId,
            [.. answer.Data.List("Friends").Select(friend => FriendInfo.From(friend.Text("FriendPlayFabId"), friend.Member("Profile")))]);
        // Looking at the known requests first spares a server round when there is nothing to drop.
        // The result is ignored: a failed clean-up does not fail the load, and the next load tries
        // again.
        if (PendingAccounts.Any(asker => IsFriend(asker.PlayFabId)))
            await DropRequestsAsync(IsFriend);
        // Friends is read anew, since the account may have changed while the requests were being
        // dropped.
        Guard.RunEach(OnPlayerFriendsChanged, Friends);
        return answer;
    }

    private async Task<AccountAnswer> LoadPendingAsync()
    {
        // This function writes its keys and its status with a capital, unlike the one that sends
        // requests. The comparison is case-sensitive, so the spelling must stay.
        AccountAnswer answer = Require(await Session.ExecuteAsync("GetAllPendingRequestProfiles"), status: "Success", reasonKey: "Error");
        if (answer.Error is null)
        {
            IEnumerable<JsonNode?> askers = answer.FunctionResult.List("profiles").Select(profile => profile.Member("UserInfo"));
            _pending = (Session.ActiveId, [.. askers.Select(asker => FriendInfo.From(asker.Text("PlayFabId"), asker.Member("TitleInfo")))]);
        }

        return answer;
    }

    // The list is written whole, so it is read first: a request that came since the last look must not be lost.
    private async Task<AccountAnswer> DropRequestsAsync(Func<string, bool> isDropped)
    {
        AccountAnswer answer = PlayFabController.IsPlayerProgressUploadBlocked ? WriteBlocked : await LoadPendingAsync();
        List<FriendInfo> kept = [.. PendingAccounts.Where(asker => !isDropped(asker.PlayFabId))];
        // Equal counts mean that nothing was dropped, so no write is needed. With three askers and
        // one declined, two are kept and the write goes ahead.
        if (answer.Error is not null || kept.Count == PendingAccounts.Count)
            return answer;
        // Asked again because the block may have begun during the load, and WriteAsync leaves this
        // check to its caller.
        if (PlayFabController.IsPlayerProgressUploadBlocked)
            return WriteBlocked;

        // The server gets only the ids, joined by commas: askers A1 and B2 become "A1,B2".
        var data = new JsonObject { ["PendingFriendRequests"] = string.Join(',', kept.Select(asker => asker.PlayFabId)) };
        answer = await Session.WriteAsync("UpdateUserData", new() { ["Data"] = data });
        // The local list changes only after the server took the new one, so a failed write leaves
        // the request visible for another try.
        if (answer.Error is null)
            _pending = (Session.ActiveId, kept);
        return answer;
    }
}
