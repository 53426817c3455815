namespace Quorvanta.Engine.Net;

/// <summary>An address that the system's browser can open.</summary>
/// <param name="Server">Serves it for the time being, where that takes a server. Dispose it when the browser is done.</param>
public sealed record BrowserPage(Uri Address, IAsyncDisposable? Server = null);
