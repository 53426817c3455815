using System.Globalization;

namespace Quorvanta.Engine.Storage;

/// <summary>One half of the <see cref="Store"/>. A key that is absent, or holds another type, reads as the default.</summary>
public abstract class Preferences
{
    public abstract bool HasKey(string key);

    public abstract void DeleteKey(string key);

    /// <summary>Replaces what was under the new key. Where there is nothing to move, nothing happens.</summary>
    public void Move(string from, string to)
    {
        if (Read(from) is not { } value)
            return;
        Write(to, value);
        DeleteKey(from);
    }

    public int GetInt(string key, int defaultValue = 0) => Read(key) is long value ? (int)value : defaultValue;

    public void SetInt(string key, int value) => Set(key, (long)value);

    public long GetLong(string key, long defaultValue = 0) => Read(key) is long value ? value : defaultValue;

    public void SetLong(string key, long value) => Set(key, value);

    public bool GetBool(string key, bool defaultValue = false) => Read(key) is long value ? value == 1 : defaultValue;

    public void SetBool(string key, bool value) => Set(key, value ? 1L : 0L);

    // As text, because SQLite has no NaN: one such value would fail every later commit.
    public float GetFloat(string key, float defaultValue = 0) =>
        float.TryParse(GetString(key), CultureInfo.InvariantCulture, out float value) ? value : defaultValue;

    public void SetFloat(string key, float value) => Set(key, value.ToString("R", CultureInfo.InvariantCulture));

    public string GetString(string key, string defaultValue = "") => Read(key) as string ?? defaultValue;

    public void SetString(string key, string? value) => Set(key, value ?? "");

    private protected abstract object? Read(string key);

    private protected abstract void Write(string key, object value);

    private void Set(string key, object value)
    {
        if (key.Length > 0)
            Write(key, value);
    }
}
