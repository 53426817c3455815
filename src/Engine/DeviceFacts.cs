using System.Globalization;

namespace Quorvanta.Engine;

/// <summary>What the game may know of the machine. Read before the process takes the invariant culture.</summary>
public sealed record DeviceFacts
{
    public const string Unknown = "unknown";

    /// <summary>What servers are told: they know no desktop, and treat it as they treat Android.</summary>
    public const string Platform = "Android";

    /// <summary>The system language's English name: "Persian".</summary>
    public string Language { get; init; } = Unknown;

    /// <summary>Two letters: "DE".</summary>
    public string Region { get; init; } = Unknown;

    /// <summary>Only for reading what older versions wrote in it.</summary>
    public CultureInfo Culture { get; init; } = CultureInfo.InvariantCulture;

    public string OperatingSystem { get; init; } = Unknown;
    public string Name { get; init; } = Unknown;
    public string Model { get; init; } = Unknown;
    public string DeviceClass { get; init; } = Unknown;
    public string BuildId { get; init; } = Unknown;
    public int MemoryMegabytes { get; init; } = 8192;
}
