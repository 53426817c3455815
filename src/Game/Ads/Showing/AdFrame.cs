/*
 * Runs a full-window ad from fade-in to close. Show puts an AdFrame beside an AdCover on an
 * inactive object and then activates it, which builds the parts and starts OpenAsync. Once the
 * picture is ready and faded in, the cover starts counting; Update turns its SecondsSeen into the
 * countdown and calls Finish when the time is up. Close destroys the object and reports whether
 * that point was reached. News for the network goes through App.Current.Post, so no listener runs
 * inside the frame's own code.
 */
using SkiaSharp;

namespace Quorvanta.Game.Ads.Showing;

/// <summary>
/// The whole window for one ad of either network. A rewarded ad can be closed at any moment, an interstitial only when its time is up.
/// The network hears of everything a frame later, and of the end only when the game runs again.
/// </summary>
internal sealed class AdFrame(Creative creative, bool isRewarded, AdFrame.Listener network) : Component
{
    private const float FadeSeconds = 0.2f;
    private const float BarMiddle = 76;
    private const float DiscSize = 92;
    private const float Margin = 36;

    private IUiManager _uiManager = null!;
    private AdCover _cover = null!;
    private CreativeGraphic _picture = null!;
    private SceneObject _front = null!;
    private SceneObject _timer = null!;
    private CountdownRing _ring = null!;
    private Text _secondsLeft = null!;
    private FaceButton _close = null!;
    /// <summary>
    /// The number last written to the label, so that Update sets the text once a second and not in
    /// every frame.
    /// </summary>
    private int _shownSeconds;
    /// <summary>
    /// Set once, by Finish. It stops the countdown and is the answer that OnClosed receives.
    /// </summary>
    private bool _isWatched;

    public static void Show(IUiManager uiManager, Creative creative, bool isRewarded, Listener network)
    {
        // One ad at a time: a second is refused, and its failure is posted, so the caller hears of
        // it only after Show has returned.
        if (uiManager.IsCovered)
            App.Current.Post(() => network.OnFailure("Another ad is showing"));
        else
            AdCover.Create("Ad").Object.Add(new AdFrame(creative, isRewarded, network)).Object.SetActive(true);
    }

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    protected override void Build()
    {
        // The cover has to be on the object before this component is built, which Show sees to.
        _cover = Object.Get<AdCover>();
        Object.Alpha = 0;
        _picture = Object.Add(new CreativeGraphic(creative, Paint));
        Object.AddChild("Petals").Stretch().Add(new Drift { InRealTime = true }).Season = ThemeType.Spring;

        _front = Object.AddChild("Creative");
        _front.Add(new Button { TakesFocus = false }).Clicked += OpenLink;
        _front.AddChild("Shine").Stretch().Add(new Shine { InRealTime = true, RestSeconds = 3.5f });

        SKColor shade = Tokens.Color.Ink.WithOpacity(0.72f);
        // The tag is 64 high, so starting 32 above BarMiddle centres it on the line of the timer
        // and the close button.
        SceneObject tag = _front.AddPainted("Tag", Face.Flat(shade, Outline.Pill)).Docked(Anchor.TopStart, Margin, BarMiddle - 32).Object;
        Text label = tag.AddLabel("Label", "COMMON/AD/TEST", Tokens.Type.Label, Tokens.Color.InkOnDark);
        label.Sized(label.PreferredWidth + Tokens.Space.Xl, 64);
        tag.Size = label.Object.Size;

        // Half a disc in from the margin: -36 - 46 = -82. A rewarded ad has the timer beside the
        // close button; an interstitial has both in one place, as its button appears only when the
        // timer goes.
        float closeX = -Margin - DiscSize / 2;
        _timer = _front.AddPainted("Timer", Face.Flat(shade, Outline.Pill)).Sized(DiscSize).Object
            .At(Anchor.TopEnd, isRewarded ? closeX - DiscSize - Tokens.Space.M : closeX, BarMiddle);
        _timer.BlocksPointer = true;
        _timer.AddChild("Track").Sized(DiscSize - 18).Add(new CountdownRing { Colour = Tokens.Color.White.WithOpacity(0.25f) });
        _ring = _timer.AddChild("Ring").Sized(DiscSize - 18).Add(new CountdownRing { Colour = Tokens.Color.Saffron, Share = 0 });
        _secondsLeft = _timer.AddLabel("Seconds", null, Tokens.Type.Number with { Size = 38 }, Tokens.Color.InkOnDark).Sized(DiscSize);

        _close = _front.AddIconButton("Close", Icons.Close, size: DiscSize).At(Anchor.TopEnd, closeX, BarMiddle - 2);
        _close.Button.Clicked += Close;
        _close.Object.SetActive(isRewarded);
        // Escape clicks this button, so it passes through the same test in Close as the pointer
        // does.
        _cover.CloseButton = _close.Button;
    }

    protected override void OnEnabled() => RunWhileEnabled(OpenAsync);

    /// <summary>
    /// The front keeps the largest 9:16 area that fits the window: 1600 by 900 gives 506.25 by 900.
    /// The picture and the petals are not bound to it.
    /// </summary>
    protected override void OnResized() => _front.Size = (Vector2)Object.Rect.AspectFit(new SKSize(9, 16)).Size.ToPoint();

    protected override void Update()
    {
        if (_isWatched)
            return;

        _ring.Share = (float)Math.Min(1, _cover.SecondsSeen / creative.Seconds);
        // Rounded up, so that the label does not show 0 while time remains. Of 30 seconds, 0.2
        // seen still reads 30, 29.1 seen reads 1, and 30 seen gives 0 and finishes.
        int left = (int)Math.Ceiling(creative.Seconds - _cover.SecondsSeen);
        if (left <= 0)
            Finish();
        else if (left != _shownSeconds)
            _secondsLeft.Value = (_shownSeconds = left).ToString();
    }

    private static void Tell(Action? news)
    {
        if (news is not null)
            App.Current.Post(news);
    }

    private static void PopIn(SceneObject arrival)
    {
        arrival.Scale = new Vector2(0.5f);
        arrival.ScaleTo(1, Tokens.Motion.CellPop.Seconds, Tokens.Motion.CellPop.Ease).Unscaled();
    }

    private async Task OpenAsync(CancellationToken closed)
    {
        // Failure ends the wait too; otherwise an unreadable picture would leave an invisible
        // cover holding the game still.
        await Wait.Until(() => _picture.IsReady || _picture.Failure is not null, closed);
        if (_picture.Failure is { } failure)
        {
            Object.Destroy();
            Tell(() => network.OnFailure(failure.Message));
            return;
        }

        // The ad is reported as opened only once it hides the game, which may change its screen as soon as it hears of that.
        await Object.FadeTo(1, FadeSeconds).Unscaled().BoundTo(closed);
        // Counting starts after the fade, so loading and fading take nothing off the ad's time.
        // Close and OpenLink depend on this as well.
        _cover.IsCounting = true;
        Tell(network.OnOpened);
    }

    private void Finish()
    {
        _isWatched = true;
        _secondsLeft.Object.SetActive(false);
        // A rewarded ad keeps its timer disc and gets a check mark on it. An interstitial swaps
        // the disc for the close button.
        _timer.SetActive(isRewarded);
        _close.Object.SetActive(true);
        PopIn(isRewarded ? _timer.AddCheckMark("Earned", DiscSize - 25) : _close.Object);
        Tell(network.OnWatched);
    }

    private void OpenLink()
    {
        // The second half of the double click that asked for the ad must not open its link.
        if (_cover.SecondsSeen < UiPanel.DoubleClickSeconds)
            return;
        // The ad stays open and its closing is reported separately.
        _uiManager.OpenLink(creative.Link).Forget();
        Tell(network.OnClicked);
    }

    private void Close()
    {
        // A click while the ad is still fading in was meant for the screen below it.
        if (!_cover.IsCounting)
            return;
        Object.Destroy();
        // A 30-second rewarded ad closed after 12 seconds reports false.
        Tell(() => network.OnClosed(_isWatched));
    }

    /// <summary>
    /// Called by CreativeGraphic off the main thread, so it should work only from its arguments and
    /// the creative, not from scene objects.
    /// </summary>
    private void Paint(SKCanvas canvas, SKImage picture, SKRect window)
    {
        const float StarsApart = 150;
        SKRect place = window.AspectFit(new SKSize(picture.Width, picture.Height));
        // The three stops need exactly three colours, in the order that Creative.ColoursOf returns
        // them.
        using var sides = SKShader.CreateLinearGradient(
            new SKPoint(0, place.Top), new SKPoint(0, place.Bottom), creative.Colours, [0, 0.58f, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = sides };
        canvas.DrawPaint(paint);
        // Rows lie 75 apart and every other one is shifted by 75: even rows have stars at 0, ±150,
        // ±300, odd ones at ±75, ±225. Both loops run one spacing past the edge, so that stars cut
        // by it are drawn too.
        for (int row = 0; row * StarsApart / 2 < window.Height + StarsApart; row++)
        {
            for (float x = row % 2 * StarsApart / 2; x < window.Right + StarsApart; x += StarsApart)
            {
                // The middle star is drawn once. Drawn for both x and -x, it would look brighter
                // than the others, being translucent.
                foreach (float side in x == 0 ? [0] : (float[])[x, -x])
                    canvas.Star(side, window.Top + row * StarsApart / 2, 22, Tokens.Color.White.WithOpacity(0.12f));
            }
        }

        canvas.DrawImage(picture, place, CreativeGraphic.Smooth);
        using SKPath edge = Outline.Rounded(0).In(place, -4);
        canvas.Stroke(edge, Tokens.Color.Gilt, 6);
    }

    /// <param name="OnClosed">Is told whether the ad's time was up.</param>
    public sealed record Listener(Action OnOpened, Action<bool> OnClosed, Action<string> OnFailure)
    {
        /// <summary>The ad has run for its full time.</summary>
        public Action? OnWatched { get; init; }

        public Action? OnClicked { get; init; }
    }
}
