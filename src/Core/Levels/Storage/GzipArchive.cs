using System.IO.Compression;

namespace Quorvanta.Core.Levels.Storage;

internal static class GzipArchive
{
    /// <summary>A truncated archive raises no error, it just gives fewer bytes: parse the result before trusting it.</summary>
    /// <exception cref="InvalidDataException">The bytes are not gzip.</exception>
    public static byte[] Decompress(byte[] archive)
    {
        using var gzip = new GZipStream(new MemoryStream(archive), CompressionMode.Decompress);
        using var content = new MemoryStream();
        gzip.CopyTo(content);
        return content.ToArray();
    }
}
