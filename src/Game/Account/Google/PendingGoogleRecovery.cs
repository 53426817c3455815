namespace Quorvanta.Game.Account;

/// <summary>Another account that the player may switch to. Not a C# record, whose ToString would put the token into a log line.</summary>
internal sealed class PendingGoogleRecovery(string localId, string remoteId, string idToken, ProgressSnapshot progress)
{
    public string LocalPlayFabId => localId;

    public string RemotePlayFabId => remoteId;

    public string GoogleIdToken => idToken;

    public ProgressSnapshot Progress => progress;

    /// <summary>The service does not take the token any more, as an hour after the sign-in. Only a new sign-in helps.</summary>
    public bool IsRefused { get; set; }

    /// <summary>What the player will have after accepting.</summary>
    public LevelToRetrieveModel Outcome => progress.CompleteFor(remoteId).ToRecoveryModel();
}
