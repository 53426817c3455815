/*
 * Checks that two ad network adapters give their callers one orderly set of callbacks, even when
 * an SDK answers twice, late or out of order, or throws. Play takes a story word by word: the
 * adapter calls the nested Sdk, which logs the call and keeps the answers it could give, and a
 * later word gives one of them. Calls, callbacks and clicks land in the single list Sdk.Record, so
 * an expected string fixes their order as well as their number. Each case begins with an empty
 * record, because xUnit builds a new instance of the class for it.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Ads.Networks;
using Quorvanta.Game.Ads.Networks.Adivery;
using Quorvanta.Game.Ads.Networks.Tapsell;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Ads;

/// <summary>
/// Stories between a caller, an adapter and an SDK that misbehaves. In a story, a word with "!" is the SDK's answer to its latest
/// call of that kind; in the record, a word with ">" is a call to the SDK, and any other is a callback.
/// </summary>
public sealed class AdapterTests : IDisposable
{
    /// <summary>
    /// The letters are placement ids that come back in the record: a click on the interstitial
    /// reads "click:Interstitial:i", one on the banner "click:banner:b".
    /// </summary>
    private static readonly AdAccount Account = new("", "key", Rewarded: "r", Interstitial: "i", Banner: "b");

    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();
    private readonly Sdk _sdk = new();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// START brings the adapter up and clears the record, which then holds only what follows.
    /// Callers who ask while a request is under way share it, and an ad that has ended is followed
    /// by a request for the next. In "show !loaded !closed !rewarded !opened" the close ends the
    /// ad, so the later reward and opening reach nobody and the record is "&gt;request &gt;show
    /// closed &gt;request". A banner that opens after it was hidden is hidden and destroyed once
    /// more.
    /// </summary>
    [Theory]
    [InlineData("init init !up !up init", ">init up up >consent >debug up")]
    [InlineData("init !down !up load", ">init down noad")]
    [InlineData("init reset !up load", ">init down noad")]
    [InlineData("START load load !loaded !failed !loaded load", ">request loaded loaded loaded")]
    [InlineData("START load !empty !loaded load", ">request noad >request")]
    [InlineData("START throw load", ">request noad")]
    [InlineData("START load reset init !up !loaded load", ">request noad >init up >request")]
    [InlineData("START show !loaded !opened !opened !rewarded !rewarded !closed !closed !error",
        ">request >show opened rewarded closed >request")]
    [InlineData("START show !loaded !rewarded !error !closed", ">request >show rewarded >request")]
    [InlineData("START show !loaded !closed !rewarded !opened", ">request >show closed >request")]
    [InlineData("START show !loaded show !error", ">request >show failure failure >request")]
    [InlineData("START show !failed", ">request failure")]
    [InlineData("START show !loaded reset init !up !opened !rewarded !closed", ">request >show >init up")]
    [InlineData("START between !loaded !opened !closed", ">request >show opened closed >request")]
    [InlineData("START banner !loaded !opened banner hide hide", ">request >show opened opened >hide >destroy hidden hidden")]
    [InlineData("START banner !loaded hide !opened !error", ">request >show >hide >destroy hidden >hide >destroy")]
    [InlineData("START banner !loaded !error !opened banner", ">request >show >hide >destroy failure >request")]
    [InlineData("START banner !loaded !opened reset", ">request >show opened >hide >destroy")]
    public void TapsellPlus(string story, string record) =>
        Assert.Equal(record, Play(new TapsellAdService(_sdk, Account, () => true), story.Replace("START", "init !up forget")));

    /// <summary>
    /// START needs no "!up" here, because Configure offers no answer and the adapter reports "up"
    /// by itself. One listener hears of several placements, so "!other", the load of a foreign one,
    /// must not satisfy a waiting caller. A single "!paid" brings both "rewarded" and "closed". A
    /// hidden banner is kept, so "banner" after "hide" gives "&gt;show" without a second
    /// "&gt;request".
    /// </summary>
    [Theory]
    [InlineData("init init", ">init >listen up up")]
    [InlineData("throw init load", ">init down noad")]
    [InlineData("START load load !other !loaded !loaded !error load", ">request loaded loaded loaded")]
    [InlineData("START load !error !loaded load", ">request noad >request")]
    [InlineData("START show !loaded !opened !opened !paid !paid !error", ">request >show opened rewarded closed >request")]
    [InlineData("START show !loaded !closed !paid", ">request >show closed >request")]
    [InlineData("START show !loaded show load !error !paid !loaded", ">request >show failure failure >request loaded")]
    [InlineData("START show !loaded reset !paid !click", ">request >show >unlisten")]
    [InlineData("START load keep reset init load !stale", ">request >unlisten noad >init >listen up >request")]
    [InlineData("START between !loaded !opened !click !closed", ">request >show opened click:Interstitial:i closed >request")]
    [InlineData("START banner !loaded !click hide banner", ">request >show opened click:banner:b >hide hidden >show opened")]
    [InlineData("START banner !error !loaded banner", ">request >hide >destroy failure >request")]
    [InlineData("START banner !loaded !error !click banner", ">request >show opened >hide >destroy >request")]
    [InlineData("START banner !loaded hide throw banner", ">request >show opened >hide hidden >show >hide >destroy failure")]
    public void Adivery(string story, string record) =>
        Assert.Equal(record, Play(new AdiveryMediation(_sdk, Account), story.Replace("START", "init forget")));

    /// <summary>
    /// None of these records has a word with "&gt;". A refused adapter fails its callers without
    /// touching the SDK, and in the editor it plays the ads out itself: "opened rewarded closed"
    /// for the show, "opened" for the banner. The second case shows that a blank placement counts
    /// as missing, even on Android.
    /// </summary>
    [Theory]
    [InlineData("Linux", false, "r", "down failure failure")]
    [InlineData("Android", false, " ", "down failure failure")]
    [InlineData("Linux", true, "", "up opened rewarded closed opened")]
    public void Adivery_needs_android_and_its_keys_except_in_the_editor(string platform, bool isEditor, string placement, string record) =>
        Assert.Equal(record, Play(
            new AdiveryMediation(_sdk, Account with { Rewarded = placement }) { Platform = platform, IsEditor = isEditor },
            "init show banner"));

    [Fact]
    public void A_callback_that_throws_costs_no_other_caller_its_answer()
    {
        var adapter = new TapsellAdService(_sdk, Account, () => true);
        // The ">init" of this call stays in the record, as no "forget" follows. The "init" of the
        // story joins the start that is under way, so the SDK is not called again and one "!up"
        // answers both callers.
        adapter.Initialize(() => throw new InvalidOperationException(), null);

        Assert.Equal(">init up", Play(adapter, "init !up"));
        // The exception must not vanish either: it is logged exactly once.
        Assert.Contains("callback exception in CompleteInitializationSuccess", Assert.Single(_game.Errors), StringComparison.Ordinal);
    }

    /// <summary>
    /// Returns the whole record, including what was logged before the story began.
    /// </summary>
    private string Play(IAdService adapter, string story)
    {
        adapter.AdClicked += click => _sdk.Record.Add($"click:{click!.AdFormat}:{click.Placement}");
        foreach (string step in story.Split(' '))
        {
            // An answer is looked up when its word is reached, so it comes from the latest call
            // that offered it. The last arm also catches words that no other arm knows: it drops
            // the first character and throws KeyNotFoundException if no call has offered the rest,
            // so a misspelt word or an answer ahead of its call breaks the test.
            Action act = step switch
            {
                "init" => () => adapter.Initialize(Hear("up"), Hear("down")),
                "load" => () => adapter.LoadRewardedAd(Hear("loaded"), Hear("noad")),
                "show" => () => adapter.ShowRewardedAd(Hear("opened"), Hear("closed"), Hear("rewarded"), Hear("failure")),
                "between" => () => adapter.ShowInterstitialAd(Hear("opened"), Hear("closed"), Hear("failure")),
                "banner" => () => adapter.ShowBannerAd(Hear("opened"), Hear("failure")),
                "hide" => () => adapter.HideBannerAd(Hear("hidden"), Hear("failure")),
                "reset" => adapter.UnInitialize,
                "forget" => _sdk.Record.Clear,
                "throw" => () => _sdk.ThrowsNext = true,
                "keep" => () => _sdk.Answers["stale"] = _sdk.Answers["loaded"],
                _ => _sdk.Answers[step[1..]],
            };
            act();
        }

        return string.Join(' ', _sdk.Record);

        Action Hear(string callback) => () => _sdk.Record.Add(callback);
    }

    /// <summary>
    /// Plays both SDKs with one vocabulary, so the same story words serve either adapter. No
    /// callback runs until the story gives it.
    /// </summary>
    private sealed class Sdk : ITapsellPlus, IAdivery
    {
        /// <summary>
        /// Must be set before a Prepare method runs, or the answers would fail on null.
        /// RemoveListener leaves it in place.
        /// </summary>
        private AdiveryListener? _listener;

        public List<string> Record { get; } = [];

        /// <summary>
        /// Keyed by the word without its "!". An answer stays after it is given, so "!opened
        /// !opened" gives it twice, and a call replaces only the names it offers itself: after
        /// "&gt;show" the "loaded" of the last request can still come.
        /// </summary>
        public Dictionary<string, Action> Answers { get; } = [];

        /// <summary>
        /// Strikes the next call of whatever kind, once. In "hide throw banner" it hits "&gt;show",
        /// and the "&gt;hide &gt;destroy" that clean up go through.
        /// </summary>
        public bool ThrowsNext { get; set; }

        public void Initialize(string key, Action<string> onInitializeSuccess, Action<TapsellNetworkError?> onInitializeFailed) =>
            Called("init", ("up", () => onInitializeSuccess("Tapsell")), ("down", () => onInitializeFailed(null)));

        public void SetDebugMode(int logLevel) => Called("debug");

        public void SetGdprConsent(bool consent) => Called("consent");

        /// <summary>
        /// The other two kinds of request pass through here, so all three read "&gt;request". The
        /// "empty" answer is a response with a blank id, for which the stories expect "noad".
        /// </summary>
        public void RequestRewardedVideoAd(string zoneId, Action<TapsellAdModel?> onResponse, Action<TapsellRequestError?> onError) =>
            Called(
                "request", ("loaded", () => onResponse(new(zoneId))), ("empty", () => onResponse(new(" "))),
                ("failed", () => onError(null)));

        public void RequestInterstitialAd(string zoneId, Action<TapsellAdModel?> onResponse, Action<TapsellRequestError?> onError) =>
            RequestRewardedVideoAd(zoneId, onResponse, onError);

        public void RequestStandardBannerAd(
            string zoneId, int size, Action<TapsellAdModel?> onResponse, Action<TapsellRequestError?> onError) =>
            RequestRewardedVideoAd(zoneId, onResponse, onError);

        public void ShowRewardedVideoAd(string id, Action onOpened, Action onRewarded, Action onClosed, Action<string?> onError) =>
            Called("show", ("opened", onOpened), ("rewarded", onRewarded), ("closed", onClosed), ("error", () => onError(null)));

        public void ShowInterstitialAd(string id, Action onOpened, Action onClosed, Action<string?> onError) =>
            Called("show", ("opened", onOpened), ("closed", onClosed), ("error", () => onError(null)));

        public void ShowStandardBannerAd(string id, int horizontal, int vertical, Action onOpened, Action<string?> onError) =>
            Called("show", ("opened", onOpened), ("error", () => onError(null)));

        public void HideStandardBannerAd() => Called("hide");

        public void DestroyStandardBannerAd(string responseId) => Called("destroy");

        /// <summary>
        /// Offers no answers: returning without an exception is success, and the adapter goes on to
        /// AddListener.
        /// </summary>
        public void Configure(string appId) => Called("init");

        public void AddListener(AdiveryListener listener)
        {
            _listener = listener;
            Called("listen");
        }

        public void RemoveListener(AdiveryListener listener) => Called("unlisten");

        public void PrepareInterstitialAd(string id)
        {
            AdiveryListener to = _listener!;
            Called(
                "request", ("loaded", () => to.OnInterstitialAdLoaded(id)), ("opened", () => to.OnInterstitialAdShown(id)),
                ("click", () => to.OnInterstitialAdClicked(id)), ("closed", () => to.OnInterstitialAdClosed(id)));
        }

        public void PrepareRewardedAd(string id)
        {
            // Fixed at the time of the request, so an answer kept over a reset still goes to the
            // listener of that time. In "load keep reset init load !stale" the old listener hears
            // of a load while the new request waits, and no "loaded" may follow.
            AdiveryListener to = _listener!;
            Called(
                "request", ("loaded", () => to.OnRewardedAdLoaded(id)), ("other", () => to.OnRewardedAdLoaded("other")),
                ("opened", () => to.OnRewardedAdShown(id)), ("click", () => to.OnRewardedAdClicked(id)),
                ("paid", () => to.OnRewardedAdClosed(new(id, true))), ("closed", () => to.OnRewardedAdClosed(new(id, false))),
                ("error", () => to.OnError(new(id, "Broken"))));
        }

        public void Show(string placement) => Called("show");

        public IAdiveryBanner CreateBanner(string placementId, int bannerType, int bannerPosition) => new Banner(this);

        /// <summary>
        /// Records and stores first and throws last, so a call that throws still shows in the
        /// record and its answers can still be given. The flag falls before the throw, or the
        /// adapter's clean-up calls would throw too.
        /// </summary>
        private void Called(string call, params (string Name, Action Give)[] answers)
        {
            Record.Add(">" + call);
            foreach ((string name, Action give) in answers)
                Answers[name] = give;
            if (ThrowsNext)
            {
                ThrowsNext = false;
                throw new InvalidOperationException("The SDK threw.");
            }
        }

        private sealed class Banner(Sdk sdk) : IAdiveryBanner
        {
            public event Action? OnAdLoaded;

            public event Action? OnAdClicked;

            public event Action<string>? OnError;

            /// <summary>
            /// The handlers for "loaded" and "click" are read here, so the adapter must subscribe
            /// before it calls LoadAd; one added later would not be heard. The handler for "error"
            /// is read only when that answer is given.
            /// </summary>
            public void LoadAd() =>
                sdk.Called("request", ("loaded", OnAdLoaded!), ("click", OnAdClicked!), ("error", () => OnError!("Broken")));

            public void Show() => sdk.Called("show");

            public void Hide() => sdk.Called("hide");

            public void Destroy() => sdk.Called("destroy");

            public bool IsLoaded() => false;
        }
    }
}
