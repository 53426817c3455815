namespace Quorvanta.Game.LiveOps.Wheel;

/// <summary>One spin, by how far the disc turns clockwise. How long it lasts and where it ends both follow from that.</summary>
public readonly record struct WheelTurn(float Degrees)
{
    public const int Sectors = 8;
    public const float SectorDegrees = 360f / Sectors;

    private const float StartAngle = SectorDegrees / 2;
    private const float MinimumRotation = 2000;
    private const float MaximumRotation = 4000;
    private const float MinimumDuration = 6;
    private const float MaximumDuration = 8;

    public float Seconds =>
        float.Lerp(MinimumDuration, MaximumDuration, (Degrees - MinimumRotation) / (MaximumRotation - MinimumRotation));

    public int Sector => (int)(AngleAfter(Degrees) / SectorDegrees);

    public static WheelTurn Draw() => new(float.Lerp(MinimumRotation, MaximumRotation, App.Current.Chance.NextSingle()));

    /// <summary>The angle of the disc that lies under the pointer, clockwise from the edge of its first sector: 0 to below 360.</summary>
    public static float AngleAfter(float degrees) => ((StartAngle - degrees) % 360 + 360) % 360;
}
