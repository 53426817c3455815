/*
 * Writing gathers the format byte, key, generation and rows in memory, puts their SHA-256 hash in
 * front and replaces the file atomically. Reading checks hash and format before it parses the
 * fields in the same order, so both sides must change together. A damaged or unreadable file is
 * logged and gives null, as a missing one does without a log entry.
 */
using System.Security.Cryptography;
using System.Text;

namespace Quorvanta.Engine.Storage;

/// <summary>A store and its key in one file, so that one rename replaces both. A hash of the rest comes first.</summary>
internal sealed record SpareCopy(StoreImage Image, byte[] Key)
{
    private const byte Format = 1;

    /// <summary>
    /// These numbers go into the file, so reordering them would make existing copies read wrongly.
    /// </summary>
    private enum Kind : byte { Number, Text, Bytes }

    /// <summary>None when there is no such file, or it is not sound.</summary>
    public static SpareCopy? Read(string path, Action<string> logError)
    {
        try
        {
            return File.Exists(path) ? Parse(FileInUse.Outwait(() => File.ReadAllBytes(path))) : null;
        }
        catch (Exception e) when (e is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            // Running out of bytes within a number ends here too, because EndOfStreamException is
            // an IOException.
            logError($"[Store] The spare copy is of no use: {e.Message}");
            return null;
        }
    }

    public void Write(string path)
    {
        using var body = new MemoryStream();
        using var writer = new BinaryWriter(body);
        writer.Write(Format);
        writer.Write(Key);
        writer.Write(Image.Generation);
        foreach ((RowKey key, object value) in Image.Rows)
        {
            writer.Write(key.IsEncrypted);
            WriteValue(writer, key.Name);
            WriteValue(writer, value);
        }

        byte[] bytes = body.ToArray();
        AtomicFile.Write(path, [.. SHA256.HashData(bytes), .. bytes]);
    }

    private static SpareCopy Parse(byte[] file)
    {
        const int Head = SHA256.HashSizeInBytes;
        // The length is tested first so that file[Head] exists: after a hash of 32 bytes, at least
        // one more must follow.
        if (file.Length <= Head || !file.AsSpan(..Head).SequenceEqual(SHA256.HashData(file.AsSpan(Head..))) || file[Head] != Format)
            throw new InvalidDataException("It is damaged.");

        using var reader = new BinaryReader(new MemoryStream(file) { Position = Head + 1 });
        byte[] key = reader.ReadBytes(InstallationKey.Length);
        var image = new StoreImage { Generation = reader.ReadInt64() };
        // Arguments are evaluated from left to right, which yields flag, name and value in the
        // order they were written.
        while (reader.BaseStream.Position < file.Length)
            image.Set(new RowKey(reader.ReadBoolean(), (string)ReadValue(reader)), ReadValue(reader));
        return new SpareCopy(image, key);
    }

    private static void WriteValue(BinaryWriter writer, object value)
    {
        writer.Write((byte)(value switch { long => Kind.Number, string => Kind.Text, _ => Kind.Bytes }));
        if (value is long number)
        {
            writer.Write(number);
            return;
        }

        // The length counts bytes, not characters: "é" becomes a kind byte, the number 2 in four
        // bytes, then two bytes of UTF-8.
        byte[] bytes = value as byte[] ?? Encoding.UTF8.GetBytes((string)value);
        writer.Write(bytes.Length);
        writer.Write(bytes);
    }

    private static object ReadValue(BinaryReader reader) => (Kind)reader.ReadByte() switch
    {
        Kind.Number => reader.ReadInt64(),
        Kind.Text => Encoding.UTF8.GetString(reader.ReadBytes(reader.ReadInt32())),
        _ => reader.ReadBytes(reader.ReadInt32()),
    };
}
