using System.Text;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Core.PlayerData;

/// <summary>
/// A random id, made once. It lies in the store and in a file of its own, and either restores the other. A copied data folder has the
/// same one, so what must not be confused with a copy's is named after the run.
/// </summary>
internal sealed class DeviceIdentity
{
    public const string FileName = "device-id";

    private const string Key = "device_id";

    public string Id => field ??= Restore(App.Current.Store.Encrypted, FilePath);

    /// <summary>Another one in each run.</summary>
    public string RunName { get; } = Guid.NewGuid().ToString("N")[..16];

    private static string FilePath => Path.Combine(App.Current.DataFolder, FileName);

    private static string Restore(Preferences store, string path)
    {
        string? filed = Read(() => File.Exists(path) ? File.ReadAllText(path) : "");
        string id = Read(() => store.GetString(Key)) ?? filed ?? Guid.NewGuid().ToString("N");
        store.SetString(Key, id);
        try
        {
            if (filed != id)
                AtomicFile.Write(path, Encoding.ASCII.GetBytes(id));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            MyDebug.LogWarning($"The device id could not be written to its file: {e.Message}");
        }

        return id;
    }

    private static string? Read(Func<string> copy)
    {
        try
        {
            return Guid.TryParseExact(copy(), "N", out Guid id) ? id.ToString("N") : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            MyDebug.LogWarning($"One copy of the device id could not be read: {e.Message}");
            return null;
        }
    }
}
