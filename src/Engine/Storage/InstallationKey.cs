using System.Security.Cryptography;

namespace Quorvanta.Engine.Storage;

/// <summary>The secret behind the encrypted half of the store, made at the first start.</summary>
internal static class InstallationKey
{
    public const int Length = 64;

    private const string MarkName = "installation_key_mark";

    public static byte[] Create() => RandomNumberGenerator.GetBytes(Length);

    /// <summary>None when the file is missing or cannot be a key.</summary>
    public static byte[]? Read(string path) =>
        File.Exists(path) && new FileInfo(path).Length == Length ? File.ReadAllBytes(path) : null;

    /// <summary>Whatever lay in its place is kept aside.</summary>
    public static void Write(string path, byte[] key)
    {
        if (File.Exists(path))
            File.Move(path, path + ".damaged", overwrite: true);
        AtomicFile.Write(path, key);
    }

    /// <summary>The row by which a store knows a key as its own: one half of the key finds it, and the other decrypts it.</summary>
    public static (RowKey Key, byte[] Value) Mark(byte[] key)
    {
        var cipher = new RowCipher(key);
        return (cipher.Hide(MarkName), cipher.Encrypt(MarkName, 1L));
    }

    public static bool IsMarkedIn(StoreImage image, byte[] key)
    {
        var cipher = new RowCipher(key);
        return image.Rows.TryGetValue(cipher.Hide(MarkName), out object? mark) && cipher.TryDecrypt(MarkName, mark) is not null;
    }
}
