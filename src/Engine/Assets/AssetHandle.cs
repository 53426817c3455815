namespace Quorvanta.Engine.Assets;

/// <summary>One use of a loaded asset. The asset is let go when its last handle is disposed.</summary>
public sealed class AssetHandle<T>(T value, Action release) : IDisposable
{
    private Action? _release = release;

    public T Value => value;

    public void Dispose() => Interlocked.Exchange(ref _release, null)?.Invoke();
}
