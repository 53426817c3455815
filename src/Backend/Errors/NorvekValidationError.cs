namespace Quorvanta.Backend.Errors;

/// <summary>Options, a device id, an event or a request broke a rule: one checked here, or one of the backend's.</summary>
public sealed class NorvekValidationError(string code, string message, long httpStatus = 0) : NorvekError(code, message, httpStatus)
{
    /// <summary>A local check.</summary>
    internal static void Require(bool condition, string message)
    {
        if (!condition)
            throw new NorvekValidationError(ErrorCodes.Validation, message);
    }
}
