/*
 * Carries three texts about an ad, any of which may be null.
 */
namespace Quorvanta.Game.Ads;

public sealed record AdClickData(string? AdFormat, string? MediationProvider, string? Placement);
