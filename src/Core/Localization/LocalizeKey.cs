namespace Quorvanta.Core.Localization;

/// <summary>Names an entry of a table in content/texts.</summary>
public readonly record struct LocalizeKey(string Table, string Key)
{
    /// <summary>Reads a reference of the form "TABLE/KEY", as the configuration and static labels write it.</summary>
    public static LocalizeKey Parse(string reference)
    {
        StringUtils.SplitAtFirstSlash(reference, out string table, out string key);
        return key.Length > 0 ? new LocalizeKey(table, key) : new LocalizeKey("", reference);
    }

    public static implicit operator LocalizeKey(string reference) => Parse(reference);

    public override string ToString() => $"{Table}/{Key}";
}
