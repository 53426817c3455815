namespace Quorvanta.Core.Tracking;

/// <summary>
/// The pipeline speaks to the console alone. <see cref="MyDebug"/> tracks its errors, so a full queue or a broken disk that was
/// reported there would come back here without end.
/// </summary>
internal static class AnalyticsLog
{
    public const string Prefix = "[Velmora.Analytics] ";

    public static void Warning(string text) => App.Current.Console.Warning(Prefix + text);

    public static void Error(string text) => App.Current.Console.Error(Prefix + text);
}
