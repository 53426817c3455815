namespace Quorvanta.Game.Localization;

/// <summary>Names an entry of a table in content/texts.</summary>
public readonly record struct LocalizeKey(string Table, string Key)
{
    /// <summary>Reads a reference of the form "TABLE/KEY", as the configuration and static labels write it.</summary>
    public static LocalizeKey Parse(string reference)
    {
        int slash = reference.IndexOf('/');
        return slash < 0 ? new LocalizeKey("", reference) : new LocalizeKey(reference[..slash], reference[(slash + 1)..]);
    }

    public static implicit operator LocalizeKey(string reference) => Parse(reference);

    public override string ToString() => $"{Table}/{Key}";
}
