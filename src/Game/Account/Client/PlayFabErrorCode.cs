namespace Quorvanta.Game.Account;

/// <summary>Why a call to the account service failed, by the service's own names and numbers. It has more than these.</summary>
public enum PlayFabErrorCode
{
    Unknown = 1,
    ConnectionError = 2,
    UnkownError = 500,
    InvalidParams = 1000,
    AccountNotFound = 1001,
    InvalidUsernameOrPassword = 1003,
    AccountAlreadyLinked = 1011,
    UnknownError = 1039,
    InvalidBuyerInfo = 1066,
    NotAuthenticated = 1074,
    NotAuthorized = 1089,
    ServiceUnavailable = 1123,
    DownstreamServiceUnavailable = 1127,
    LinkedIdentifierAlreadyClaimed = 1184,
    IdentifierAlreadyClaimed = 1238,
    PartyError = 1431,
    GoogleAPIServiceUnavailable = 1534,
}
