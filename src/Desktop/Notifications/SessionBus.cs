/*
 * Shows and closes messages by D-Bus calls, and raises Answered for the signals that come back.
 * ConnectAsync has to finish first, and its failures reach the caller; those of the later calls
 * end as a warning. A showing asks what the service can do, escapes the body to suit, and returns
 * the sender and number from the reply. Signals go through the same ReadMessage, so an answer
 * compares equal to the message it belongs to.
 */
using Tmds.DBus.Protocol;

namespace Quorvanta.Desktop.Notifications;

/// <summary>Speaks to <c>org.freedesktop.Notifications</c>, as every Linux desktop offers it.</summary>
internal sealed class SessionBus(string address, Action<string> warn) : IDesktopMessages, IDisposable
{
    private const string Service = "org.freedesktop.Notifications";
    private const string ObjectPath = "/org/freedesktop/Notifications";
    private const string ClickAction = "default";
    private const int NeverExpires = 0;

    /// <summary>
    /// Holds for each of the two calls of a showing, so one can take 50 seconds, less than the two
    /// minutes that a newer delivery waits for the lock.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(25);

    private readonly DBusConnection _connection = new(address);

    /// <summary>
    /// Delivery subscribes before DeliveryProcess does, so an answer is queued by the time the bell
    /// wakes the loop to look for it.
    /// </summary>
    public event Action<ShownMessage, bool>? Answered;

    /// <summary>Null where there is no session bus.</summary>
    public static string? Address =>
        OperatingSystem.IsLinux() && Environment.GetEnvironmentVariable("DBUS_SESSION_BUS_ADDRESS") is { } named
            && named.StartsWith("unix:", StringComparison.Ordinal) ? named : null;

    /// <summary>Ends when the session does.</summary>
    public Task Disconnected => _connection.DisconnectedAsync();

    public async Task ConnectAsync()
    {
        await _connection.ConnectAsync();
        // Both watches stand before anything is shown, or an early answer would be missed.
        await WatchAsync("ActionInvoked", isClick: true);
        await WatchAsync("NotificationClosed", isClick: false);
    }

    public async Task<ShownMessage?> TryShowAsync(ScheduledNotification notification)
    {
        try
        {
            // Asked for every message, since another service may have taken over since the last.
            string[] abilities = await _connection.CallMethodAsync(
                CapabilitiesCall(), static (reply, _) => reply.GetBodyReader().ReadArrayOfString()).WaitAsync(Patience);
            return await _connection.CallMethodAsync(NotifyCall(notification, BodyFor(notification.Body, abilities)), ReadMessage)
                .WaitAsync(Patience);
        }
        catch (Exception e) when (e is DBusExceptionBase or TimeoutException)
        {
            warn($"A notification could not be shown: {e.Message}");
            // Delivery then leaves the entry unshown and tries again, after a minute at the
            // latest.
            return null;
        }
    }

    public async Task TakeBackAsync(ShownMessage message)
    {
        try
        {
            // Messages are taken back one after another, also on the way out: with a silent
            // service, three would take six seconds.
            await _connection.CallMethodAsync(CloseCall(message)).WaitAsync(TimeSpan.FromSeconds(2));
        }
        catch (Exception e) when (e is DBusExceptionBase or TimeoutException)
        {
            warn($"A notification could not be taken back: {e.Message}");
        }
    }

    public void Dispose() => _connection.Dispose();

    /// <summary>A title is never markup, and a service without markup would show the escapes.</summary>
    internal static string BodyFor(string body, string[] abilities) =>
        abilities.Contains("body-markup") ? body.Replace("&", "&amp;").Replace("<", "&lt;") : body;

    /// <summary>
    /// Fits the reply and both signals, as each body begins with the number; what follows it in a
    /// signal is not read.
    /// </summary>
    private static ShownMessage ReadMessage(Message message, object? _) =>
        new(message.SenderAsString ?? "", message.GetBodyReader().ReadUInt32());

    // The watch lasts as long as the connection.
    private async Task WatchAsync(string signal, bool isClick) =>
        await _connection.WatchSignalAsync(null, ObjectPath, Service, signal, ReadMessage, (Notification<ShownMessage> heard) =>
        {
            if (heard.HasValue)
                Answered?.Invoke(heard.Value, isClick);
        }, ObserverFlags.None, emitOnCapturedContext: false);

    private MessageBuffer CapabilitiesCall()
    {
        using MessageWriter call = _connection.GetMessageWriter();
        call.WriteMethodCallHeader(Service, ObjectPath, Service, "GetCapabilities");
        return call.CreateMessage();
    }

    private MessageBuffer NotifyCall(ScheduledNotification notification, string body)
    {
        using MessageWriter call = _connection.GetMessageWriter();
        // The writes below must keep to the order and types of this signature.
        call.WriteMethodCallHeader(Service, ObjectPath, Service, "Notify", "susssasa{sv}i");
        call.WriteString("Quorvanta");
        call.WriteUInt32(0); // It replaces none.
        call.WriteString(notification.Icon == "" ? "" : Path.Combine(AppOptions.ShippedContent, "pictures", notification.Icon + ".png"));
        call.WriteString(notification.Title);
        call.WriteString(body);
        // Actions come in pairs of key and label; a click on the message itself invokes the key
        // "default".
        call.WriteArray(new[] { ClickAction, "Quorvanta" });
        call.WriteDictionary(new Dictionary<string, VariantValue> { ["desktop-entry"] = "quorvanta" });
        call.WriteInt32(NeverExpires);
        return call.CreateMessage();
    }

    private MessageBuffer CloseCall(ShownMessage message)
    {
        using MessageWriter call = _connection.GetMessageWriter();
        // Sent to the very sender that showed it, not to the well-known name: after a restart the
        // same number may belong to another program's message.
        call.WriteMethodCallHeader(message.Service, ObjectPath, Service, "CloseNotification", "u");
        call.WriteUInt32(message.Number);
        return call.CreateMessage();
    }
}
