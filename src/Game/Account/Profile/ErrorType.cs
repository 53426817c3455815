namespace Quorvanta.Game.Account;

/// <summary>Why a name was not saved.</summary>
public enum ErrorType { None, NoInternet, PlayfabProblem, LengthProblem }
