namespace Quorvanta.Engine.Storage;

/// <summary>Where a value lies in the store. The name of an encrypted row is a keyed hash.</summary>
public readonly record struct RowKey(bool IsEncrypted, string Name);
