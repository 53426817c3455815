/*
 * Samples the scale, alpha and position of animated objects frame by frame in a headless game. The
 * tests share the PeakOf helper, which runs the game forward while it measures, so each call also
 * uses up time and the order of calls matters. Presses stay down until Release, which lets a test
 * measure a held button over many frames.
 */
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Look;

public sealed class MotionTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();

    private SceneObject Stage => _game.App.Stage.Root;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_hero_button_pops_in_at_every_showing_and_beats_unless_it_is_held()
    {
        SceneObject screen = Stage.AddChild("Screen").Stretch();
        screen.Add<UiAnimation>();
        UiView view = screen.Add<UiPanel>();
        SceneObject button = screen.AddButton("Play", null, ButtonLook.Primary).Object;
        int intros = 0;
        button.Add<HeroButtonIntro>().OnPlayedIntro += () => intros++;

        // The second round proves that the intro plays again: the count must go from 1 to 2, and
        // the button must start once more small and clear before it reaches full size.
        for (int showing = 1; showing <= 2; showing++)
        {
            view.HideImmediately();
            view.ShowImmediately();
            Assert.Equal((0.4f, 0), (button.Scale.X, button.Alpha));
            _game.Advance(0.75);
            Assert.Equal((showing, 1, 1), (intros, button.Scale.X, button.Alpha));
        }
        Assert.InRange(PeakOf(button, 1.7), 1.04f, 1.05f);
        Assert.InRange(PeakOf(button, 3.2), 1.04f, 1.05f);

        _game.PressAt(button.WorldCentre);
        // Exactly 1 over 3.5 seconds means no beat while held, although 1.7 seconds were enough to
        // catch one before.
        Assert.Equal(1, PeakOf(button, 3.5));
        _game.Release();
        Assert.InRange(PeakOf(button, 1.9), 1.04f, 1.05f);
    }

    [Fact]
    public void A_breath_pauses_while_pressed_and_never_starts_once_stopped()
    {
        SceneObject button = Stage.AddButton("Play", null, ButtonLook.Primary).Object;
        var breath = button.Add<ButtonBreathe>();
        // Stopped straight after being added, before a frame has run, so a breath that starts by
        // itself later would show in the next check.
        breath.Stop();
        Assert.Equal(1, PeakOf(button, 1.5));

        _game.PressAt(button.WorldCentre);
        // Play during a press has to wait: the scale stays at 1 until the release, then reaches
        // 1.05.
        breath.Play();
        Assert.Equal(1, PeakOf(button, 1.5));

        _game.Release();
        Assert.Equal(1.05f, PeakOf(button, 1.5), 3);
    }

    [Fact]
    public void A_click_squashes_the_button_and_leaves_it_at_its_plain_size()
    {
        SceneObject button = Stage.AddButton("Play", null, ButtonLook.Primary).Object;
        // An odd starting scale tells the two possible endings apart: the animation must finish at
        // 1, not at the 1.2 it found.
        button.Scale = new Vector2(1.2f);
        button.Add<ButtonOnClickAnimation>();

        _game.Tap("Play");
        _game.Frame(4);
        Assert.InRange(button.Scale.X, 0.85f, 0.9f);
        _game.Advance(0.25);
        Assert.Equal(Vector2.One, button.Scale);
    }

    [Fact]
    public void Stopping_one_pulse_leaves_its_namesake_pulsing()
    {
        // Both objects bear the same name on purpose. An animation stopped by name would halt the
        // second one as well.
        SceneObject first = Stage.AddChild("Star"), second = Stage.AddChild("Star");
        first.Add<ElementPulseScaleAnimation>();
        second.Add<ElementPulseScaleAnimation>();

        first.SetActive(false);

        Assert.Equal(1.5f, PeakOf(second, 0.6), 1);
        Assert.Equal(1, first.Scale.X);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Elements_slide_in_from_their_own_side_and_hidden_ones_take_no_turn(bool rightToLeft)
    {
        _game.App.Stage.IsRightToLeft = rightToLeft;
        SceneObject start = Stage.AddChild("Start").At(Anchor.Start, 100), hidden = Stage.AddChild("Hidden");
        SceneObject middle = Stage.AddChild("Middle");
        hidden.SetActive(false);
        // Read before the intro starts, because the intro moves the object away from its home.
        float home = start.WorldPosition.X;
        UiSideSlider slider = Stage.AddChild("Slider").Add(new UiSideSlider(start, hidden, middle));

        slider.PlayIntro();
        // The start element comes from the side where reading begins, so its 400 offset changes
        // sign with the direction. The middle one comes from 540 + 400 = 940 both ways.
        Assert.Equal((rightToLeft ? home + 400 : home - 400, 940), (start.WorldPosition.X, middle.WorldPosition.X));
        // Both must be home by now, so the hidden element listed between them may not delay the
        // middle one.
        _game.Advance(0.42);
        Assert.Equal((home, 540), (start.WorldPosition.X, middle.WorldPosition.X));

        slider.PlayOutro();
        _game.Advance(0.1);
        Assert.True(middle.WorldPosition.X > 540);
        // Switching the slider off halfway through the outro must put the element back at 540
        // rather than leave it stranded.
        slider.Object.SetActive(false);
        _game.Advance(0.3);
        Assert.Equal(540, middle.WorldPosition.X);
    }

    /// <summary>
    /// Runs 60 frames for each second asked for and returns the largest vertical scale seen after
    /// any of them, so 1.5 seconds means 90 frames. The time has to cover at least one frame, since
    /// Max throws on an empty sequence.
    /// </summary>
    private float PeakOf(SceneObject target, double seconds) => Enumerable.Range(0, (int)(seconds * 60)).Max(_ =>
    {
        _game.Frame();
        return target.Scale.Y;
    });
}
