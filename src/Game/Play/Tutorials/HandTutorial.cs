/*
 * Shows a new player how to swipe by moving a hand over the letters of the first unsolved row.
 * Initialize starts TeachAsync, which runs TraceAsync for one row after another; that in turn
 * repeats ShowAnswerWithHandAsync. These tasks tell where the hand is through _letters and
 * _progress, and LateUpdate turns the two into its position and the trace behind it. The tokens
 * are nested: disabling the component or calling Initialize again stops everything, while a solved
 * row stops just its own trace.
 */
using Quorvanta.Game.Play.Grid;
using Quorvanta.Game.Play.Wheel;

namespace Quorvanta.Game.Play.Tutorials;

/// <summary>On the first levels, a hand traces the next answer on the wheel, over and over, until that row is solved.</summary>
public sealed class HandTutorial : Component
{
    /// <summary>
    /// The limit itself is excluded: the hand appears at CurrentLevel 0 and 1.
    /// </summary>
    private const int LastLevelWithHand = 2;
    private const float InitialDelay = 0.9f;
    private const float StartHoldDuration = 0.42f;
    private const float TouchDuration = 0.3f;
    private const float MoveDuration = 0.62f;
    private const float BetweenPathDelay = 0.34f;
    private const float LoopRestartDelay = 0.54f;
    private const float AnimationBlendDuration = 0.12f;
    private const float TouchScale = 0.86f;

    private GameplaySession _session = null!;
    private SceneObject _hand = null!;
    private SceneObject _fader = null!;
    private SpeechCard _card = null!;
    private Polyline _trace = null!;
    private CancellationTokenSource? _run;
    private LetterText[] _letters = [];

    /// <summary>How many letters of <see cref="_letters"/> the hand has passed; between two of them, a fraction.</summary>
    private float _progress;

    public void Construct(GameplaySession session) => _session = session;

    public void Initialize()
    {
        _run?.Cancel();
        _run?.Dispose();
        _run = CancellationTokenSource.CreateLinkedTokenSource(WhileEnabled);
        if (GameState.CurrentLevel == GameState.UnlockedLevel && GameState.CurrentLevel < LastLevelWithHand)
            TeachAsync(_run.Token).Forget();
    }

    protected override void Build()
    {
        _card = Object.AddSpeechCard("Instruction").At(Anchor.Top, 0, 236).Sized(800, 130);
        _card.Message.Object.SetActive(false);
        _fader = Object.AddChild("Hand");
        _fader.KeepsDirection = true;
        _hand = _fader.AddHand();
    }

    protected override void OnEnabled() => _card.Object.Alpha = _hand.Alpha = 0;

    // Placed from the wheel in every frame, so that neither a resize nor a shuffle leaves the hand tracing thin air.
    protected override void LateUpdate()
    {
        if (_letters.Length == 0 || _session.Pan is not { NumLetters: > 0 } pan)
            return;
        // At progress 1.25 of four letters, passed is 1: the way holds letters 0 and 1 and a tip a
        // quarter of the way to letter 2. At progress 3 the cap keeps passed at 2, and the
        // fraction of 1 puts the tip on the last letter.
        int passed = Math.Min((int)_progress, _letters.Length - 2);
        Span<Vector2> way = stackalloc Vector2[passed + 2];
        for (int i = 0; i < way.Length; i++)
            way[i] = _letters[i].Object.Position;
        way[^1] = Vector2.Lerp(way[^2], way[^1], _progress - passed);
        _hand.WorldPosition = pan.Object.ToWorld(way[^1]);
        _trace.SetPoints(way);

        // The hand and its trace are hidden while the player swipes.
        _fader.Alpha = _session.LineDrawer is { CurrentIndexes.Count: > 0 } ? 0 : 1;
        // The trace hangs under the wheel and not under _fader, so it has to be given both alphas.
        _trace.Object.Alpha = _hand.Alpha * _fader.Alpha;
    }

    private async Task TeachAsync(CancellationToken stopped)
    {
        await Wait.NextFrame(stopped);
        while (_session.MainWordRegion?.Lines.FirstOrDefault(line => !line.IsShown) is { } row)
        {
            using var rowSolved = CancellationTokenSource.CreateLinkedTokenSource(stopped);
            TraceAsync(row, rowSolved.Token).Forget();
            try
            {
                await Wait.Until(() => row.IsShown, stopped);
            }
            finally
            {
                // Cancelled here even when the tutorial was stopped: rowSolved may be disposed before that cancellation has reached it.
                rowSolved.Cancel();
            }
        }
    }

    private async Task TraceAsync(LineWord row, CancellationToken solved)
    {
        await Wait.Seconds(InitialDelay, solved);
        if (_session.Pan is not { } pan)
            return;

        _trace = pan.Trail.AddChild("Trace")
            .Add(new Polyline { Width = 26, Color = ThemeHandler.Season.Line.Mix(Tokens.Color.Paper, 0.6f) });
        _trace.Object.SiblingIndex = 0;
        _card.Title.Localize("TUTORIAL/SWIPE/DESC", row.Answer);
        Fade(_card.Object, 1);
        row.ShowOutline();
        try
        {
            // Only a null from SlotsOf ends this loop normally; a solved row leaves it through the
            // cancelled waits. The letters are looked up anew for each round.
            while (pan.SlotsOf(row.Answer) is { } slots)
                await ShowAnswerWithHandAsync([.. slots.Select(pan.LetterAt)], solved);
            MyDebug.LogError($"HandTutorial could not find the letters of answer '{row.Answer}'.");
        }
        finally
        {
            // Emptied before the trace is destroyed, because LateUpdate draws on the trace while
            // there are letters.
            _letters = [];
            _trace.Object.Destroy();
            Fade(_card.Object, 0);
            Fade(_hand, 0);
        }
    }

    /// <summary>
    /// One round for three letters takes about 3.52 seconds: 0.42 + 0.3, then 2 × (0.62 + 0.34),
    /// then 0.34 + 0.54.
    /// </summary>
    private async Task ShowAnswerWithHandAsync(LetterText[] letters, CancellationToken solved)
    {
        (_letters, _progress, _hand.Scale) = (letters, 0, Vector2.One);
        Fade(_hand, 1);
        await Wait.Seconds(StartHoldDuration, solved);
        _ = _hand.ScaleTo(TouchScale, AnimationBlendDuration);
        await Wait.Seconds(TouchDuration, solved);
        for (int next = 1; next < letters.Length; next++)
        {
            await Tween.Float(next - 1, next, MoveDuration, progress => _progress = progress, Ease.InOutQuad).BoundTo(solved);
            await Wait.Seconds(BetweenPathDelay, solved);
        }

        _ = _hand.ScaleTo(1, AnimationBlendDuration);
        await Wait.Seconds(BetweenPathDelay, solved);
        // The fade takes 0.24 seconds, less than the pause after it, so the hand is gone before it
        // jumps back to the first letter.
        Fade(_hand, 0);
        await Wait.Seconds(LoopRestartDelay, solved);
    }

    /// <summary>
    /// Bound to WhileEnabled and not to a row's token, since TraceAsync calls it after that token
    /// has been cancelled. The kill keeps an opposite fade from fighting this one.
    /// </summary>
    private void Fade(SceneObject part, float alpha)
    {
        part.KillTweens();
        part.FadeTo(alpha, 2 * AnimationBlendDuration).BoundTo(WhileEnabled);
    }
}
