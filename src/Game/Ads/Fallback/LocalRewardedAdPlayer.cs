/*
 * Runs one show at a time, from Show to End. Show enables the object and starts the preparation
 * together with its time limit; once the clip is prepared, it is handed to the film and the cover
 * begins to count. From then on Update moves the film by the cover's seconds and ends the show. A
 * set _showing means that a show is under way, a set _film.Clip that it has begun to play. Every
 * end that the caller hears of goes through End, which disables the object, and OnDisabled clears
 * the state.
 */
using Quorvanta.Game.Ads.Showing;
using SkiaSharp;
using static Quorvanta.Game.Ads.Fallback.LocalRewardedAdService;

namespace Quorvanta.Game.Ads.Fallback;

/// <summary>Plays one clip over the whole window. It pays when the clip has run to its end, and can be closed before that.</summary>
internal sealed class LocalRewardedAdPlayer : Component
{
    private const double PrepareTimeoutSeconds = 10;

    private readonly AudioSource _sound = new() { IgnoresPause = true, Group = App.Current.Audio.Music };
    private AdCover _cover = null!;
    private Film _film = null!;
    private Fill _progress = null!;
    private Showing? _showing;

    public bool IsShowing => _showing is not null;

    public static LocalRewardedAdPlayer Create() =>
        AdCover.Create("LocalRewardedAdPlayer", order: short.MaxValue).Object.Add<LocalRewardedAdPlayer>();

    public void Show(IAdClip clip, Action? onOpened, Action? onClosed, Action? onRewarded, Action? onFailure)
    {
        // Fails the new request alone; the running show goes on.
        if (IsShowing)
        {
            InvokeSafely(onFailure);
            return;
        }

        _showing = new Showing(clip, onOpened, onClosed, onRewarded, onFailure);
        Object.SetActive(true);
        // Must come before the preparation, which works out its pixel scale from the film's width.
        FitFilm();
        // Both tasks are bound to the enabled state, so the time limit of one show does not reach
        // into the next.
        RunWhileEnabled(TimeOutAsync);
        RunWhileEnabled(ended => PrepareAndPlayAsync(_showing, ended));
    }

    /// <summary>A running show ends without a word to its caller.</summary>
    public void Shutdown() => Object.Destroy();

    protected override void Build()
    {
        _cover = Object.Get<AdCover>();
        Object.KeepsDirection = true;
        Object.Add(_sound);
        SceneObject background = Object.AddChild("Background").Stretch().Add(new Fill { Color = SKColors.Black }).Object;
        _film = background.AddChild("Video").Add<Film>();
        _progress = _film.Object.AddChild("Progress").Add(new Fill { Color = Tokens.Color.Saffron }).Docked(Anchor.BottomStart);

        SceneObject close = background.AddChild("Close").Sized(88)
            .Add(new Fill { Color = SKColors.Black.WithOpacity(0.7f), CornerRadius = 44 }).Docked(Anchor.TopEnd, -32, 32).Object;
        foreach (float angle in (float[])[45, -45])
            close.AddChild("Line").Sized(48, 6).Add(new Fill { Color = SKColors.White, CornerRadius = 3 }).Object.Rotation = angle;
        _cover.CloseButton = close.Add<Button>();
        // Closing early leaves out OnRewarded. The callback is read before End runs, as disabling
        // clears _showing.
        _cover.CloseButton.Clicked += () => End(_showing!.OnClosed);
    }

    protected override void OnResized() => FitFilm();

    protected override void Update()
    {
        // There is nothing to move while the clip is still being prepared.
        if (_showing is not { } showing || _film.Clip is not { } clip)
            return;

        _film.Seconds = Math.Min(_cover.SecondsSeen, clip.Seconds);
        // The bar's width is the share played: a quarter of the film's width after 5 of 20
        // seconds.
        _progress.Sized(_film.Object.Width * (float)(_film.Seconds / clip.Seconds), 12);
        // The seconds left serve as the volume, so the sound fades out over the last second: 0.4
        // seconds before the end it is 0.4.
        _sound.Volume = (float)(clip.Seconds - _film.Seconds);
        // Checked before the end of the clip, so that a film which broke in its last frame fails
        // instead of paying.
        if (_film.Failure is { } failure)
            Fail("Playback failed: " + failure.Message);
        else if (_cover.SecondsSeen >= clip.Seconds)
            End(showing.OnRewarded, showing.OnClosed);
    }

    protected override void OnDisabled()
    {
        // Done here and not in End, so that the clip is also let go when something else disables
        // the object. No callback is run from here.
        _showing?.Clip.Release();
        (_showing, _film.Clip, _film.Failure, _film.Seconds, _progress.Object.Width) = (null, null, null, 0, 0);
    }

    private void FitFilm()
    {
        // A resize can come while nothing is showing, and then there is no clip size to fit.
        if (_showing is not null && Object.Rect.AspectFit(_showing.Clip.Size) is var place)
            _film.Sized(place.Width, place.Height);
    }

    private async Task TimeOutAsync(CancellationToken ended)
    {
        await Wait.RealSeconds(PrepareTimeoutSeconds, ended);
        // A clip on the film means that the preparation was in time, and the limit has no more to
        // say.
        if (_film.Clip is null)
            Fail("Prepare timed out.");
    }

    private async Task PrepareAndPlayAsync(Showing showing, CancellationToken ended)
    {
        // Tells the log which half failed, the preparation or the start of the sound.
        string step = "Prepare";
        try
        {
            await showing.Clip.PrepareAsync(App.Current.Stage.PixelScale * _film.Object.Width / showing.Clip.Size.Width, ended);
            // A clip may finish preparing although its show has ended. Without this, its sound
            // would start with no show. The catch below lets the exception through, because its
            // filter wants a token that is not cancelled.
            ended.ThrowIfCancellationRequested();
            step = "Play";
            (_sound.Clip, _sound.Mute, _sound.Volume) = (App.Current.Audio.Clip(showing.Clip.Soundtrack), !Prefs.IsMusicOn, 1);
            _sound.Play();
        }
        catch (Exception e) when (!ended.IsCancellationRequested)
        {
            Fail($"{step} failed: {e}");
            return;
        }

        (_film.Clip, _cover.IsCounting) = (showing.Clip, true);
        // Outside the try, and with its exceptions caught by InvokeSafely, so a faulty callback
        // does not count as a failed playback.
        InvokeSafely(showing.OnOpened);
    }

    private void Fail(string reason)
    {
        MyDebug.LogError("[LocalRewardedAd] " + reason);
        End(_showing!.OnFailure);
    }

    /// <summary>The game runs again before the caller hears anything.</summary>
    private void End(params Action?[] outcome)
    {
        // Has to come before the callbacks: it clears _showing, so that a callback may ask for the
        // next show. The outcome has been taken from _showing by then.
        Object.SetActive(false);
        Array.ForEach(outcome, InvokeSafely);
    }

    private sealed record Showing(IAdClip Clip, Action? OnOpened, Action? OnClosed, Action? OnRewarded, Action? OnFailure);

    private sealed class Film : Graphic
    {
        public IAdClip? Clip { get; set => Set(ref field, value); }

        public double Seconds { get; set => Set(ref field, value); }

        /// <summary>
        /// Set in the middle of drawing, so unlike its neighbours it does not go through Set.
        /// </summary>
        public Exception? Failure { get; set; }

        protected override void Draw(SKCanvas canvas)
        {
            if (Clip is null)
                return;
            canvas.ClipRect(Object.Rect);
            canvas.Translate(Object.Rect.Location);
            // One factor from the width serves both directions, since FitFilm keeps the clip's
            // proportions.
            canvas.Scale(Object.Width / Clip.Size.Width);
            try
            {
                Clip.Draw(canvas, Seconds);
            }
            catch (Exception e)
            {
                // The scene must not change while it is drawn: the player ends the show in its next update.
                Failure = e;
            }
        }
    }
}
