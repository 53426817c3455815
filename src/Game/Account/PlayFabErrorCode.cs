namespace Quorvanta.Game.Account;

/// <summary>Why a call to the account service failed, by the service's own numbers.</summary>
public enum PlayFabErrorCode
{
    Unknown = 1,
}
