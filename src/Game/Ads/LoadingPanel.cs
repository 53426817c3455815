namespace Quorvanta.Game.Ads;

/// <summary>The view "Loading". It blocks input at once, and shows itself only when the wait is long enough to notice.</summary>
public sealed class LoadingPanel : Component
{
    private const float UnnoticedSeconds = 0.2f;

    private SceneObject _veil = null!;

    protected override void Build()
    {
        // The panel hides without a fade: the ad that ends the wait stops the game's time, which would freeze the fade halfway.
        Object.Add(new UiAnimation { UseDefaultFade = false });
        _veil = Object.AddChild("Veil");
        _veil.AddScrim().Get<FadeUiAnimation>().Destroy();
        _veil.AddCard("Card", 240, 240, radius: 120).AddWaitingSign("Waiting", 130);
    }

    protected override void OnEnabled()
    {
        _veil.Alpha = 0;
        _veil.FadeTo(1, Tokens.Motion.Scrim.Seconds, Tokens.Motion.Scrim.Ease).Delayed(UnnoticedSeconds).BoundTo(WhileEnabled);
    }
}
