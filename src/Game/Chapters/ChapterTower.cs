using SkiaSharp;

namespace Quorvanta.Game.Chapters;

/// <summary>
/// The scrolling column of the map: chapter 0 at the foot, the future card at the top. However many chapters there are, a small pool
/// of cards follows the view, and two spacers stand in for the rest.
/// </summary>
public sealed class ChapterTower : Component
{
    private const int ChapterCardPoolSize = 10;
    private const int ChapterPoolLookAhead = 2;
    private const int ChapterPreviewBackCount = 7;
    private const float ChapterCardSpacing = 48;
    private const float Storey = ChapterCard.Height + ChapterCardSpacing;
    private const int LeastSeasonButtons = 4;
    private const int DrawnBanners = 16;

    // A chapter that is scrolled to stands this far down, so that the next one shows above it.
    private const float HeadRoom = 420;
    private const float FootRoom = 64;

    private readonly Dictionary<int, ChapterCard> _cardsByChapter = [];
    private readonly Queue<ChapterCard> _recycledChapterCards = [];
    private ScrollView _scroll = null!;
    private VerticalLayout _column = null!;
    private SceneObject _topPoolSpacer = null!;
    private SceneObject _bottomPoolSpacer = null!;
    private ChapterBannerWindowLoader _loader = null!;
    private AssetHandle<SKImage>? _futureBanner;
    private (int Min, int Max)? _poolWindow;

    /// <summary>The chapter whose banner window was last asked for.</summary>
    private int? _chapterToShow;

    /// <summary>With the chapter and the season, both counted from 0.</summary>
    public event Action<int, int>? OnShowLevelsOfSeason;

    /// <summary>The future card's index, which is also the number of playable chapters.</summary>
    private int LastChapterIndex { get; set; }

    /// <summary>The chapters that have a card while one is in focus: two above it and the rest below.</summary>
    public static (int Min, int Max) GetPoolWindow(int focus, int lastChapterIndex)
    {
        int top = Math.Min(Math.Max(focus + ChapterPoolLookAhead, ChapterCardPoolSize - 1), lastChapterIndex);
        return (Math.Max(top + 1 - ChapterCardPoolSize, 0), top);
    }

    public ChapterCard? CardOf(int chapter) => _cardsByChapter.GetValueOrDefault(chapter);

    /// <summary>Brings every card up to date with the player's progress, and jumps to a chapter.</summary>
    public void Redraw(int chapter)
    {
        foreach ((int held, ChapterCard card) in _cardsByChapter)
            InitializeCard(card, held);
        RefreshPoolWindow(chapter);
        _column.RebuildNow();
        _chapterToShow = null;
        JumpTo(chapter);
    }

    public void JumpTo(int chapter)
    {
        _scroll.NormalizedPosition = PositionOf(chapter);
        ChangedScroll();
    }

    public Tween ScrollTo(int chapter, float seconds) => _scroll.ScrollTo(PositionOf(chapter), seconds, Ease.OutCubic);

    protected override void Build()
    {
        LevelsManager levels = LevelsManager.Instance;
        LastChapterIndex = levels.GetAvailableMapsCount();
        _loader = new ChapterBannerWindowLoader(
            chapter => $"Chapter_{chapter % DrawnBanners:0000}", ChapterPreviewBackCount, 0, Math.Max(LastChapterIndex - 1, 0));

        _scroll = Object.Add<ScrollView>();
        _scroll.Scrolled += _ => ChangedScroll();
        _column = _scroll.Content.Add(
            new VerticalLayout { Spacing = ChapterCardSpacing, Padding = new Padding(0, HeadRoom, 0, FootRoom), FitsHeight = true });

        _topPoolSpacer = _scroll.Content.AddChild("Chapter Pool Top Spacer");
        int seasonButtons = Enumerable.Range(0, LastChapterIndex).Select(levels.GetSeasonCountOfMap).Append(LeastSeasonButtons).Max();
        for (int i = 0; i < Math.Min(LastChapterIndex + 1, ChapterCardPoolSize); i++)
        {
            ChapterCard card = _scroll.Content.AddChild("Card").Add(new ChapterCard(seasonButtons));
            card.OnShowLevelsOfSeason += (chapter, season) => OnShowLevelsOfSeason?.Invoke(chapter, season);
            _recycledChapterCards.Enqueue(card);
        }

        _bottomPoolSpacer = _scroll.Content.AddChild("Chapter Pool Bottom Spacer");
    }

    protected override void OnCreated() => RunWhileAlive(LoadFutureBannerAsync);

    protected override void OnDestroyed()
    {
        _loader.Dispose();
        _futureBanner?.Dispose();
    }

    private float PositionOf(int chapter) =>
        _scroll.MaxOffset > 0 ? MathF.Min(1, (LastChapterIndex - chapter) * Storey / _scroll.MaxOffset) : 0;

    private void ChangedScroll()
    {
        // The extra unit keeps a chapter that was scrolled to in focus in spite of rounding.
        int focus = Math.Clamp(LastChapterIndex - (int)((_scroll.Offset + 1) / Storey), 0, LastChapterIndex);
        RefreshPoolWindow(focus);
        int chapterToShow = Math.Min(focus + ChapterPoolLookAhead, LastChapterIndex);
        if (chapterToShow == _chapterToShow)
            return;
        _chapterToShow = chapterToShow;
        RunWhileEnabled(BindingChapter);
    }

    private void RefreshPoolWindow(int focus)
    {
        (int min, int max) = GetPoolWindow(focus, LastChapterIndex);
        if (_poolWindow == (min, max))
            return;
        _poolWindow = (min, max);

        foreach ((int chapter, ChapterCard card) in _cardsByChapter)
        {
            if ((chapter < min || chapter > max) && _cardsByChapter.Remove(chapter))
                _recycledChapterCards.Enqueue(card);
        }

        for (int chapter = max; chapter >= min; chapter--)
        {
            if (!_cardsByChapter.TryGetValue(chapter, out ChapterCard? card))
                InitializeCard(card = _cardsByChapter[chapter] = _recycledChapterCards.Dequeue(), chapter);
            card.Object.SiblingIndex = 1 + max - chapter;
        }

        SizeSpacer(_topPoolSpacer, chapters: LastChapterIndex - max);
        SizeSpacer(_bottomPoolSpacer, chapters: min);
    }

    private static void SizeSpacer(SceneObject spacer, int chapters)
    {
        spacer.SetActive(chapters > 0);
        spacer.Height = MathF.Max(0, chapters * Storey - ChapterCardSpacing);
    }

    private void InitializeCard(ChapterCard card, int chapter)
    {
        if (chapter < LastChapterIndex)
        {
            card.Initialize(chapter, MapProgress.GetChapterStatus(chapter));
            return;
        }

        card.InitializeAsFutureCard(chapter);
        if (_futureBanner is not null)
            card.BindCard(_futureBanner.Value);
    }

    private async Task BindingChapter(CancellationToken hidden)
    {
        Dictionary<int, SKImage> banners = await _loader.LoadWindowAsync(_chapterToShow!.Value);
        hidden.ThrowIfCancellationRequested();
        foreach ((int chapter, SKImage banner) in banners)
        {
            if (chapter < LastChapterIndex)
                CardOf(chapter)?.BindCard(banner);
        }
    }

    private async Task LoadFutureBannerAsync(CancellationToken destroyed)
    {
        _futureBanner = await App.Current.Assets.LoadAsync<SKImage>("Chapter_future");
        if (destroyed.IsCancellationRequested)
            _futureBanner.Dispose();
        else
            CardOf(LastChapterIndex)?.BindCard(_futureBanner.Value);
    }
}
