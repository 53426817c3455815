namespace Quorvanta.Core.Utilities;

public static class AndroidIntentLauncher
{
    /// <summary>
    /// Hands an address to another application and answers whether one took it. On the desktop the address's scheme
    /// chooses the application and viewing is all there is. A blank package means this game, which opens no such address.
    /// </summary>
    public static async Task<bool> TryStart(string address, AndroidIntentAction action, string? packageName) =>
        !string.IsNullOrWhiteSpace(packageName) && await App.Current.Platform.OpenUrlAsync(address);
}
