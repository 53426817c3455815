/*
 * Splits the installation key in two: the first 32 bytes encrypt values, the rest key the hash of
 * names. A caller finds a row under its hashed name, then gives the clear name again to decrypt
 * it. That name is authenticated along with the value, so a row copied under another name does not
 * decrypt.
 */
using System.Security.Cryptography;
using System.Text;

namespace Quorvanta.Engine.Storage;

/// <summary>Hides names behind a keyed hash and values behind AES-GCM, bound to their name. Not thread-safe.</summary>
internal sealed class RowCipher(byte[] installationKey)
{
    private const int NonceLength = 12;
    private const int TagLength = 16;
    private const int HeadLength = NonceLength + TagLength;
    private const char NumberMark = '#';
    private const char TextMark = '"';

    private readonly AesGcm _aes = new(installationKey.AsSpan(..32), TagLength);

    public RowKey Hide(string name) =>
        new(IsEncrypted: true, Convert.ToHexString(HMACSHA256.HashData(installationKey.AsSpan(32..), Encoding.UTF8.GetBytes(name)), 0, 16));

    /// <summary>
    /// The row is nonce, tag, then ciphertext. The first clear character records the type: 5L
    /// becomes #5, and its row takes 12 + 16 + 2 = 30 bytes.
    /// </summary>
    public byte[] Encrypt(string name, object value)
    {
        byte[] clear = Encoding.UTF8.GetBytes(FormattableString.Invariant($"{(value is long ? NumberMark : TextMark)}{value}"));
        byte[] row = new byte[HeadLength + clear.Length];
        Span<byte> nonce = row.AsSpan(..NonceLength);
        RandomNumberGenerator.Fill(nonce);
        _aes.Encrypt(nonce, clear, row.AsSpan(HeadLength..), row.AsSpan(NonceLength..HeadLength), Encoding.UTF8.GetBytes(name));
        return row;
    }

    /// <summary>None when the row is damaged, or was written under another key.</summary>
    public object? TryDecrypt(string name, object stored)
    {
        // Even an empty string is stored with its type mark, so a row has at least 29 bytes, and
        // clear[0] below exists.
        if (stored is not byte[] { Length: > HeadLength } row)
            return null;

        byte[] clear = new byte[row.Length - HeadLength], boundTo = Encoding.UTF8.GetBytes(name);
        try
        {
            _aes.Decrypt(row.AsSpan(..NonceLength), row.AsSpan(HeadLength..), row.AsSpan(NonceLength..HeadLength), clear, boundTo);
        }
        catch (CryptographicException)
        {
            return null;
        }

        return clear[0] == NumberMark ? long.Parse(clear.AsSpan(1..)) : Encoding.UTF8.GetString(clear.AsSpan(1..));
    }
}
