/*
 * Guards the constructor of NorvekClient, which calls the four Validate methods before it builds
 * its storage, queue or request objects. ValidateBaseUrl also answers a normalised origin, which
 * the client uses for its storage namespace and its requests; the other three only pass or throw.
 * The private helpers decide the form of the single targeting values.
 */
using System.Text.RegularExpressions;
using static Quorvanta.Backend.Errors.NorvekValidationError;

namespace Quorvanta.Backend;

/// <summary>What a client checks before it exists. Every failure is a <see cref="NorvekValidationError"/>.</summary>
internal static partial class OptionRules
{
    /// <summary>Answers the origin in its one canonical spelling, without a trailing slash.</summary>
    public static string ValidateBaseUrl(string? value)
    {
        string text = value?.Trim() ?? "";

        // The text is judged as well as the parsed address, because the parser forgives "/a/.." and backslashes.
        if (!text.Any(unit => char.IsControl(unit) || unit == '\\')
            && text.Split("://", 2) is [_, string rest] && !rest.AsSpan(0, Math.Max(0, rest.Length - 1)).Contains('/')
            && Uri.TryCreate(text, UriKind.Absolute, out Uri? address)
            && address is { Scheme: "http" or "https", UserInfo: "", Query: "", Fragment: "", AbsolutePath: "/" })
            return address.GetComponents(UriComponents.SchemeAndServer, UriFormat.UriEscaped);

        throw new NorvekValidationError(ErrorCodes.Validation, "BaseUrl must be an absolute HTTP(S) origin");
    }

    public static void ValidatePublishableKey(string? key) => Require(
        key is not null && PublishableKey.IsMatch(key),
        "PublishableKey must be pk_staging_, pk_production_ or pk_development_ followed by 43 base-62 characters");

    public static void ValidateOptions(NorvekOptions options)
    {
        // A maximum delay may equal the base delay. NaN as jitter ratio fails, because both
        // comparisons are false for it.
        Require(
            options is { MaximumQueuedEvents: >= 1 and <= 50_000, BatchSize: >= 1 and <= 500, MaximumAttempts: >= 1 and <= 20 }
            && options.FlushInterval > TimeSpan.Zero
            && options.RetryBaseDelay > TimeSpan.Zero
            && options.RetryMaximumDelay >= options.RetryBaseDelay
            && options.RecoveryMaximumDelay >= options.RetryBaseDelay
            && options.RetryJitterRatio is >= 0 and <= 1,
            "Queue and retry options are outside their documented bounds");
        // Null leaves a value unchecked, but empty text is not null and is refused by each of the
        // three helpers.
        Require(
            (options.MarketCountry is null || IsCountryCode(options.MarketCountry))
            && (options.Store is null || IsTargetingToken(options.Store))
            && (options.AppVersion is null || IsNumericVersion(options.AppVersion))
            && options.Build is null or >= 0,
            "Remote-config country/store/version/build options are invalid");
    }

    public static void ValidateBundledDefaults(IReadOnlyDictionary<string, object?>? defaults)
    {
        try
        {
            // Only the exceptions matter here: the text and the parsed map are discarded. Null
            // counts as an empty object.
            NorvekJson.DeserializeObject(NorvekJson.Serialize(defaults ?? new JsonMap()));
        }
        catch (Exception e)
        {
            throw new NorvekValidationError(ErrorCodes.Validation, $"BundledDefaults must be a finite, acyclic JSON object: {e.Message}");
        }
    }

    /// <summary>
    /// \z is used because $ would also accept a trailing newline. The doubled braces yield a
    /// literal {43} in the interpolated pattern.
    /// </summary>
    [GeneratedRegex($@"\A{NorvekOptions.KeyMarker}(staging|production|development)_[A-Za-z0-9]{{43}}\z")]
    private static partial Regex PublishableKey { get; }

    private static bool IsCountryCode(string text) => text.Length == 2 && text.All(char.IsAsciiLetter);

    /// <summary>
    /// The first character is stricter than the rest: "a-1" passes, "-a1" does not.
    /// </summary>
    private static bool IsTargetingToken(string text) =>
        text.Length is >= 1 and <= 64
        && char.IsAsciiLetterOrDigit(text[0])
        && text.All(unit => char.IsAsciiLetterOrDigit(unit) || unit is '-' or '.' or '_');

    private static bool IsNumericVersion(string text) =>
        text.Length <= 64 && text.Split('.') is { Length: <= 4 } parts && parts.All(part => part.Length > 0 && part.All(char.IsAsciiDigit));
}
