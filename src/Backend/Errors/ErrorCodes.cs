namespace Quorvanta.Backend.Errors;

/// <summary>The values of <see cref="NorvekError.Code"/> that the client makes or acts on. The backend may send others.</summary>
public static class ErrorCodes
{
    public const string Validation = "ERR_SDK_VALIDATION";
    public const string Closed = "ERR_SDK_CLOSED";
    public const string QueueFull = "ERR_SDK_QUEUE_FULL";
    public const string Storage = "ERR_SDK_STORAGE";
    public const string Network = "ERR_SDK_NETWORK";
    public const string Protocol = "ERR_SDK_PROTOCOL";
    public const string NotIdentified = "ERR_SDK_NOT_IDENTIFIED";

    public const string InvalidKey = "ERR_AUTH_INVALID_KEY";
    public const string WrongKeyType = "ERR_AUTH_WRONG_KEY_TYPE";
    public const string ExpiredToken = "ERR_AUTH_EXPIRED_TOKEN";
    public const string TenantMismatch = "ERR_AUTH_TENANT_MISMATCH";
    public const string InvalidRequest = "ERR_VALIDATION";
}
