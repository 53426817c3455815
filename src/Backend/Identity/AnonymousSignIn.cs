/*
 * Signs a device in with its stored secret, or with a pending replacement when the credentials say
 * to try that one first. The client's lock is held only while credentials are read or changed, and
 * requests are awaited outside it. A pending secret that the backend accepts becomes the current
 * one; one refused as an invalid key is set aside, but only after the current secret has worked.
 */
using Quorvanta.Backend.Delivery;

namespace Quorvanta.Backend.Identity;

/// <summary>Trades a device id and its installation secret for a player identity.</summary>
internal sealed class AnonymousSignIn(ClientLifetime lifetime, InstallationCredentials credentials, BackendApi api, INorvekClock clock)
{
    private const string Operation = "identify";

    public async Task<PlayerIdentity> AuthenticateAnonymousAsync(string deviceId, CancellationToken cancellation)
    {
        InstallationCredentialState secrets;
        lock (lifetime.Gate)
            secrets = credentials.EnsureInstallationSecretPersisted(deviceId);
        if (secrets is not { PendingRecoveryFirst: true, PendingSecret: { } pending })
            return await SendAnonymousWithSecretAsync(deviceId, secrets.CurrentSecret, cancellation);

        PlayerIdentity identity;
        try
        {
            identity = await SendAnonymousWithSecretAsync(deviceId, pending, cancellation);
            lock (lifetime.Gate)
                credentials.PersistRotatedCredentialWithIdentity(identity, pending);
        }
        catch (NorvekAuthError e) when (e.Code == ErrorCodes.InvalidKey)
        {
            // If this attempt fails too, its error leaves the method before the mark below is
            // made, so the pending secret stays first in line for the next sign-in.
            identity = await SendAnonymousWithSecretAsync(deviceId, secrets.CurrentSecret, cancellation);
            lock (lifetime.Gate)
                credentials.MarkPendingCredentialForOtpRetry(deviceId, pending);
        }

        return identity;
    }

    private async Task<PlayerIdentity> SendAnonymousWithSecretAsync(string deviceId, string secret, CancellationToken cancellation)
    {
        var body = new JsonMap { ["device_id"] = deviceId, ["installation_secret"] = secret };
        JsonMap answer = await api.CallAsync(Operation, () => api.Post(NorvekClient.SignInPath, body), cancellation);
        // The device id is the caller's, not one read from the answer. An identity that expires
        // exactly now is already refused.
        return PlayerIdentity.Read(answer, deviceId) is { } identity && identity.ExpiresAt > clock.UtcNow
            ? identity
            : throw new NorvekProtocolError($"{Operation} returned an invalid or expired identity");
    }
}
