/*
 * Covers what a client checks before it works: the form of its base URL and the bounds and formats
 * of its options, along with the hash behind its storage namespace. The URL rule is called
 * directly, while the other options go through the NorvekClient constructor, so that the order of
 * its checks is tested too.
 */
using Quorvanta.Backend.Storage;

namespace Quorvanta.Backend.Tests;

public sealed class OptionsTests
{
    /// <summary>
    /// Accepted text is normalized: outer spaces, the closing slash and a default port go, and
    /// scheme and host become lower case. The row with /a/.. needs the text as it was given, since
    /// Uri resolves that path to a plain slash.
    /// </summary>
    [Theory]
    [InlineData(" HTTPS://Api.Example:8443/ ", "https://api.example:8443")]
    [InlineData("https://api.example:443", "https://api.example")]
    [InlineData("http://[::1]:5000/", "http://[::1]:5000")]
    [InlineData("https://api.example/api", null)]
    [InlineData("https://api.example/a/..", null)]
    [InlineData("https://api.example//", null)]
    [InlineData("https://api.example\\", null)]
    [InlineData("https://api.example?a", null)]
    [InlineData("https://api.example#a", null)]
    [InlineData("https://me@api.example", null)]
    [InlineData("https://api.\texample", null)]
    [InlineData("ftp://api.example", null)]
    [InlineData(null, null)]
    public void Only_an_origin_is_a_base_url(string? text, string? origin)
    {
        if (origin is null)
            Assert.Equal("BaseUrl must be an absolute HTTP(S) origin",
                Assert.Throws<NorvekValidationError>(() => OptionRules.ValidateBaseUrl(text)).Message);
        else
            Assert.Equal(origin, OptionRules.ValidateBaseUrl(text));
    }

    [Fact]
    public void Options_are_refused_by_the_first_rule_they_break()
    {
        // BatchSize 0 together with MarketCountry "IRN" breaks two rules and must yield this
        // message, which shows that bounds are checked before targeting.
        const string Bounds = "Queue and retry options are outside their documented bounds";
        const string Targeting = "Remote-config country/store/version/build options are invalid";
        using var rig = new ClientRig();
        // Each row changes a copy of these valid options, so its outcome comes from that change.
        // The limits are tried on both sides: 50,000 queued events pass and 50,001 do not. NaN
        // needs a row of its own because every ordered comparison with it is false.
        var valid = new NorvekOptions(ClientRig.Origin, ClientRig.Key);
        (NorvekOptions Options, string Outcome)[] cases =
        [
            (valid with { MaximumQueuedEvents = 50_000, RetryJitterRatio = 1, RetryMaximumDelay = valid.RetryBaseDelay }, "accepted"),
            (valid with { MarketCountry = "ir", Store = "store_2.b-c", AppVersion = "1.2.3.4", Build = 0, BundledDefaults = null },
                "accepted"),
            (valid with { PublishableKey = ClientRig.Key + "\n" }, "PublishableKey must"),
            (valid with { PublishableKey = ClientRig.Key[..^1] + "_" }, "PublishableKey must"),
            (valid with { PublishableKey = ClientRig.Key.Replace("development", "test") }, "PublishableKey must"),
            (valid with { BatchSize = 0, MarketCountry = "IRN" }, Bounds),
            (valid with { MaximumQueuedEvents = 50_001 }, Bounds),
            (valid with { RetryJitterRatio = double.NaN }, Bounds),
            (valid with { RecoveryMaximumDelay = TimeSpan.FromMilliseconds(400) }, Bounds),
            (valid with { AppVersion = "1.2.3.4.5" }, Targeting),
            (valid with { AppVersion = "" }, Targeting),
            (valid with { Store = "-a" }, Targeting),
            (valid with { Build = -1 }, Targeting),
            (valid with { BundledDefaults = new JsonMap { ["a"] = double.NaN } },
                "BundledDefaults must be a finite, acyclic JSON object: JSON numbers"),
        ];

        // No exception counts as "accepted". Only the start of a message is compared, so a row may
        // give just its first words.
        Assert.All(cases, row => Assert.StartsWith(
            row.Outcome, Record.Exception(() => new NorvekClient(row.Options, rig, rig, rig, rig, null))?.Message ?? "accepted"));
    }

    /// <summary>
    /// The expected value is the 64-bit FNV-1a hash in lower-case hex. Another hash would lead to
    /// another namespace, where the records already stored are not found.
    /// </summary>
    [Fact]
    public void The_storage_namespace_stays_what_installed_games_have() =>
        Assert.Equal("85944171f73967e8", ClientStorage.StableHash("foobar"));
}
