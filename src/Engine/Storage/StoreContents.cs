namespace Quorvanta.Engine.Storage;

/// <summary>What a medium holds. A row is a long, a string or, when encrypted, a byte array.</summary>
public sealed record StoreContents(Dictionary<RowKey, object> Rows, byte[] InstallationKey, bool CameFromSpare = false);
