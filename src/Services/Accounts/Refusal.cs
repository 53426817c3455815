namespace Quorvanta.Services.Accounts;

/// <summary>Why the service says no. Names and numbers go over the wire.</summary>
public enum Refusal
{
    InvalidParams = 1000,
    AccountNotFound = 1001,
    InvalidUsernameOrPassword = 1003,
    InvalidTitleId = 1004,
    UsernameNotAvailable = 1009,
    AccountAlreadyLinked = 1011,
    InsufficientFunds = 1059,
    NotAuthenticated = 1074,
    CloudScriptNotFound = 1136,
    LinkedIdentifierAlreadyClaimed = 1184,
    IdentifierAlreadyClaimed = 1238,
    InvalidIdentityProviderToken = 1264,
}
