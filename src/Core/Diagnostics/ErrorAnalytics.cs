/*
 * Turns an error's place in the code into a token and sends it as an analytics event, within
 * limits. Track builds the code from source and member, asks TryCount for a share of the ration,
 * and sends on the main thread, posting there when called from another. The counts live as long as
 * the instance, under a lock because errors may come from any thread.
 */
using System.Text;

namespace Quorvanta.Core.Diagnostics;

/// <summary>Tells analytics which code fails in the field, rationed so that an error in every frame cannot flood it.</summary>
internal sealed class ErrorAnalytics
{
    private const int MaxAnalyticsEventsPerError = 5;
    private const int MaxAnalyticsErrorEventsPerSession = 50;
    private const int MaxTokenLength = 80;

    private readonly Lock _gate = new();
    private readonly Dictionary<string, int> _countsByCode = [];
    private int _count;

    /// <summary>"PlayFabController" becomes "play_fab_controller".</summary>
    public static string ToAnalyticsToken(string value)
    {
        var token = new StringBuilder();
        // A space is neither lower case nor a letter, so the token cannot begin with an
        // underscore.
        char previous = ' ';
        foreach (char c in value)
        {
            // A capital starts a word only after a lower-case letter: "HTTPServer" becomes
            // "httpserver". A run of other characters gives one underscore: "a--b" becomes "a_b".
            bool startsWord = char.IsUpper(c) && char.IsLower(previous);
            if (startsWord || (!char.IsLetterOrDigit(c) && char.IsLetterOrDigit(previous)))
                token.Append('_');
            if (char.IsLetterOrDigit(c))
                token.Append(char.ToLowerInvariant(c));
            previous = c;
        }

        // Trimmed after the cut, which may fall right behind an underscore.
        return token.ToString(0, Math.Min(token.Length, MaxTokenLength)).TrimEnd('_') is { Length: > 0 } text ? text : "unknown";
    }

    public void Track(string source, string callerMemberName, Exception? exception)
    {
        string operation = ToAnalyticsToken(callerMemberName);
        string errorCode = ToAnalyticsToken($"{source}_{operation}");
        if (!TryCount(errorCode))
            return;

        if (App.Current.IsMainThread)
            Send();
        else
            App.Current.Post(Send);

        void Send()
        {
            try
            {
                ProductAnalytics.TrackError(
                    errorCode, exception is null ? "log_error" : "handled_exception", "error", operation,
                    userVisible: false, "unknown", source, exception?.GetType().Name);
            }
            catch (Exception e)
            {
                // Whoever logs is handling a failure already. Straight to the console: the log would come back here.
                App.Current.Console.Warning($"[Velmora.Diagnostics] Could not track error analytics: {e.Message}");
            }
        }
    }

    private bool TryCount(string errorCode)
    {
        lock (_gate)
        {
            int sent = _countsByCode.GetValueOrDefault(errorCode);
            // Refused errors are not counted. Ten codes that each use their five events exhaust
            // the session's fifty.
            if (_count >= MaxAnalyticsErrorEventsPerSession || sent >= MaxAnalyticsEventsPerError)
                return false;

            _countsByCode[errorCode] = sent + 1;
            _count++;
            return true;
        }
    }
}
