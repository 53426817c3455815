namespace Quorvanta.Engine.Storage;

/// <summary>Where a <see cref="Store"/> rests between two runs.</summary>
public interface IStoreMedium
{
    Task<StoreContents> OpenAsync();

    /// <summary>Writes all changes or none, after those of earlier calls. A null value deletes its row.</summary>
    /// <param name="durable">
    /// The changes must also survive a loss of power. Otherwise they may be left to a later call that is waiting already.
    /// </param>
    Task WriteAsync(IReadOnlyDictionary<RowKey, object?> changes, bool durable);

    /// <summary>Ends after the last write.</summary>
    Task CloseAsync();
}
