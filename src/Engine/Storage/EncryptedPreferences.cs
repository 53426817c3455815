using System.Globalization;
using System.Security.Cryptography;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Engine.Storage;

/// <summary>
/// The half that cannot be read or edited in the file. A value that cannot be decrypted is logged, kept aside, and absent from then on.
/// </summary>
public sealed partial class EncryptedPreferences : Preferences
{
    private const int MaxArrayEntryLength = 255;

    // Escaped, a Persian word takes three times the room, and a player's list of found words is rewritten with every new one.
    private static readonly ArrayJson Json = new(new JsonSerializerOptions { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping });

    private readonly Store _store;
    private readonly Action<string> _logError;
    private readonly Lock _gate = new();
    private readonly Dictionary<string, object?> _decrypted = [];

    internal EncryptedPreferences(Store store, Action<string> logError) => (_store, _logError) = (store, logError);

    private RowCipher Cipher => field ??= new RowCipher(_store.Contents.InstallationKey);

    public override bool HasKey(string key) => Read(key) is not null;

    /// <summary>For a record that must not pass for absent when it is damaged. Null when it is absent.</summary>
    /// <exception cref="CryptographicException">The value cannot be decrypted. It stays where it is.</exception>
    public string? GetStringOrThrow(string key)
    {
        lock (_gate)
        {
            return TryRead(key, out object? value)
                ? value as string
                : throw new CryptographicException($"The stored value of \"{key}\" is damaged.");
        }
    }

    public override void DeleteKey(string key)
    {
        lock (_gate)
        {
            _decrypted.Remove(key);
            _store.WriteRow(Cipher.Hide(key), null);
        }
    }

    /// <summary>Doubles are the exception: they lie in the plain half, as text under the key itself.</summary>
    public double GetDouble(string key, double defaultValue = 0) =>
        double.TryParse(_store.Plain.GetString(key), CultureInfo.InvariantCulture, out double value) ? value : defaultValue;

    public void SetDouble(string key, double value) => _store.Plain.SetString(key, value.ToString("R", CultureInfo.InvariantCulture));

    /// <summary>Empty when the array is absent or damaged.</summary>
    public string[] GetStringArray(string key)
    {
        try
        {
            return JsonSerializer.Deserialize(GetString(key, "[]"), Json.StringArray) ?? [];
        }
        catch (JsonException)
        {
            return [];
        }
    }

    /// <summary>Refuses, and keeps the previous value, unless there is at least one entry and none is null or too long.</summary>
    public bool SetStringArray(string key, IReadOnlyList<string?> values)
    {
        if (values.Count == 0 || values.Any(value => value is not { Length: <= MaxArrayEntryLength }))
        {
            _logError($"[Store] \"{key}\" was not stored: it needs at least one entry, each of at most {MaxArrayEntryLength} characters.");
            return false;
        }

        SetString(key, JsonSerializer.Serialize([.. values.OfType<string>()], Json.StringArray));
        return true;
    }

    private protected override object? Read(string key)
    {
        lock (_gate)
        {
            if (TryRead(key, out object? value))
                return value;

            RowKey row = Cipher.Hide(key);
            _store.WriteRow(row with { Name = row.Name + ".damaged" }, _store.ReadRow(row));
            _store.WriteRow(row, null);
        }

        _logError($"[Store] The value of \"{key}\" is damaged. It is kept aside, and its default is used.");
        return null;
    }

    private protected override void Write(string key, object value)
    {
        lock (_gate)
        {
            // Every encryption gives other bytes, so the store cannot tell by itself that nothing changed.
            if (value.Equals(_decrypted.GetValueOrDefault(key)))
                return;

            _decrypted[key] = value;
            _store.WriteRow(Cipher.Hide(key), Cipher.Encrypt(key, value));
        }
    }

    /// <summary>False for a damaged value; an absent one is null.</summary>
    private bool TryRead(string key, out object? value)
    {
        if (_decrypted.TryGetValue(key, out value))
            return true;
        if (_store.ReadRow(Cipher.Hide(key)) is { } row && (value = Cipher.TryDecrypt(key, row)) is null)
            return false;

        _decrypted[key] = value;
        return true;
    }

    [JsonSerializable(typeof(string[]))]
    private sealed partial class ArrayJson : JsonSerializerContext;
}
