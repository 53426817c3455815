namespace Quorvanta.Backend.Errors;

/// <summary>No answer arrived. Also wraps exceptions from outside this family.</summary>
public sealed class NorvekNetworkError(string message, Exception? inner) : NorvekError(ErrorCodes.Network, message, 0, inner);
