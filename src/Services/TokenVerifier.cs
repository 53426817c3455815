using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Quorvanta.Services;

/// <summary>Checks the signed tokens with which the game proves that a request is its own.</summary>
public sealed class TokenVerifier(ServiceContext context)
{
    /// <summary>The claims of a token, or null when it is malformed or signed by somebody else.</summary>
    public JsonElement? Verify(string? token)
    {
        if (token?.Split('.') is not [string header, string payload, string signature])
            return null;

        try
        {
            JsonElement claims = JsonElement.Parse(Base64Url.DecodeFromChars(payload));
            byte[] key = HKDF.DeriveKey(
                HashAlgorithmName.SHA512,
                Encoding.ASCII.GetBytes(context.Setting("Signing.Key")),
                HMACSHA512.HashSizeInBytes,
                claims.GetProperty("salt").GetBytesFromBase64(),
                Encoding.ASCII.GetBytes(context.Setting("Signing.Issuer")));
            byte[] expected = HMACSHA512.HashData(key, Encoding.UTF8.GetBytes($"{header}.{payload}"));
            return CryptographicOperations.FixedTimeEquals(expected, Base64Url.DecodeFromChars(signature)) ? claims : null;
        }
        catch (Exception e) when (e is FormatException or JsonException or KeyNotFoundException or InvalidOperationException)
        {
            return null;
        }
    }
}
