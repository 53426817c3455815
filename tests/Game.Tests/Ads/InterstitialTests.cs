/*
 * Checks when an interstitial may open, what its caller hears and which events a request leaves
 * behind. The constructor scripts the ad networks before the game starts. Each test then skips 90
 * seconds, because no interstitial is allowed sooner, and asks for an ad directly or through a
 * story of timed steps.
 */
using Quorvanta.Game.Ads;

namespace Quorvanta.Game.Tests.Ads;

public sealed class InterstitialTests : AdRig
{
    private const string Placement = "interstitial_default";

    public InterstitialTests() => Script();

    [Fact]
    public void Levels_time_and_the_days_cap_decide_and_a_new_day_starts_afresh()
    {
        First.HasAds = true;
        Start();
        Assert.False(Ads.CanShowInterstitialAd);
        Skip(90);
        GameState.CurrentLevel = 19;
        Ask(forceToShow: true);
        Game.WatchAd();

        GameState.CurrentLevel = 22;
        Skip(89.9 - (Game.App.Time.Now - Ads.LatestAdShownTime));
        Assert.False(Ads.CanShowInterstitialAd);
        // This brings the wait since the last ad to 90.05 seconds, so from here the level decides.
        // That ad was shown at level 20 (CurrentLevel 19 plus one). With 30 as the highest level
        // the distance must be 3 either way, so 17 and 23 pass; from 31 to 100 it must be 2, and
        // at 101 one is enough.
        Game.Advance(0.15);
        (int Highest, int Current, bool IsAllowed)[] cases =
            [(30, 22, false), (30, 23, true), (30, 18, false), (30, 17, true), (31, 22, true), (100, 21, false), (101, 21, true)];
        Assert.Equal(cases, cases.Select(it => it with { IsAllowed = IsAllowedAt(it.Highest, it.Current) }));

        // The last case above left a state that allows an ad, so the false that follows comes from
        // the day's cap.
        Prefs.InterstitialAdShownAtDay = 15;
        Prefs.InGameRewardVideoShown = 10;
        Assert.Equal((false, false), (Ads.CanShowInterstitialAd, Ads.CanShowInGameRewardVideo()));
        Machine.Clock.Advance(TimeSpan.FromSeconds(Ads.RemainingTimeToTomorrow));
        Assert.Equal((true, true, 1), (Ads.CanShowInterstitialAd, Ads.CanShowInGameRewardVideo(), Ads.InterstitialAdShownCount));

        // A rewarded ad holds back the next interstitial too, although one was allowed just
        // before.
        AskForReward();
        Game.WatchAd();
        Assert.False(Ads.CanShowInterstitialAd);

        bool IsAllowedAt(int highest, int current)
        {
            (Prefs.UnlockedLevel, GameState.CurrentLevel) = (highest - 1, current - 1);
            return Ads.CanShowInterstitialAd;
        }
    }

    /// <summary>
    /// In a story 1 is TapsellPlus, 2 is Adivery and a bare number is seconds. "force" fails at
    /// once when nothing is loaded, while "ask" waits for a load and moves on to the second network
    /// when the first fails or takes over five seconds.
    /// </summary>
    [Theory]
    [InlineData(14, "force", "requested, not_eligible", "failure")]
    [InlineData(15, "2.has force 2.opened 2.closed", "requested, loaded adivery, shown adivery", "opened closed")]
    [InlineData(15, "1.has force 1.error", "requested, loaded tapsellplus, show_failed tapsellplus", "failure")]
    [InlineData(15, "force 1.failed 2.loaded force 2.opened",
        "requested, not_ready, requested, loaded adivery, shown adivery", "failure opened")]
    [InlineData(15, "ask 5.5 1.loaded 0.5 2.loaded 2.loaded 2.opened",
        "requested, load_timeout tapsellplus, loaded adivery, shown adivery", "opened")]
    [InlineData(15, "ask 1.failed 1.failed 1.loaded 5.1",
        "requested, load_failed tapsellplus, load_timeout adivery, mediation_exhausted", "failure")]
    public void A_request_opens_one_ad_or_fails_once(int level, string story, string events, string heard)
    {
        Start(level);
        Skip(90);
        First.IsSilent = Second.IsSilent = true;

        Play(story, AdTypeEnum.Interstitial, step => Ask(forceToShow: step == "force"));

        Assert.Equal((events, heard), (NewEvents(Placement), string.Join(' ', Heard)));
        Assert.Equal(Heard.Count(callback => callback == "opened"), Ads.InterstitialAdShownAtDay);
        Assert.True(First.Ads.Count + Second.Ads.Count <= 1);
    }

    [Fact]
    public void Latency_clicks_and_revenue_belong_to_the_request_that_opened_the_ad()
    {
        Start();
        Skip(90);
        First.IsSilent = Second.IsSilent = true;
        // The first network uses up part of these six seconds, yet latency counts from the
        // request.
        Play("ask 6 2.loaded 2.opened", AdTypeEnum.Interstitial, _ => Ask(forceToShow: false));
        // Provider and format match despite case and spaces. The rewarded click does not fit the
        // open interstitial, so it gets a request of its own.
        Second.Report(new AdRevenueData("i", "INTERSTITIAL", " adivery ", "source", "theirs", 0.5, "USD", "exact", "u", "c", 1));
        Second.Report(new AdClickData("Interstitial", "Adivery", "theirs"));
        Second.Report(new AdClickData("Rewarded", "Adivery", "theirs"));

        AnalyticsEvent[] events = [.. EventsOf(Placement)];
        Assert.InRange((long)events.Single(sent => sent.Name == "ad_loaded").Properties["latency_ms"], 5990, 6010);
        Assert.Equal(["ad_revenue_paid", "ad_clicked"], events[^2..].Select(sent => sent.Name));
        object request = Assert.Single(events.Select(sent => sent.Properties["request_id"]).Distinct());
        Assert.NotEqual(request, Assert.Single(EventsOf("theirs")).Properties["request_id"]);
    }

    private void Ask(bool forceToShow) => Ads.ShowInterstitialAd(Hear("opened"), Hear("closed"), Hear("failure"), forceToShow);
}
