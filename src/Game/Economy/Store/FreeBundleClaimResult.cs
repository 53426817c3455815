/*
 * Reports a claim's outcome; a null reason, as in the default value, means success.
 */
namespace Quorvanta.Game.Economy.Store;

public readonly record struct FreeBundleClaimResult(string? FailureReason)
{
    public bool Succeeded => FailureReason is null;
}
