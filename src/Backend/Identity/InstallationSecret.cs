using System.Buffers.Text;
using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;

namespace Quorvanta.Backend.Identity;

/// <summary>32 random bytes as 43 characters of URL-safe base64.</summary>
internal static class InstallationSecret
{
    private const int ByteCount = 32;

    public static string GenerateInstallationSecret() => Base64Url.EncodeToString(RandomNumberGenerator.GetBytes(ByteCount));

    /// <summary>Only the canonical spelling: the decoder refuses a last character whose two spare bits are set.</summary>
    public static bool IsInstallationSecret([NotNullWhen(true)] string? text) =>
        text is { Length: 43 } && Base64Url.IsValid(text, out int decodedLength) && decodedLength == ByteCount;
}
