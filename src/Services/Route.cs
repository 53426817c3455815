using System.IO.Enumeration;

namespace Quorvanta.Services;

/// <summary>The addresses that an endpoint answers. In host and path, "*" stands for any text.</summary>
public sealed record Route(string Host, string Path)
{
    /// <summary>Every service shares the loopback address, so there the path alone decides.</summary>
    public bool Matches(Uri address) =>
        (address.IsLoopback || FileSystemName.MatchesSimpleExpression(Host, address.Host))
        && FileSystemName.MatchesSimpleExpression(Path, address.AbsolutePath, ignoreCase: false);
}
