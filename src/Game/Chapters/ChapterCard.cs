/*
 * Draws one chapter of the map and plays its unlocking. Build makes the parts once; from then on
 * ChapterTower moves the card from chapter to chapter with Initialize or InitializeAsFutureCard.
 * Both begin with ResetForReuse, which clears what the last chapter left behind. The picture comes
 * separately through BindCard, once it has loaded. Clicks and animations read _chapterIndex and
 * _countOfSeason, so they need a card that went through Initialize.
 */
using SkiaSharp;

namespace Quorvanta.Game.Chapters;

/// <summary>One chapter on the map: banner, name, levels and seasons. A card is reused for many chapters.</summary>
public sealed class ChapterCard(int seasonButtonCount) : Component
{
    /// <summary>With the room for lip and frame below the paper.</summary>
    public const float Height = 622;

    private const float Width = 980;
    private const float Margin = 32;
    private const float Radius = 56;
    private const float BannerInset = 18;
    private const float BannerHeight = 330;
    private const float SeasonsWidth = 860;
    private const float LargestSeasonSize = 136;

    private readonly List<SeasonButton> _seasonButtons = [];
    private SceneObject _channel = null!;
    private SceneObject _frame = null!;
    private SceneObject _lock = null!;
    private SceneObject _lockIcon = null!;
    private SceneObject _seasonContent = null!;
    private Band _name = null!;
    private Text _levels = null!;
    private Text _seasonsDone = null!;
    private SceneObject _promise = null!;
    private Particles _unlockParticle = null!;

    /// <summary>Counted from 1; 0 before the first use.</summary>
    private int _chapterIndex;
    /// <summary>
    /// Written by Initialize alone, and 0 until then.
    /// </summary>
    private int _countOfSeason;

    /// <summary>With the chapter and the season, both counted from 0.</summary>
    public event Action<int, int>? OnShowLevelsOfSeason;

    /// <summary>All that is drawn. Animate this: the card's own object belongs to the map's layout.</summary>
    public SceneObject Body { get; private set; } = null!;

    public ChapterBanner Banner { get; private set; } = null!;

    public void Initialize(int chapterIndex, LevelStatus chapterStatus)
    {
        LevelsManager levels = LevelsManager.Instance;
        // Goes first, because it sets _chapterIndex, which LoadSeasonsButton reads. The season
        // count has to be known by then too.
        ResetForReuse(chapterIndex, chapterStatus, isFuture: false);
        _countOfSeason = levels.GetSeasonCountOfMap(chapterIndex);
        // Runs from the first level of season 0 to the last level of the last season, which is
        // season 3 in a chapter of four.
        _levels.Localize(
            LocalizeStringKey.Menu.LevelRange,
            LocalizationUtils.LevelName(levels.GetStartLevelOfThisSeason(chapterIndex, 0)),
            LocalizationUtils.LevelName(levels.GetLastLevelOfThisSeason(chapterIndex, _countOfSeason - 1)));
        LoadSeasonsButton(chapterStatus);
    }

    /// <summary>
    /// Locked makes the reset show the lock and hide the frame. The promise takes the place of the
    /// level range and the season buttons, so neither is filled in.
    /// </summary>
    public void InitializeAsFutureCard(int chapterIndex)
    {
        ResetForReuse(chapterIndex, LevelStatus.Locked, isFuture: true);

        // The future card's picture is misty already, so it is not greyed like a locked chapter's.
        Banner.EffectAmount = 0;
    }

    /// <summary>
    /// The banner ignores a picture it already shows, so the tower can bind the same one again
    /// after each scroll.
    /// </summary>
    public void BindCard(SKImage banner) => Banner.Show(banner);

    /// <summary>The lock swells and breaks, and the picture takes on its colours.</summary>
    public Task UnlockChapterAnimation()
    {
        ParticleStyle firework = Sparks.Firework(ThemeHandler.Season) with { Burst = 70, Speed = new Spread(400, 1600) };
        // A card that was initialized as unlocked has its lock at 0, and then there would be no
        // lock to see breaking. The colour tween below starts from an explicit 1 for the same
        // reason.
        _lock.Alpha = 1;
        _seasonContent.Scale = new Vector2(0.96f);
        // The back easing first swells the lock and then shrinks it to 0.82. The fade begins 0.5 s
        // into that 0.62 s movement, and the firework follows at 0.6 s, while the lock is
        // vanishing. Having the card as its target lets ResetForReuse kill the sequence when the
        // card goes to another chapter.
        return Tween.Sequence()
            .AppendInterval(0.12f)
            .AppendCallback(() => Celebrate(Sparks.Twinkle, Sound.Others.Combo))
            .Append(_lockIcon.ScaleTo(0.82f, 0.62f, Ease.InBackBy(40)))
            .Join(_lock.FadeTo(0, 0.22f, Ease.InQuad).Delayed(0.5f))
            .Join(Tween.After(0.6f, () => Celebrate(firework, Sound.Others.Firework)))
            .Append(Tween.Float(1, 0, 0.26f, amount => Banner.EffectAmount = amount, Ease.OutQuad))
            .Join(_frame.FadeTo(1, 0.26f, Ease.OutQuad))
            .AppendInterval(0.05f)
            .Append(_seasonContent.ScaleTo(1, 0.22f, Ease.OutBack))
            .WithTarget(this).BoundTo(WhileEnabled).AsTask();
    }

    /// <summary>
    /// Stamps the chapter's last season, button 3 of four. Without an earlier Initialize the count
    /// is 0 and the index would be -1.
    /// </summary>
    public void CompleteChapterAnimation() => _seasonButtons[_countOfSeason - 1].CompleteSeasonAnimation();

    /// <summary>Opens a season, counted from 0, and stamps the one before it as done.</summary>
    public Task UnlockSeasonAnimation(int unlockSeasonIndex)
    {
        // Season 0 has no predecessor on this card. The season before it belongs to the chapter
        // below, whose own card stamps it through CompleteChapterAnimation.
        if (unlockSeasonIndex > 0)
            _seasonButtons[unlockSeasonIndex - 1].CompleteSeasonAnimation();
        return _seasonButtons[unlockSeasonIndex].UnlockSeasonAnimation();
    }

    protected override void Build()
    {
        // The object keeps the full 622 for the tower's layout, while Body ends 32 higher, which
        // leaves the room for lip and frame.
        Body = Object.Sized(Width, Height).AddChild("Body").Stretch(bottom: Margin);
        _channel = Body.AddPicture("map-channel", 136, 102).At(Anchor.Bottom, 0, 42).Object;
        Body.AddPainted("Paper", Face.Card(Radius) with { Lip = Tokens.Size.Lip }).Stretch();
        _frame = Body.AddPainted("Frame", new Ring(Outline.Rounded(Radius), Gap: -1, Width: 11)).Object.Stretch();

        Banner = Body.AddChild("Banner").Sized(Width - 2 * BannerInset, BannerHeight).Add<ChapterBanner>()
            .Docked(Anchor.Top, 0, BannerInset);
        // Placed at 18 + 330 = 348, the banner's lower edge, so the name straddles picture and
        // paper.
        _name = Body.AddBand("Name", null, 92).At(Anchor.Top, 0, BannerInset + BannerHeight);
        _name.MinWidth = _name.MaxWidth = 400;
        _name.Label.Size = Tokens.Type.Button.Size;
        _lock = Body.AddChild("Lock").At(Anchor.Top, 0, 166);
        _lockIcon = _lock.AddMedallion(Icons.Lock, 128, ButtonLook.Quiet).Object;

        _levels = AddCaption("Levels", Anchor.TopStart, 40, TextAlignment.Start);
        _seasonsDone = AddCaption("Seasons done", Anchor.TopEnd, -40, TextAlignment.End);
        _promise = Body.AddChild("Promise").At(Anchor.Bottom, 0, -134);
        _promise.AddLabel("Label", LocalizeStringKey.Menu.LastChapterCard, Tokens.Type.BodyStrong, Tokens.Color.InkSoft);
        _promise.AddPicture("divider", 192, 88).At(Anchor.Centre, 0, 74);
        BuildSeasonButtons();

        // Sits at the same height as the lock, so that the sparks burst out of it.
        _unlockParticle = Body.AddChild("Unlock particle").At(Anchor.Top, 0, 166).Add(new Particles(Sparks.Twinkle));
    }

    private Text AddCaption(string name, Vector2 corner, float x, TextAlignment alignment) =>
        Body.AddLabel(name, null, Tokens.Type.Label, Tokens.Color.InkSoft, alignment).Sized(240, 44).Docked(corner, x, 364);

    private void BuildSeasonButtons()
    {
        // Buttons shrink only when the row is too narrow: four stay at 136 with gaps of (860 -
        // 544) / 3, about 105, while eight get 107.5 and no gap. The gap is divided by the count
        // less one, so at least two buttons are needed; ChapterTower asks for four or more.
        float size = MathF.Min(LargestSeasonSize, SeasonsWidth / seasonButtonCount);
        _seasonContent = Body.AddRow("Seasons", size, (SeasonsWidth - size * seasonButtonCount) / (seasonButtonCount - 1))
            .At(Anchor.Bottom, 0, -98);
        for (int number = 1; number <= seasonButtonCount; number++)
        {
            SeasonButton button = _seasonContent.AddTapArea($"Season {number}", Outline.Scalloped).Sized(size)
                .Object.Add(new SeasonButton(number));
            // The chapter is read at the click and not when the button is made, so one handler
            // serves every chapter the card is reused for. Both numbers count from 1 here and go
            // out from 0: chapter 3, season 2 is sent as (2, 1).
            button.OnClicked += season => OnShowLevelsOfSeason?.Invoke(_chapterIndex - 1, season - 1);
            _seasonButtons.Add(button);
        }
    }

    private void ResetForReuse(int chapterIndex, LevelStatus status, bool isFuture)
    {
        // Comes before the resets, or a running unlock would go on writing over the values set
        // below.
        Tween.KillAll(this);
        _unlockParticle.Clear();
        // The picture is dropped only when the chapter changes, so a redraw of the same chapter
        // does not make it fade in again. The first use always differs, since the field is still
        // 0.
        if (_chapterIndex != chapterIndex + 1)
            Banner.Show(null);
        _chapterIndex = chapterIndex + 1;
        Object.Name = $"Card {_chapterIndex}";

        _name.Label.Localize(LocalizeStringKey.Menu.CardTitle, _chapterIndex);
        // An unlock leaves the lock icon at 0.82, and one that was cut short can leave the seasons
        // below full size.
        _lockIcon.Scale = _seasonContent.Scale = Vector2.One;
        Banner.EffectAmount = _lock.Alpha = status == LevelStatus.Locked ? 1 : 0;
        _frame.Alpha = status == LevelStatus.InProgress ? 1 : 0;
        // Chapter 0 is the foot of the tower and has no card below to connect to.
        _channel.SetActive(chapterIndex > 0);
        _promise.SetActive(isFuture);
        _levels.Object.SetActive(!isFuture);
        // Stays hidden until LoadSeasonsButton has counted at least one completed season.
        _seasonsDone.Object.SetActive(false);
        _seasonContent.SetActive(!isFuture);
    }

    private void LoadSeasonsButton(LevelStatus chapterStatus)
    {
        if (_seasonButtons.Count < _countOfSeason)
        {
            MyDebug.LogError(
                $"ChapterCard requires at least {_countOfSeason} season buttons under SeasonContent, "
                + $"but only found {_seasonButtons.Count}.");
            return;
        }

        // The tower gives every card as many buttons as the longest chapter needs, so a surplus is
        // normal: with six buttons and four seasons, the last two are switched off.
        for (int season = 0; season < _seasonButtons.Count; season++)
        {
            if (season < _countOfSeason)
                _seasonButtons[season].Initialize(MapProgress.GetSeasonStatus(_chapterIndex - 1, chapterStatus, season));
            else
                _seasonButtons[season].InactiveButton();
        }

        // Must follow the loop, which gives the buttons their new status. Surplus buttons are left
        // out of the count.
        int done = _seasonButtons.Take(_countOfSeason).Count(button => button.Status == LevelStatus.Completed);
        _seasonsDone.Localize("MAP/SEASONS_DONE", done, _countOfSeason).Object.SetActive(done > 0);
    }

    private void Celebrate(ParticleStyle style, Sound.Others sound)
    {
        _unlockParticle.Style = style;
        _unlockParticle.Play();
        Sound.Instance.Play(sound);
    }
}
