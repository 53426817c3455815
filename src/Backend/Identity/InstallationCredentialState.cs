using static Quorvanta.Backend.Identity.InstallationSecret;

namespace Quorvanta.Backend.Identity;

/// <summary>The secrets of one device id. Not a record, whose text form would carry them into logs.</summary>
internal sealed class InstallationCredentialState(string currentSecret, string? pendingSecret = null, bool pendingRecoveryFirst = false)
{
    public const string InvalidEntry = "Invalid installation credential entry";

    private const string RecoveryFirst = "recovery-first";
    private const string OtpRetryOnly = "otp-retry-only";

    /// <summary>The one the backend is known to accept.</summary>
    public string CurrentSecret { get; } = currentSecret;

    /// <summary>Waits to replace the current one. It only ever comes from a stored record.</summary>
    public string? PendingSecret { get; } = pendingSecret;

    /// <summary>Whether a sign-in tries the pending secret first. Otherwise it is kept, but not tried.</summary>
    public bool PendingRecoveryFirst { get; } = pendingRecoveryFirst;

    public static InstallationCredentialState Parse(JsonMap entry)
    {
        string? current = entry.StringValue("current_secret");
        string? pending = entry.StringValue("pending_secret");
        string? mode = entry.StringValue("pending_mode");
        bool isPendingValid = entry.GetValueOrDefault("pending_secret") is null
            ? mode is null
            : IsInstallationSecret(pending) && pending != current && mode is RecoveryFirst or OtpRetryOnly;
        return entry.LongValue("version") == 1 && IsInstallationSecret(current) && isPendingValid
            ? new InstallationCredentialState(current, pending, mode == RecoveryFirst)
            : throw new FormatException(InvalidEntry);
    }

    public JsonMap ToJsonObject(string deviceId)
    {
        var entry = new JsonMap { ["version"] = 1, ["device_id"] = deviceId, ["current_secret"] = CurrentSecret };
        if (PendingSecret is not null)
        {
            entry["pending_secret"] = PendingSecret;
            entry["pending_mode"] = PendingRecoveryFirst ? RecoveryFirst : OtpRetryOnly;
        }

        return entry;
    }
}
