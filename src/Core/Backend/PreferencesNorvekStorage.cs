using Quorvanta.Backend.Platform;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Core.Backend;

/// <summary>The client's records in the encrypted half of the store. A value left in the plain half moves over when next written.</summary>
public sealed class PreferencesNorvekStorage(Store store) : INorvekStorage
{
    public string? GetString(string key) =>
        store.Encrypted.GetStringOrThrow(key) ?? (store.Plain.HasKey(key) ? store.Plain.GetString(key) : null);

    public void SetString(string key, string value)
    {
        store.Encrypted.SetString(key, value);
        store.Plain.DeleteKey(key);
    }

    public void DeleteKey(string key)
    {
        store.Encrypted.DeleteKey(key);
        store.Plain.DeleteKey(key);
    }

    public void Save() => store.Save();
}
