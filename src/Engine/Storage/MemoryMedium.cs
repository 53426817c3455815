namespace Quorvanta.Engine.Storage;

/// <summary>Keeps what was committed in memory. Hand the same one to a second game to restart on the first one's data.</summary>
public sealed class MemoryMedium(StoreContents? contents = null) : IStoreMedium
{
    private readonly byte[] _key = contents?.InstallationKey ?? InstallationKey.Create();

    public Dictionary<RowKey, object> Rows { get; } = contents?.Rows ?? [];

    /// <summary>As a full disk does, except that what was refused is not made up for.</summary>
    public bool RefusesWrites { get; set; }

    /// <summary>Each write waits for this, as for a program that has locked the file.</summary>
    public Task Unlocked { get; set; } = Task.CompletedTask;

    public Task<StoreContents> OpenAsync() => Task.FromResult(new StoreContents(new(Rows), _key));

    public async Task WriteAsync(IReadOnlyDictionary<RowKey, object?> changes, bool durable)
    {
        await Unlocked;
        if (RefusesWrites)
            throw new IOException("No space left on device");

        foreach ((RowKey key, object? value) in changes)
        {
            if (value is null)
                Rows.Remove(key);
            else
                Rows[key] = value;
        }
    }

    public Task CloseAsync() => Task.CompletedTask;
}
