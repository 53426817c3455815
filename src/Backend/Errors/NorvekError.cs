namespace Quorvanta.Backend.Errors;

/// <summary>Every failure of the client: thrown where the caller can act on it, otherwise reported to the error listener.</summary>
public class NorvekError(string code, string message, long httpStatus = 0, Exception? inner = null) : Exception(message, inner)
{
    public string Code { get; } = code;

    /// <summary>0 unless the error is an answer's.</summary>
    public long HttpStatus { get; } = httpStatus;

    /// <summary>An identity hand-off ended with this error, so it says nothing about the events that waited for it.</summary>
    internal bool EndedHandoff { get; set; }

    internal static NorvekError Normalize(Exception? error, string fallbackMessage) =>
        error as NorvekError ?? new NorvekNetworkError(fallbackMessage, error);

    internal static NorvekError ErrorFromResponse(NorvekHttpResponse response, string operation)
    {
        long status = response.Status;
        JsonMap body;
        try
        {
            body = NorvekJson.DeserializeObject(response.Text);
        }
        catch (FormatException e)
        {
            return new NorvekProtocolError(Invariant($"{operation} failed with HTTP {status} and malformed JSON"), e, status);
        }

        if (body.GetValueOrDefault("error") is not JsonMap error
            || error.StringValue("code") is not { } code
            || error.StringValue("message") is not { } message)
            return new NorvekProtocolError($"{operation} returned an invalid error envelope", null, status);

        return code switch
        {
            ErrorCodes.InvalidKey or ErrorCodes.WrongKeyType or ErrorCodes.ExpiredToken or ErrorCodes.TenantMismatch =>
                new NorvekAuthError(code, message, status),
            ErrorCodes.InvalidRequest => new NorvekValidationError(code, message, status),
            _ => new NorvekApiError(code, message, status),
        };
    }
}
