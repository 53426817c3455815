/*
 * Passes each call to the shared store under the bare key, marked as not encrypted; it keeps no
 * values itself, and deleting means writing null.
 */
namespace Quorvanta.Engine.Storage;

internal sealed class PlainPreferences(Store store) : Preferences
{
    public override bool HasKey(string key) => Read(key) is not null;

    public override void DeleteKey(string key) => store.WriteRow(new RowKey(IsEncrypted: false, key), null);

    private protected override object? Read(string key) => store.ReadRow(new RowKey(IsEncrypted: false, key));

    private protected override void Write(string key, object value) => store.WriteRow(new RowKey(IsEncrypted: false, key), value);
}
