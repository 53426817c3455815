using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Core.Configuration;

/// <summary>Which versions of the game must, and which should, be updated.</summary>
public sealed record UpdateConfig
{
    public string ForceMinVersion { get; set; } = "";
    public string SoftMinVersion { get; set; } = "";
    public string Link { get; set; } = "";
    public int Reward { get; set; }

    /// <summary>A minimum version up to this one asks for nothing.</summary>
    public static Version DisabledVersion { get; } = new(0, 0, 0, 0);

    public bool IsValid() =>
        Version.TryParse(ForceMinVersion, out Version? force)
        && Version.TryParse(SoftMinVersion, out Version? soft)
        && ((force <= DisabledVersion && soft <= DisabledVersion) || HasAbsoluteLink());

    public bool TryGetUpdateRequirement(string currentVersion, out bool forceUpdate, out bool softUpdate)
    {
        forceUpdate = softUpdate = false;
        if (!TryRead(currentVersion, out Version? current)
            || !TryRead(ForceMinVersion, out Version? force)
            || !TryRead(SoftMinVersion, out Version? soft))
            return false;

        forceUpdate = current < force;
        softUpdate = current < soft;
        return true;
    }

    /// <summary>A missing part counts as 0.</summary>
    private static bool TryRead(string text, [NotNullWhen(true)] out Version? version)
    {
        version = Version.TryParse(text, out Version? read)
            ? new Version(read.Major, read.Minor, Math.Max(read.Build, 0), Math.Max(read.Revision, 0))
            : null;
        return version is not null;
    }

    // On Unix "/update" counts as an absolute address, that of a file.
    private bool HasAbsoluteLink() => !Link.StartsWith('/') && Uri.TryCreate(Link, UriKind.Absolute, out _);
}
