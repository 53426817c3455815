using System.Globalization;
using System.Text;

namespace Quorvanta.Backend.Storage;

/// <summary>
/// The records of one backend and key, by suffix. Storage trouble is reported and never thrown: the client goes on from memory.
/// </summary>
internal sealed class ClientStorage(INorvekStorage storage, string baseUrl, string publishableKey, Action<NorvekError>? listener)
{
    private readonly string _namespace = "Norvek." + StableHash($"{baseUrl}\n{publishableKey}");
    private volatile bool _isClosed;

    /// <summary>64-bit FNV-1a.</summary>
    public static string StableHash(string text)
    {
        ulong hash = 14695981039346656037;
        foreach (byte value in Encoding.UTF8.GetBytes(text))
            hash = unchecked((hash ^ value) * 1099511628211);
        return hash.ToString("x16", CultureInfo.InvariantCulture);
    }

    /// <summary>Null when the record is absent or cannot be read.</summary>
    public string? SafeGet(string suffix) => SafeGet(suffix, out _);

    public string? SafeGet(string suffix, out Exception? failure)
    {
        failure = null;
        try
        {
            return storage.GetString(Key(suffix));
        }
        catch (Exception e)
        {
            failure = e;
            Report("Unable to read persisted SDK state", e);
            return null;
        }
    }

    public void SafeSet(string suffix, string value) => Attempt(() => storage.SetString(Key(suffix), value), "Unable to persist SDK state");

    public void SafeDelete(string suffix) => Attempt(() => storage.DeleteKey(Key(suffix)), "Unable to remove persisted SDK state");

    public void SafeSave() => Attempt(storage.Save, "Unable to flush persisted SDK state");

    /// <summary>The last save. The records may be a new client's by the time this one's work has wound down, so no write follows.</summary>
    public void Close()
    {
        SafeSave();
        _isClosed = true;
    }

    /// <summary>Writes the records in order and saves, stopping at the first failure. Answers the error it reported, if any.</summary>
    public NorvekStorageError? Persist(string failureMessage, params (string Suffix, string Value)[] records) => Attempt(
        () =>
        {
            foreach ((string suffix, string value) in records)
                storage.SetString(Key(suffix), value);
            storage.Save();
        },
        failureMessage);

    /// <summary>Hands a stored JSON object to <paramref name="read"/>, and drops the record if it is none or is refused.</summary>
    public void Hydrate(string suffix, string corruptMessage, Action<JsonMap> read)
    {
        if (SafeGet(suffix) is not { } text)
            return;

        try
        {
            read(NorvekJson.DeserializeObject(text));
        }
        catch (Exception e) when (e is FormatException or NorvekValidationError)
        {
            Drop(suffix, corruptMessage, e);
        }
    }

    public void Drop(string suffix, string corruptMessage, Exception? cause = null)
    {
        Report(corruptMessage, cause);
        SafeDelete(suffix);
    }

    public NorvekStorageError Report(string message, Exception? cause)
    {
        var error = new NorvekStorageError(message, cause);
        listener.Emit(error);
        return error;
    }

    private string Key(string suffix) => $"{_namespace}.{suffix}";

    private NorvekStorageError? Attempt(Action write, string failureMessage)
    {
        try
        {
            if (!_isClosed)
                write();
            return null;
        }
        catch (Exception e)
        {
            return Report(failureMessage, e);
        }
    }
}
