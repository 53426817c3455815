namespace Quorvanta.Game.Account;

/// <summary>How a sign-in with Google ended. There is recovery data only when the identity belongs to another account.</summary>
public sealed record GoogleCloudLinkResult(
    GoogleCloudLinkState State, LevelToRetrieveModel? RecoveryData, GoogleCloudLinkFailureReason FailureReason)
{
    public static GoogleCloudLinkResult Linked() => new(GoogleCloudLinkState.Linked, null, GoogleCloudLinkFailureReason.None);

    public static GoogleCloudLinkResult Recovery(LevelToRetrieveModel data) =>
        new(GoogleCloudLinkState.RecoveryAvailable, data, GoogleCloudLinkFailureReason.None);

    public static GoogleCloudLinkResult Failed(GoogleCloudLinkFailureReason reason) => new(GoogleCloudLinkState.Failed, null, reason);
}
