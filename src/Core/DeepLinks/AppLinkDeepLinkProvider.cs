namespace Quorvanta.Core.DeepLinks;

/// <summary>On a desktop a link is a program argument: of this start, or handed over by a second one.</summary>
public sealed class AppLinkDeepLinkProvider : IDeepLinkProvider
{
    private readonly App _app = App.Current;

    public event Action<RawDeepLink>? LinkReceived;

    public string Name => "Desktop";

    public void Initialize()
    {
        _app.ArgumentsReceived += Deliver;
        Deliver(_app.Arguments);
    }

    public void Dispose() => _app.ArgumentsReceived -= Deliver;

    /// <summary>Whatever is no option of the program's own.</summary>
    internal static IEnumerable<string> LinksAmong(IEnumerable<string> arguments) =>
        arguments.Where(argument => !string.IsNullOrWhiteSpace(argument) && !argument.StartsWith('-'));

    private void Deliver(IReadOnlyList<string> arguments)
    {
        foreach (string link in LinksAmong(arguments))
            LinkReceived?.Invoke(new RawDeepLink(link, "app_link", "desktop"));
    }
}
