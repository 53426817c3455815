namespace Quorvanta.Backend.Errors;

/// <summary>The storage failed, or held a record that cannot be trusted.</summary>
public sealed class NorvekStorageError(string message, Exception? inner = null) : NorvekError(ErrorCodes.Storage, message, 0, inner);
