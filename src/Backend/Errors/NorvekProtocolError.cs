namespace Quorvanta.Backend.Errors;

/// <summary>An answer cannot be understood, or a request cannot be made within the backend's limits.</summary>
public sealed class NorvekProtocolError(string message, Exception? inner = null, long httpStatus = 0)
    : NorvekError(ErrorCodes.Protocol, message, httpStatus, inner);
