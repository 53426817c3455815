using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Quorvanta.Core.Configuration;

/// <summary>
/// Makes the JSON Web Tokens by which the web services know a request as the game's. Each has its own salt, and
/// so its own key.
/// </summary>
public static class Signer
{
    private const int SaltLength = 64;
    private const string Header = """{"typ":"JWT","alg":"HS512"}""";

    /// <summary>The default encoder would escape the "+" of the salt.</summary>
    internal static JsonSerializerOptions Json { get; } = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>Adds "salt" and "iss" to the payload and signs it.</summary>
    /// <exception cref="InvalidOperationException">No signing key is set.</exception>
    public static string GetJWT(JsonObject payload)
    {
        Settings settings = App.Current.Settings;
        return Sign(payload, RandomNumberGenerator.GetBytes(SaltLength), settings.Get("Signing.Key"), settings.Get("Signing.Issuer"));
    }

    internal static string Sign(JsonObject payload, byte[] salt, string masterKey, string issuer)
    {
        if (masterKey.Length == 0)
            throw new InvalidOperationException("No signing key is set.");

        payload.Add("salt", Convert.ToBase64String(salt));
        payload.Add("iss", issuer);
        byte[] key = HKDF.DeriveKey(
            HashAlgorithmName.SHA512, Encoding.ASCII.GetBytes(masterKey), HMACSHA512.HashSizeInBytes,
            salt, Encoding.ASCII.GetBytes(issuer));
        string signed = $"{Segment(Header)}.{Segment(payload.ToJsonString(Json))}";
        return $"{signed}.{Base64Url.EncodeToString(HMACSHA512.HashData(key, Encoding.UTF8.GetBytes(signed)))}";
    }

    private static string Segment(string json) => Base64Url.EncodeToString(Encoding.UTF8.GetBytes(json));
}
