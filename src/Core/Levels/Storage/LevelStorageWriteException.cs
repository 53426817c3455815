namespace Quorvanta.Core.Levels.Storage;

/// <summary>The disk would not take a pack. The pack stored before is still there.</summary>
public sealed class LevelStorageWriteException : IOException
{
    public LevelStorageWriteException(string label, Exception cause)
        : base($"Could not safely write level data for {label}.", cause)
    {
    }

    public LevelStorageWriteException(string label, long requiredBytes, long availableBytes)
        : base($"Not enough storage to save {label}. Required: {requiredBytes} bytes, available: {availableBytes} bytes.") =>
        (RequiredBytes, AvailableBytes) = (requiredBytes, availableBytes);

    /// <summary>-1 unless the free-space check refused the save.</summary>
    public long RequiredBytes { get; } = -1;

    /// <inheritdoc cref="RequiredBytes"/>
    public long AvailableBytes { get; } = -1;
}
