/*
 * Shows a season's levels as a grid of buttons, with its progress and a button to play on. Build
 * makes the frame once, and each ShowSeason fills it anew. The level buttons stay in _levelButtons
 * for the next season, with those not needed deactivated. The play button finds its level among
 * them, so ShowLevels has to run before it is set.
 */
using Quorvanta.Game.Rewards;
using static Quorvanta.Core.Localization.LocalizationUtils;

namespace Quorvanta.Game.Chapters;

/// <summary>The levels of one season, with the way to its reward.</summary>
public sealed class ChapterLevelsPanel : Component
{
    private const int Columns = 5;
    private const int MostRowsShown = 6;
    private const float ButtonSize = 140;
    private const float RowHeight = 180;
    private const float ColumnWidth = 168;
    private const float PopSeconds = 0.26f;

    private readonly List<LevelButton> _levelButtons = [];
    private Panel _panel = null!;
    private SeasonProgressBar _seasonProgressBar = null!;
    private ScrollView _levels = null!;
    private FaceButton _play = null!;

    /// <summary>All numbers count from 0, and <paramref name="seasonLastLevel"/> is included.</summary>
    public void ShowSeason(int chapterIndex, int seasonIndex, int seasonStartLevel, int seasonLastLevel)
    {
        // Both ends are included: levels 20 to 39 make 20.
        int count = seasonLastLevel - seasonStartLevel + 1;
        _panel.Title.Label.Localize(LocalizeStringKey.Menu.SeasonTitle, chapterIndex + 1, seasonIndex + 1);
        _seasonProgressBar.Caption.Localize(LocalizeStringKey.Menu.LevelRange, LevelName(seasonStartLevel), LevelName(seasonLastLevel));
        ShowProgress(chapterIndex, seasonIndex, seasonStartLevel, count);
        ShowLevels(seasonStartLevel, count);

        // Hidden when no shown level is in progress, as in a completed season.
        _play.Object.SetActive(FindLevelInProgress() is not null);
        _play.Label.Localize("MAP/PLAY_LEVEL", LevelName(GameState.UnlockedLevel));
    }

    protected override void Build()
    {
        _panel = Object.AddPanel(null);
        _panel.Content.Get<VerticalLayout>().Spacing = Tokens.Space.S;
        _seasonProgressBar = _panel.Content.AddChild("Season progress").Sized(812, 120).Add<SeasonProgressBar>();

        // The height of 0 is replaced by ShowLevels, which knows the number of rows.
        _levels = _panel.Content.AddChild("Levels").Sized(Tokens.Size.PanelWidth, 0).Add<ScrollView>();
        _levels.Content.Add(new GridLayout
        {
            Columns = Columns,
            CellSize = new Vector2(ButtonSize),
            Spacing = new Vector2(ColumnWidth - ButtonSize, RowHeight - ButtonSize),
        });

        _play = _panel.Content.AddButton("Play", null, ButtonLook.Primary, Icons.Play).Sized(580, Tokens.Size.ButtonHeight);
        // Searched again at each click, because the buttons stand for other levels after every
        // ShowSeason.
        _play.Button.Clicked += () => FindLevelInProgress()?.OnButtonClick();
    }

    /// <summary>
    /// The check for active buttons passes over those left from a longer season.
    /// </summary>
    private LevelButton? FindLevelInProgress() =>
        _levelButtons.Find(button => button is { Object.ActiveSelf: true, Status: LevelStatus.InProgress });

    private void ShowProgress(int chapter, int season, int start, int count)
    {
        LevelsManager levels = LevelsManager.Instance;
        // Keeps the lookups below within the existing levels when the unlocked level lies past the
        // last one.
        int reached = Math.Max(0, Math.Min(GameState.UnlockedLevel, levels.GetLastLevelNumber()));
        bool isCurrent = levels.GetMapOfThisLevel(reached) == chapter && levels.GetSeasonOfThisLevel(reached) == season;
        // With start 20 and 20 levels, unlocked level 27 gives 7. A season other than the current
        // one is shown as full.
        int progress = isCurrent ? Math.Clamp(GameState.UnlockedLevel - start, 0, count) : count;
        SeasonRewardVisualState state = SeasonRewardVisualStateResolver.Resolve(isCurrent, progress, count, Prefs.ShouldHaveSeasonReward);
        _seasonProgressBar.ApplySeasonState(progress, count, state, clearProgressText: false);
    }

    private void ShowLevels(int start, int count)
    {
        while (_levelButtons.Count < count)
            _levelButtons.Add(_levels.Content.AddIconButton("Level", null, size: ButtonSize).Object.Add<LevelButton>());

        for (int i = 0; i < _levelButtons.Count; i++)
        {
            if (i >= count)
            {
                _levelButtons[i].InactiveLevelButton();
                continue;
            }

            _levelButtons[i].Initialize(start + i, MapProgress.GetLevelStatus(start + i));
            // Neighbours on a diagonal pop together: button 7 is in row 1, column 2, and waits
            // three steps.
            _levelButtons[i].PlayIntroAppearance((i / Columns + i % Columns) * Tokens.Motion.StaggerSeconds, PopSeconds);
        }

        // The margin is room for the pulse and its glow.
        int rows = (count + Columns - 1) / Columns;
        // Eleven levels round up to three rows. With eight rows the content is eight high and the
        // view six, so the rest scrolls.
        _levels.Content.Height = rows * RowHeight + Tokens.Space.L;
        _levels.Object.Height = Math.Min(rows, MostRowsShown) * RowHeight + Tokens.Space.L;
        // Back to the top, since the view may still be scrolled from the season before.
        _levels.NormalizedPosition = 0;
    }
}
