namespace Quorvanta.Core.Utilities;

public static class CollectionExtensions
{
    /// <summary>Logs an error and gives the default when there is nothing to pick from.</summary>
    public static T? GetRandom<T>(this IEnumerable<T>? source)
    {
        IList<T>? list = source as IList<T> ?? source?.ToArray();
        if (list is { Count: > 0 })
            return list[App.Current.Chance.Next(list.Count)];

        MyDebug.LogError(list is null ? "GetRandom called with a null source." : "GetRandom called with an empty collection.");
        return default;
    }
}
