namespace Quorvanta.Engine.Storage;

/// <summary>Keeps what was committed in memory. Hand the same one to a second game to restart on the first one's data.</summary>
public sealed class MemoryMedium : IStoreMedium
{
    private readonly byte[] _key = InstallationKey.Create();

    public Dictionary<RowKey, object> Rows { get; } = [];

    public Task<StoreContents> OpenAsync() => Task.FromResult(new StoreContents(new(Rows), _key));

    public Task WriteAsync(IReadOnlyDictionary<RowKey, object?> changes, bool durable)
    {
        foreach ((RowKey key, object? value) in changes)
        {
            if (value is null)
                Rows.Remove(key);
            else
                Rows[key] = value;
        }

        return Task.CompletedTask;
    }

    public Task CloseAsync() => Task.CompletedTask;
}
