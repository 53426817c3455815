using System.Globalization;

namespace Quorvanta.Backend.Delivery;

/// <summary>Which failures are worth another try, and after how long.</summary>
internal sealed class RetryPolicy(NorvekOptions options, INorvekRandom random)
{
    public static bool IsRetryableStatus(long status) => status is 408 or 425 or 429 or >= 500;

    public static bool IsRetryable(Exception error) => error is NorvekError known
        && (known is NorvekNetworkError || (known is NorvekApiError or NorvekProtocolError && IsRetryableStatus(known.HttpStatus)));

    /// <summary>Between two attempts of one request.</summary>
    public TimeSpan RetryDelay(int failureIndex, NorvekHttpResponse? response) =>
        int.TryParse(response?.Header("Retry-After"), NumberStyles.None, CultureInfo.InvariantCulture, out int seconds)
            ? TimeSpan.FromTicks(Math.Min(seconds * TimeSpan.TicksPerSecond, options.RetryMaximumDelay.Ticks))
            : ExponentialDelay(failureIndex, options.RetryMaximumDelay);

    /// <summary>The jitter comes after the cap, or all clients that have reached it would return in step.</summary>
    public TimeSpan ExponentialDelay(int failureIndex, TimeSpan maximum)
    {
        double milliseconds = Math.Min(maximum.TotalMilliseconds, options.RetryBaseDelay.TotalMilliseconds * Math.Pow(2, failureIndex));
        milliseconds += milliseconds * options.RetryJitterRatio * (2 * random.NextDouble() - 1);
        long rounded = (long)Math.Round(milliseconds, MidpointRounding.ToEven);
        return TimeSpan.FromMilliseconds(Math.Clamp(rounded, 0, long.MaxValue / TimeSpan.TicksPerMillisecond));
    }
}
