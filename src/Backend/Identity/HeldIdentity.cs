using Quorvanta.Backend.Storage;

namespace Quorvanta.Backend.Identity;

/// <summary>The device id and identity in use, and their two records. Once loaded, it is used with the client's lock held.</summary>
internal sealed class HeldIdentity(ClientStorage storage)
{
    public const string DeviceRecord = "device";
    public const string IdentityRecord = "identity";

    public string? DeviceId { get; private set; }

    /// <summary>May have expired.</summary>
    public PlayerIdentity? Identity { get; private set; }

    public static string SerializeIdentity(PlayerIdentity identity) => NorvekJson.Serialize(new JsonMap
    {
        ["version"] = 1,
        ["player_id"] = identity.PlayerId,
        ["token"] = identity.Token,
        ["expires_at"] = identity.ExpiresAt.FormatUtc(),
        ["device_id"] = identity.DeviceId,
    });

    public void HydrateDeviceAndIdentity()
    {
        string? storedDevice = storage.SafeGet(DeviceRecord);
        if (DeviceIds.IsValidDeviceId(storedDevice))
            DeviceId = storedDevice;
        else if (storedDevice is not null)
            storage.Drop(DeviceRecord, "Ignored corrupt persisted device identity");

        storage.Hydrate(IdentityRecord, "Ignored corrupt persisted player identity", record =>
        {
            string? device = record.StringValue("device_id");
            if (record.LongValue("version") != 1
                || !DeviceIds.IsValidDeviceId(device)
                || (DeviceId ?? device) != device
                || PlayerIdentity.Read(record, device) is not { } identity)
                throw new FormatException("Invalid identity record");
            Hold(identity);
        });
    }

    public void AdoptDevice(string deviceId)
    {
        DeviceId = deviceId;
        storage.SafeSet(DeviceRecord, deviceId);
        storage.SafeSave();
    }

    public void Hold(PlayerIdentity identity) => (DeviceId, Identity) = (identity.DeviceId, identity);

    public bool TryPersistDeviceAndIdentity(PlayerIdentity identity) => storage.Persist(
        "Unable to persist player identity", (DeviceRecord, identity.DeviceId), (IdentityRecord, SerializeIdentity(identity))) is null;

    /// <summary>
    /// The token stays in memory, marked as expired. Should the sign-in that follows fail, the next batch carries it again and so
    /// asks for another refresh; a batch without any token never would.
    /// </summary>
    public void Expire()
    {
        if (Identity is { } identity)
            Identity = new PlayerIdentity(identity.PlayerId, identity.Token, DateTimeOffset.MinValue, identity.DeviceId);
        storage.SafeDelete(IdentityRecord);
    }
}
