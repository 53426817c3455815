/*
 * Cuts a path once, so "a/b/c" gives "a" and "b/c"; without a slash, rest is empty.
 */
namespace Quorvanta.Core.Utilities;

public static class StringUtils
{
    public static void SplitAtFirstSlash(string? path, out string first, out string rest)
    {
        string[] parts = (path ?? "").Split('/', 2);
        (first, rest) = (parts[0], parts.Length > 1 ? parts[1] : "");
    }
}
