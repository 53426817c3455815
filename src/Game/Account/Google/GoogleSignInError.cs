/*
 * Pairs a failure code with its message; only the exact code "canceled" counts as cancellation.
 */
namespace Quorvanta.Game.Account;

public sealed record GoogleSignInError(string Code, string Message)
{
    public const string Canceled = "canceled";

    public bool IsCanceled => Code == Canceled;
}
