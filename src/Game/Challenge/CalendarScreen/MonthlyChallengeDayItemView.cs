/*
 * Draws one calendar day and plays its animations. Setup takes the day and draws its resting look
 * through ApplyState; RevealAsync and HoldSelection call ShowLook with other values to show the
 * day for a while as it is not, and ApplyState brings the true look back. Setup must run before
 * the other calls, since they read Day. A running reveal is held in _reveal, through which Setup
 * can cancel it.
 */
using Quorvanta.Game.Challenge.Widgets;

namespace Quorvanta.Game.Challenge.CalendarScreen;

/// <summary>One day of the calendar: its number on a tile, and its stars beneath. A locked day is only its number.</summary>
public sealed class MonthlyChallengeDayItemView(Action<int> onClick) : Component
{
    private const float TileSize = 96;
    private const float TileY = -16;

    private TapArea _area = null!;
    private Painted _tile = null!;
    private SceneObject _outline = null!;
    private Text _number = null!;
    private DailyChallengeStarRow _stars = null!;
    private Particles _sparks = null!;
    /// <summary>
    /// Made at the first shockwave and reused by later ones.
    /// </summary>
    private Painted? _shockwave;
    /// <summary>
    /// Set while RevealAsync runs, which also disposes it.
    /// </summary>
    private CancellationTokenSource? _reveal;

    public MonthlyChallengeDayPresentation Day { get; private set; } = null!;

    /// <summary>Cuts a running reveal short.</summary>
    public void Setup(MonthlyChallengeDayPresentation day)
    {
        // Cancelled before the new day is drawn, so that the old reveal does not go on to draw
        // over it.
        StopReveal();
        Day = day;
        Object.Name = $"Day-{day.Day}";
        _number.Value = $"{day.Day}";
        _area.Button.Enabled = !day.IsLocked;
        ApplyState();
    }

    /// <summary>Shows the day as it was, and lands the stars that it has gained. Ends, too, when it is cut short.</summary>
    public async Task RevealAsync(int fromStars)
    {
        using CancellationTokenSource reveal = _reveal = CancellationTokenSource.CreateLinkedTokenSource(WhileEnabled);
        // Drawn with the old star count, so a day that has just been completed does not turn gold
        // before its stars land.
        ShowLook(isSelected: true, fromStars);
        _sparks.Play();
        try
        {
            _ = DailyChallengeMotion.Rest(Object).ScaleTo(1.1f, 0.25f, Ease.OutBackBy(1.6f));
            await Wait.Seconds(0.3, reveal.Token);
            await _stars.Play(fromStars, Day.Stars, _ => HapticController.CellLand()).BoundTo(reveal.Token);
        }
        catch (OperationCanceledException)
        {
            // Setup, which cancels a reveal, draws the day itself, so nothing more is drawn here.
            return;
        }
        finally
        {
            // Cleared before the using declaration disposes the source, so that StopReveal finds
            // null and not a disposed source.
            _reveal = null;
            _sparks.Stop();
        }

        // Draws the true star count, which is when a completed day turns gold. ScaleHome comes
        // after it, because ApplyState puts the object to rest, and starts from the 1.1 that the
        // day had grown to.
        ApplyState();
        ScaleHome(from: 1.1f, 0.35f, overshoot: 1.8f);
        if (Day.State != MonthlyChallengeDayState.Completed)
            return;
        Shockwave(endScale: 2.4f);
        HapticController.WordCorrect();
        Sound.Instance.Play(Sound.Others.Correct);
    }

    /// <summary>Hides that the day is selected, until <see cref="PlaySelectReveal"/>.</summary>
    public void HoldSelection() => ShowLook(isSelected: false, Day.Stars);

    public void PlaySelectReveal()
    {
        // Comes first, since it puts the day and its outline to rest and would undo the scales set
        // below.
        ApplyState();
        ScaleHome(from: 0.82f, 0.42f, overshoot: 2.2f);
        _outline.Scale = new Vector2(0.85f);
        _outline.ScaleTo(1, 0.3f, Ease.OutBackBy(2));
        _sparks.Emit(Sparks.Twinkle.Burst);
        Shockwave(endScale: 1.9f);
        HapticController.CellLand();
    }

    public void PlayUnlock()
    {
        // Setup stops the sparks, so they are started after it.
        Setup(Day);
        _sparks.Play();
        DailyChallengeMotion.Punch(Object, 0.3f, 0.45f);
        HapticController.Button();
    }

    protected override void Build()
    {
        _area = Object.Add(new TapArea(Outline.Rounded(Tokens.Radius.Field)));
        _area.Button.OnTapped(() => onClick(Day.Day));
        _tile = _area.Body.AddChild("Tile").At(Anchor.Centre, 0, TileY).Add<Painted>();
        _outline = _tile.Object.AddPainted("Selected", new Ring(Outline.Scalloped, Gap: 3, Width: 7)).Stretch(top: 2, bottom: -2).Object;
        _number = _tile.Object.AddLabel("Number", null, Tokens.Type.Number).Stretch();
        _stars = _area.Body.AddChild("Stars").At(Anchor.Centre, 0, TileY + 66)
            .Add(new DailyChallengeStarRow(size: 37, pitch: 32, arc: -5) { DropScale = 3 });
        _sparks = Object.AddChild("Sparks").Sized(TileSize).Add(new Particles(Sparks.Twinkle with { PerSecond = 14 }));
    }

    /// <summary>
    /// Ends the looping fade that ShowLook starts on the outline of a selected day.
    /// </summary>
    protected override void OnDisabled() => _outline.KillTweens();

    private void StopReveal()
    {
        _reveal?.Cancel();
        _sparks.Stop();
    }

    private void ApplyState()
    {
        // A locked day is not outlined, even when it is the selected one.
        ShowLook(Day.IsSelected && !Day.IsLocked, Day.Stars);
        DailyChallengeMotion.Rest(Object);
    }

    /// <summary>
    /// Selection and stars are parameters so that a caller can show values other than the day's
    /// own. Whether the day is locked or is today still comes from Day.
    /// </summary>
    private void ShowLook(bool isSelected, int stars)
    {
        // A completed day keeps its gold even while it is the selected one.
        Glaze? glaze = stars >= MonthlyChallengeStars.PerDay ? Tokens.Button.Primary : isSelected ? ThemeHandler.Season.Accent : null;
        // A glazed tile measures 102 and a plain one 88. A locked day has no tile at all.
        _tile.Sized(glaze is null ? TileSize - 8 : TileSize + 6).Painting = Day.IsLocked ? null
            : glaze is { } colours ? new Face(colours, Outline.Scalloped) { Lip = 5, Shadow = null }
            : Face.Flat(Tokens.Color.PaperInset, Outline.Rounded(Tokens.Radius.Field));
        // The first match decides: locked, then the glaze's own text colour, then the accent for
        // today, then ink.
        _number.Color = Day.IsLocked ? Tokens.Color.DisabledText
            : glaze?.Text ?? (Day.IsToday ? ThemeHandler.Season.AccentText : Tokens.Color.Ink);
        _stars.Object.SetActive(!Day.IsLocked);
        _stars.Show(stars);

        // An earlier fade is ended first, and the full alpha restored, so that repeated calls do
        // not stack loops or start from a half-faded ring.
        DailyChallengeMotion.Rest(_outline).SetActive(isSelected);
        _outline.Alpha = 1;
        if (isSelected)
            _outline.FadeTo(0.55f, 0.8f, Ease.InOutSine).Looped(kind: LoopKind.Yoyo);
    }

    private void ScaleHome(float from, float seconds, float overshoot)
    {
        Object.Scale = new Vector2(from);
        Object.ScaleTo(1, seconds, Ease.OutBackBy(overshoot));
    }

    private void Shockwave(float endScale)
    {
        _shockwave ??= Object.AddPainted("Shockwave", new Ring(Outline.Pill, Gap: 0, Width: 8)).Sized(TileSize).At(Anchor.Centre, 0, TileY);
        _shockwave.Object.Sorting = new Sorting(SortingLayers.Content);
        DailyChallengeMotion.Ripple(_shockwave.Object, fromScale: 0.7f, endScale, alpha: 0.9f, seconds: 0.5f);
    }
}
