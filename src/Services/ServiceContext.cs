namespace Quorvanta.Services;

/// <summary>What the endpoints are made from.</summary>
/// <param name="Setting">Reads a setting by name: the services and the game share their development keys.</param>
/// <param name="ContentFolder">The game's content, from which downloads are served.</param>
public sealed record ServiceContext(ServiceStore Store, TimeProvider Clock, Func<string, string> Setting, string ContentFolder);
