/*
 * Lets callbacks destroy, end, re-enable or break the very thing that is calling them, and checks
 * that it still ends in a consistent state. The first three tests do so with tween sequences,
 * advanced frame by frame or awaited on the game's clock. The next uses the private Witness
 * component, which records its lifecycle steps in order. The last lets three handlers throw and
 * reads the game's log.
 */
using Quorvanta.Headless;

namespace Quorvanta.Engine.Tests;

/// <summary>Callbacks that turn on whatever called them.</summary>
public sealed class ReentryTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();

    private SceneObject Root => _game.App.Stage.Root;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("start", true, 100)]
    [InlineData("update", true, 100)]
    [InlineData("callback", true, 100)]
    [InlineData("start", false, 0)]
    [InlineData("callback", false, 0)]
    public void A_sequence_ended_from_its_own_callback_stays_as_it_was_left(string from, bool complete, float expected)
    {
        (float value, int completions) = (0, 0);
        Sequence sequence = Tween.Sequence();
        // All three hooks call EndFrom, but only the one named by the test acts, while the
        // sequence is in the middle of calling it.
        sequence.AppendCallback(() => EndFrom("callback")).Append(Tween.Float(0, 100, 1, set => value = set))
            .OnStart(() => EndFrom("start")).OnUpdate(() => EndFrom("update")).OnComplete(() => completions++);
        Task end = sequence.AsTask();

        _game.Frame(3);

        // Complete jumps to the end value 100 and reports completion once, even from within. Kill
        // leaves the value at 0, reports nothing and cancels the task.
        Assert.Equal((expected, complete ? 1 : 0), (value, completions));
        Assert.Equal(complete ? TaskStatus.RanToCompletion : TaskStatus.Canceled, end.Status);

        void EndFrom(string callback)
        {
            if (callback == from)
                (complete ? (Action)sequence.Complete : sequence.Kill)();
        }
    }

    [Fact]
    public void A_yoyo_sequence_reaches_its_far_end_on_every_way_out()
    {
        SceneObject box = Root.AddChild("Box");
        List<Vector2> turns = [];
        Tween there = Tween.Sequence().Append(box.MoveXTo(100, 0.205f)).Append(box.MoveYTo(50, 0.1f))
            .AppendCallback(() => turns.Add(box.Position)).Looped(4, LoopKind.Yoyo);

        _game.Await(there.AsTask());

        // Four passes go there, back, there and back. The callback at the far end is heard on each
        // of the two ways out, with both moves finished, and the even count brings the box home.
        Assert.Equal([new(100, 50), new(100, 50)], turns);
        Assert.Equal(Vector2.Zero, box.Position);
    }

    [Fact]
    public void A_punch_goes_back_to_rest_when_its_sequence_is_killed()
    {
        SceneObject box = Root.AddChild("Box");
        Sequence sequence = Tween.Sequence().Append(box.PunchScale(0.5f, 1));
        _game.Frame(5);

        sequence.Kill();

        // A punch only swings around the resting scale, so killing it restores that scale and does
        // not leave the box as it was in mid-swing.
        Assert.Equal(Vector2.One, box.Scale);
    }

    [Theory]
    [InlineData("the parent destroys it", "enabled disabled destroyed")]
    [InlineData("its work destroys it", "enabled disabled destroyed")]
    [InlineData("its work switches it on", "enabled disabled enabled")]
    public void A_component_hears_its_steps_in_order_when_being_switched_off_changes_it_again(string how, string expected)
    {
        SceneObject parent = Root.AddChild("Parent");
        // One witness on the parent and one on the child, so that the change can come from the
        // object above or from the component being switched off. Only the child's steps are
        // compared.
        Witness above = parent.Add<Witness>(), witness = parent.AddChild("Child").Add<Witness>();
        (how == "the parent destroys it" ? above : witness).WhileEnabled.Register(
            how == "its work switches it on" ? () => parent.SetActive(true) : witness.Object.Destroy);

        // Switching off ends WhileEnabled, which runs the registered work in the midst of the
        // change. The child must still hear "disabled" once, and before whatever that work brings
        // about.
        parent.SetActive(false);

        Assert.Equal(expected, string.Join(' ', witness.Steps));
    }

    [Fact]
    public void A_failing_hover_layout_or_resize_handler_is_logged_and_the_game_goes_on()
    {
        _game.ExpectsFailures = true;
        Root.AddChild("Button").Sized(200).Add<Button>().StateChanged += () => throw new InvalidOperationException("hover");
        _game.App.Stage.Changed += () => throw new InvalidOperationException("resize");
        // A grid without columns makes the layout itself fail, with no handler involved.
        Root.AddChild("Grid").Add(new GridLayout { Columns = 0 });

        // The button sits in the middle of the root, so the pointer's path raises StateChanged.
        // The resize afterwards must still be handled despite that failure.
        _game.MoveThrough(Root.WorldCentre);
        _game.Resize(300, 400);

        Assert.All(["hover", "resize", nameof(GridLayout)],
            word => Assert.Contains(_game.Errors, line => line.Contains(word, StringComparison.Ordinal)));
    }

    private sealed class Witness : Component
    {
        public List<string> Steps { get; } = [];

        protected override void OnEnabled() => Steps.Add("enabled");

        protected override void OnDisabled() => Steps.Add("disabled");

        protected override void OnDestroyed() => Steps.Add("destroyed");
    }
}
