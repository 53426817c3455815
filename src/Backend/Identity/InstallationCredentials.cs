using Quorvanta.Backend.Storage;
using CredentialSet = System.Collections.Generic.SortedDictionary<string, Quorvanta.Backend.Identity.InstallationCredentialState>;

namespace Quorvanta.Backend.Identity;

/// <summary>
/// The secret of every device id that has signed in here. Device id and secret together are the player, so a secret is stored before
/// it is sent and is never replaced by a fresh one. Once loaded, it is used with the client's lock held.
/// </summary>
internal sealed class InstallationCredentials(ClientStorage storage, HeldIdentity held)
{
    private const string Record = "installation-credential";

    private CredentialSet _entries = new(StringComparer.Ordinal);
    private bool _isCorrupt;

    public InstallationCredentialState? Find(string deviceId) => _entries.GetValueOrDefault(deviceId);

    /// <summary>After the device id, to which a record of the first version belongs.</summary>
    public void HydrateInstallationCredential()
    {
        string? text = storage.SafeGet(Record, out Exception? failure);
        try
        {
            if (text is not null)
                _entries = Parse(NorvekJson.DeserializeObject(text));
        }
        catch (FormatException e)
        {
            failure = e;
        }

        if (failure is not null)
        {
            // Unreadable is not absent. The record stays, for it may yet be repaired; a new secret would make the player a stranger.
            _isCorrupt = true;
            storage.Report("Ignored corrupt persisted installation credential", failure);
        }
        else if (held.DeviceId is null && _entries.Count == 1)
        {
            held.AdoptDevice(_entries.Keys.Single());
        }
    }

    public InstallationCredentialState EnsureInstallationSecretPersisted(string deviceId)
    {
        if (_isCorrupt)
            throw new NorvekStorageError("Installation credential is unavailable; identity authentication was not sent");
        if (Find(deviceId) is { } known)
            return known;

        var created = new InstallationCredentialState(InstallationSecret.GenerateInstallationSecret());
        _entries.Add(deviceId, created);
        if (storage.Persist("Unable to persist installation credential; identity request was not sent", (Record, Serialize())) is { } error)
        {
            _entries.Remove(deviceId);
            throw error;
        }

        return created;
    }

    /// <summary>The backend has accepted the pending secret.</summary>
    public void PersistRotatedCredentialWithIdentity(PlayerIdentity identity, string pendingSecret)
    {
        if (Find(identity.DeviceId)?.PendingSecret != pendingSecret)
            throw new NorvekProtocolError("Installation credential rotation completed without matching local state");

        _entries[identity.DeviceId] = new InstallationCredentialState(pendingSecret);
        storage.Persist(
            "Unable to persist rotated installation identity",
            (HeldIdentity.DeviceRecord, identity.DeviceId),
            (Record, Serialize()),
            (HeldIdentity.IdentityRecord, HeldIdentity.SerializeIdentity(identity)));
    }

    /// <summary>The backend has refused the pending secret, and accepted the current one.</summary>
    public void MarkPendingCredentialForOtpRetry(string deviceId, string pendingSecret)
    {
        if (Find(deviceId) is not { } entry || entry.PendingSecret != pendingSecret)
            return;

        _entries[deviceId] = new InstallationCredentialState(entry.CurrentSecret, pendingSecret, pendingRecoveryFirst: false);
        storage.Persist("Unable to persist installation credential", (Record, Serialize()));
    }

    private static CredentialSet ParseSet(JsonMap record)
    {
        if (record.GetValueOrDefault("credentials") is not List<object?> { Count: > 0 } elements)
            throw new FormatException("Invalid installation credential set");

        var entries = new CredentialSet(StringComparer.Ordinal);
        foreach (object? element in elements)
        {
            JsonMap entry = element as JsonMap ?? throw new FormatException(InstallationCredentialState.InvalidEntry);
            string? deviceId = entry.StringValue("device_id");
            if (!DeviceIds.IsValidDeviceId(deviceId) || entries.ContainsKey(deviceId))
                throw new FormatException("Invalid installation credential device binding");
            entries.Add(deviceId, InstallationCredentialState.Parse(entry));
        }

        return entries;
    }

    private CredentialSet Parse(JsonMap record) => record.LongValue("version") switch
    {
        null => throw new FormatException("Invalid installation credential record"),
        1 when held.DeviceId is { } deviceId => new(StringComparer.Ordinal) { [deviceId] = InstallationCredentialState.Parse(record) },
        1 => throw new FormatException("Legacy installation credential has no device binding"),
        2 => ParseSet(record),
        _ => throw new FormatException("Unsupported installation credential version"),
    };

    private string Serialize() => NorvekJson.Serialize(new JsonMap
    {
        ["version"] = 2,
        ["credentials"] = _entries.Select(entry => entry.Value.ToJsonObject(entry.Key)).ToList(),
    });
}
