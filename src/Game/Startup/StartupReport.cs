/*
 * Collects the outcome of the start and sends it as a custom event. StartupAttempt sets the flags
 * as its steps and callbacks end, and StartupSequence calls SendAsync, without awaiting it, once
 * the first view is up. A try that fails sends nothing itself, but the flags it set stay and go
 * out after a later success.
 */
using System.Text.Json.Nodes;
using Quorvanta.Game.Account;

namespace Quorvanta.Game.Startup;

/// <summary>
/// How the start went, for the account service. One for the whole run: a second attempt overwrites only what it
/// learns anew.
/// </summary>
internal sealed class StartupReport
{
    public bool LevelsLoaded { get; set; }
    public bool WentOnline { get; set; }
    public bool PushMessagingReady { get; set; }
    /// <summary>
    /// Only ever set to true: if the first try times out and the second does not, the event still
    /// says true.
    /// </summary>
    public bool TimedOut { get; set; }
    public bool ConfigurationReceived { get; set; }

    /// <summary>Waits for the login, without which the event would be dropped.</summary>
    public async Task SendAsync()
    {
        await Wait.Until(() => !PlayFabController.IsLoggingIn);
        DeviceFacts device = App.Current.Device;
        // Each value must be a bool or a string, because the loop below casts whatever is not a
        // bool to string; an int would throw an InvalidCastException.
        var body = new Dictionary<string, object>
        {
            ["SuccessfulAssetBundle"] = LevelsLoaded,
            ["Internet"] = WentOnline,
            ["PlayFabLogin"] = PlayFabController.IsLogin,
            ["InternetTime"] = TimeController.IsNetTime,
            ["FireBaseInitialize"] = PushMessagingReady,
            ["TimeOut"] = TimedOut,
            ["OurRemoteConfigRecieved"] = ConfigurationReceived,
            ["BuildType"] = Utils.GetBuildType(),
            ["DeviceModel"] = device.Model,
            ["DeviceName"] = device.Name,
            ["DeviceType"] = device.DeviceClass,
            ["Platform"] = DeviceFacts.Platform,
            ["Version"] = " ",
            ["EngineVersion"] = " ",
            ["PlayfabId"] = Prefs.FullPlayFabId,
        };
        // Goes to the log only; the event carries just the body.
        var downloads = new JsonObject
        {
            ["LevelsVersion"] = "1",
            ["LevelsDownloadFinished"] = LevelsLoaded,
            ["DailyChallengeVersion"] = "1",
            ["DailyChallengeDownloadFinished"] = LevelsLoaded,
            ["BundleLanguage"] = LanguageHandler.CurrentLanguage,
            ["SuggestLevelsDownloadFinished"] = LevelsLoaded,
        };

        var intro = new JsonObject();
        foreach ((string key, object value) in body)
            intro[key] = value is bool flag ? flag : (string)value;
        MyDebug.Info($"Intro data: {intro.ToJsonString()}");
        MyDebug.Info($"AssetBundle data: {downloads.ToJsonString()}");
        PlayFabController.SendCustomEvent("IntroPassed", body);
    }
}
