using System.Security.Cryptography;

namespace Quorvanta.Engine.Storage;

/// <summary>The secret behind the encrypted half of the store, made at the first start.</summary>
internal static class InstallationKey
{
    public const int Length = 64;

    public static byte[] LoadOrCreate(string path, Action<string> logError)
    {
        if (File.Exists(path))
        {
            byte[] stored = File.ReadAllBytes(path);
            if (stored.Length == Length)
                return stored;

            // Rows written under the lost key stay in the store, unseen, in case a backup brings the key back.
            logError("[Store] The installation key is damaged. Encrypted values start afresh.");
        }

        byte[] key = RandomNumberGenerator.GetBytes(Length);
        AtomicFile.Write(path, key);
        return key;
    }
}
