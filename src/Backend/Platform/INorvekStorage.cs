namespace Quorvanta.Backend.Platform;

/// <summary>Texts by key. They include secrets and tokens, so an implementation keeps them encrypted at rest.</summary>
public interface INorvekStorage
{
    /// <summary>Null only when the key is absent. A value that is there but cannot be read throws.</summary>
    string? GetString(string key);

    void SetString(string key, string value);

    void DeleteKey(string key);

    /// <summary>Makes earlier writes durable.</summary>
    void Save();
}
