/*
 * Sends name, avatar, contact email, events and push token to the account, and brings its name and
 * avatar back into Prefs. The panel saves through the two ProfileEdit objects, which are handed
 * the update methods as their way to send and store a value once the account has accepted it.
 * RefreshAsync reads the account's profile and passes it to TakeOver; SettleAsync builds on that
 * to fill the gaps on either side.
 */
using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>The small things that an account holds beside the progress: name, avatar, address, events and the push token.</summary>
internal sealed class PlayerProfile(AccountSession session, WritePolicy policy, AccountLogin login, AccountPrompts prompts)
{
    /// <summary>
    /// Empty until a token has come. It is kept so that RegisterForPush, called without one after a
    /// login, still has it to send.
    /// </summary>
    private string _pushToken = "";

    public ProfileEdit Name { get; } = new(session, () => Prefs.UserDisplayName, name => Prefs.UserDisplayName = name);

    public ProfileEdit Avatar { get; } = new(session, () => Prefs.UserAvatar, Prefs.SetUserAvatar);

    public static void ClearStored()
    {
        Prefs.UserDisplayName = Prefs.UserEmail = "";
        Prefs.SetUserAvatar(ImageKeeper.DefaultAvatar);
        // The cleared values say nothing about the account, so SettleAsync has to compare the two
        // again.
        Prefs.IsProfileUnsettled = true;
    }

    /// <summary>Takes over what the account was read to have, unless the player has changed it since.</summary>
    public void TakeOver(string? name, string? avatar, (string Name, string Avatar) shownBefore)
    {
        if (session.IsStandIn)
            return;
        // If "Ana" was stored when the request left and the account answers "Lia", a stored "Ana"
        // becomes "Lia". Had the player saved "Bo" in the meantime, "Bo" would stay.
        if (name is not null && Prefs.UserDisplayName == shownBefore.Name)
            Prefs.UserDisplayName = name;
        // A blank avatar counts as none, and the one already shown before needs no storing.
        if (!string.IsNullOrWhiteSpace(avatar) && avatar != shownBefore.Avatar && Prefs.UserAvatar == shownBefore.Avatar)
            Prefs.SetUserAvatar(avatar);
    }

    public Task<ErrorType> UpdateDisplayNameAsync(string name) =>
        UpdateAsync("Display-name", "UpdateUserTitleDisplayName", new() { ["DisplayName"] = name });

    public async Task<bool> UpdateAvatarAsync(string avatar) =>
        await UpdateAsync("Avatar", "UpdateAvatarUrl", new() { ["ImageUrl"] = avatar }) == ErrorType.None;

    /// <summary>
    /// As long as name and avatar are not known to be the same here and in the account: takes over those that it has, and gives it those
    /// that it lacks.
    /// </summary>
    public async Task SettleAsync()
    {
        // The refresh stands last because it costs a call. It also does the taking over, so only
        // the values that the account lacks are left to handle below.
        if (!Prefs.IsProfileUnsettled || !session.IsLoggedIn || session.IsStandIn || await RefreshAsync() is not { } profile)
            return;

        List<AccountAnswer> answers = [];
        if (profile.Text("DisplayName") is null && Prefs.UserDisplayName.Length > 0)
            answers.Add(await session.WriteAsync("UpdateUserTitleDisplayName", new() { ["DisplayName"] = Prefs.UserDisplayName }));
        if (string.IsNullOrWhiteSpace(profile.Text("AvatarUrl")) && Prefs.UserAvatar != ImageKeeper.DefaultAvatar)
            answers.Add(await session.WriteAsync("UpdateAvatarUrl", new() { ["ImageUrl"] = Prefs.UserAvatar }));
        // Also true for an empty list, when nothing had to be sent. After a failure the flag stays
        // set, and PlayerAccount tries again after the next login or when it makes up for what was
        // missed.
        if (answers.TrueForAll(answer => answer.Error is null))
            Prefs.IsProfileUnsettled = false;
    }

    /// <summary>
    /// Gives its result through the callback once there is a login: false when the policy forbids
    /// the write or the write fails. Without a login, a toast takes the place of the callback.
    /// </summary>
    public async Task UpdateEmailAsync(string email, Action<bool> response)
    {
        if (!await login.EnsureAsync())
            prompts.ShowNetworkToast();
        else if (!policy.Allows("Contact-email update"))
            response(false);
        else
            response((await session.WriteAsync("AddOrUpdateContactEmail", new() { ["EmailAddress"] = email })).Error is null);
    }

    /// <summary>Takes over the name and the avatar that the active account has. Returns its profile, or null when none came.</summary>
    public async Task<JsonObject?> RefreshAsync()
    {
        // Noted before the wait, like the shown values, because the player may save a new name or
        // avatar while the call runs.
        string id = session.ActiveId;
        (string, string) shownBefore = (Prefs.UserDisplayName, Prefs.UserAvatar);
        AccountAnswer answer = await session.CallAsync("GetPlayerProfile", new()
        {
            ["PlayFabId"] = id,
            ["ProfileConstraints"] = ProfileConstraints.NameAndAvatar(),
        });
        if (answer.Data.Member("PlayerProfile") is not JsonObject profile)
        {
            if (answer.IsStale)
                MyDebug.Info("[GoogleOIDC] Ignoring a stale profile response from the previous PlayFab account.");
            else if (answer.Error is { } error)
                MyDebug.LogWarning($"[GoogleOIDC] Active PlayFab profile refresh failed. code={error.Name}.");
            else
                MyDebug.LogWarning("[GoogleOIDC] PlayFab returned account info without a player profile.");
            return null;
        }

        TakeOver(profile.Text("DisplayName"), profile.Text("AvatarUrl"), shownBefore);
        MyDebug.Info($"[GoogleOIDC] Active PlayFab profile refreshed for {id}.");
        return profile;
    }

    public void SendEvent(string name, IReadOnlyDictionary<string, object> body)
    {
        // Events are not kept for later: without a login this one ends in an error, and when the
        // policy forbids it, it is dropped.
        if (!session.IsLoggedIn)
        {
            session.RaiseError(PlayFabErrorCode.Unknown);
        }
        else if (policy.Allows("Player-event write"))
        {
            session.WriteAsync("WritePlayerEvent", new()
            {
                ["EventName"] = name,
                ["Body"] = new JsonObject(body.Select(entry => KeyValuePair.Create(entry.Key, ToJson(entry.Value)))),
                ["Timestamp"] = TimeController.GetCurrentTime(DateTimeKind.Utc).ToString("O"),
            }).Forget();
        }
    }

    /// <summary>A token that comes before the login is registered after it.</summary>
    public void RegisterForPush(string? token = null)
    {
        _pushToken = token ?? _pushToken;
        if (_pushToken.Length > 0 && session.IsLoggedIn && RemoteConfigController.Instance.PlayFabConfig.PushNotification
            && policy.Allows("Push-token registration"))
        {
            var request = new JsonObject { ["DeviceToken"] = _pushToken, ["SendPushNotificationConfirmation"] = true };
            session.WriteAsync("AndroidDevicePushNotificationRegistration", request).Then(session.Report);
        }
    }

    /// <summary>
    /// Keeps truth values and numbers as such and turns the rest into text. NaN and infinity become
    /// text too, since JSON has no numbers for them; null stays null.
    /// </summary>
    private static JsonNode? ToJson(object? value) => value switch
    {
        bool truth => truth,
        int or long => Convert.ToInt64(value),
        float or double when double.IsFinite(Convert.ToDouble(value)) => Convert.ToDouble(value),
        _ => value?.ToString(),
    };

    // Name and avatar are no progress: they need a login, but not the write policy.
    private async Task<ErrorType> UpdateAsync(string what, string call, JsonObject request)
    {
        if (!await login.EnsureAsync() || session.IsStandIn)
        {
            MyDebug.LogWarning($"[GoogleOIDC] {what} update denied. reason=LoginFailed.");
            return ErrorType.NoInternet;
        }

        if ((await session.WriteAsync(call, request)).Error is not { } error)
            return ErrorType.None;
        MyDebug.LogWarning($"[GoogleOIDC] {what} update failed. code={error.Name}, http={error.HttpStatus}, report={error.Report}.");
        return ErrorType.PlayfabProblem;
    }
}
