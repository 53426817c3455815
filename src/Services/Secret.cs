using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Quorvanta.Services;

/// <summary>
/// Tickets, tokens and passwords, of which the services keep only hashes. All of them are long and made by machines,
/// so a slow hash would protect nothing.
/// </summary>
internal static class Secret
{
    public static string Create() => Base64Url.EncodeToString(RandomNumberGenerator.GetBytes(32));

    public static string Hash(string secret) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));
}
