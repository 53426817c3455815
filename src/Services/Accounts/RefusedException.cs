namespace Quorvanta.Services.Accounts;

/// <summary>Ends a call with an error answer, and undoes what it has written.</summary>
public sealed class RefusedException(Refusal refusal, string message) : Exception(message)
{
    public Refusal Refusal => refusal;
}
