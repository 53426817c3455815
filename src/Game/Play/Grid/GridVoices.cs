using Quorvanta.Game.Play.Wheel;

namespace Quorvanta.Game.Play.Grid;

/// <summary>The things outside a grid through which it answers a swipe.</summary>
public sealed record GridVoices(TextPreview TextPreview, Compliment Compliment, Notice Notice);
