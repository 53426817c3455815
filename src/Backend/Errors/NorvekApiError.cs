namespace Quorvanta.Backend.Errors;

/// <summary>The backend answered with a code that means nothing special to the client.</summary>
public sealed class NorvekApiError(string code, string message, long httpStatus) : NorvekError(code, message, httpStatus);
