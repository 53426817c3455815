namespace Quorvanta.Backend.Errors;

/// <summary>The backend refused the key, the installation secret or the token.</summary>
public sealed class NorvekAuthError(string code, string message, long httpStatus) : NorvekError(code, message, httpStatus);
