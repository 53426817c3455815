using System.Security.Cryptography;

namespace Quorvanta.Engine.Storage;

/// <summary>The secret behind the encrypted half of the store, made at the first start.</summary>
internal static class InstallationKey
{
    public const int Length = 64;

    public static byte[] Create() => RandomNumberGenerator.GetBytes(Length);

    /// <param name="isExpected">There is data from an earlier run, so a missing key is a loss.</param>
    public static byte[] LoadOrCreate(string path, bool isExpected, Action<string> logError)
    {
        if (File.Exists(path))
        {
            byte[] stored = File.ReadAllBytes(path);
            if (stored.Length == Length)
                return stored;
            File.Move(path, path + ".damaged", overwrite: true);
        }

        // Rows written under the lost key stay in the store, unseen, in case a backup brings the key back.
        if (isExpected)
            logError("[Store] The installation key is missing or damaged. Encrypted values start afresh.");

        byte[] key = Create();
        AtomicFile.Write(path, key);
        return key;
    }
}
