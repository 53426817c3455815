using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Quorvanta.Engine.Storage;

/// <summary>All rows of a store, with a checksum that follows every change without reading the other rows again.</summary>
internal sealed class StoreImage
{
    private readonly Dictionary<RowKey, object> _rows = [];

    public IReadOnlyDictionary<RowKey, object> Rows => _rows;

    public long Checksum { get; private set; }

    /// <summary>Counts the commits, so that of two copies the newer is known.</summary>
    public long Generation { get; set; }

    /// <summary>A null value deletes the row.</summary>
    public void Set(RowKey key, object? value)
    {
        if (_rows.Remove(key, out object? old))
            Checksum ^= Hash(key, old);
        if (value is null)
            return;

        _rows[key] = value;
        Checksum ^= Hash(key, value);
    }

    private static long Hash(RowKey key, object value)
    {
        (char type, byte[] content) = value switch
        {
            byte[] bytes => ('b', bytes),
            string text => ('t', Encoding.UTF8.GetBytes(text)),
            _ => ('n', Encoding.UTF8.GetBytes(FormattableString.Invariant($"{value}"))),
        };
        byte[] head = Encoding.UTF8.GetBytes($"{(key.IsEncrypted ? 'e' : 'p')}{type}{key.Name}\0");
        return BinaryPrimitives.ReadInt64LittleEndian(SHA256.HashData([.. head, .. content]));
    }
}
