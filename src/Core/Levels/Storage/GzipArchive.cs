using System.Buffers.Binary;
using System.IO.Compression;

namespace Quorvanta.Core.Levels.Storage;

internal static class GzipArchive
{
    /// <summary>A truncated archive raises no error, it just gives fewer bytes: parse the result before trusting it.</summary>
    /// <exception cref="InvalidDataException">The bytes are not gzip, or unpack to more than a pack may have.</exception>
    public static byte[] Decompress(byte[] archive)
    {
        using var gzip = new GZipStream(new MemoryStream(archive), CompressionMode.Decompress);

        // An archive ends on its unpacked length. Where that is true, the megabyte is neither regrown nor copied.
        uint announced = archive.Length >= 4 ? BinaryPrimitives.ReadUInt32LittleEndian(archive.AsSpan(^4)) : 0;
        using var content = new MemoryStream(announced <= LevelPack.MostBytes ? (int)announced : 0);
        byte[] block = new byte[64 * 1024];
        while (gzip.Read(block) is > 0 and int length)
        {
            if (content.Length + length > LevelPack.MostBytes)
                throw new InvalidDataException($"The archive unpacks to more than {LevelPack.MostBytes} bytes.");
            content.Write(block, 0, length);
        }

        return content.Length == content.Capacity ? content.GetBuffer() : content.ToArray();
    }
}
