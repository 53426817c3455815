/*
 * Accepts device ids of 1 to 128 characters from space to tilde; null, empty, control and
 * non-ASCII text is refused.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Backend.Identity;

internal static class DeviceIds
{
    public static bool IsValidDeviceId([NotNullWhen(true)] string? value) =>
        value is { Length: >= 1 and <= 128 } && !value.AsSpan().ContainsAnyExceptInRange(' ', '~');

    public static void ValidateDeviceId(string value) =>
        NorvekValidationError.Require(IsValidDeviceId(value), "deviceId must be 1-128 printable ASCII characters");
}
