namespace Quorvanta.Core.Tracking;

/// <summary>The channel of push messages. Its events may come on any thread; listen to <see cref="FirebaseMessagingService"/>.</summary>
public interface IPushMessaging
{
    event Action<IReadOnlyDictionary<string, string>>? MessageReceived;

    event Action<string>? TokenReceived;

    /// <summary>Fails when the device has no token.</summary>
    Task<string> GetTokenAsync();
}
