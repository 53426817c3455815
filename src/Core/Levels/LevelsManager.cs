using Quorvanta.Core.Levels.Storage;

namespace Quorvanta.Core.Levels;

/// <summary>
/// Loads the packs of the current language, at start-up and after every change of language, and answers the game's questions
/// about levels. Levels, seasons and maps count from 0.
/// </summary>
public sealed class LevelsManager : Component
{
    private const string FallbackLanguage = nameof(LanguageHandler.LanguageType.English);

    private readonly SemaphoreSlim _storageJobs = new(1);
    private LevelDisk _disk = null!;
    private LevelKeeper _keeper = null!;

    /// <summary>Stands while a load is running; cancelling it supersedes that load.</summary>
    private CancellationTokenSource? _runningLoad;
    private CancellationTokenSource _downloads = new();
    private Task _load = Task.CompletedTask;

    public static event Action? OnLevelsLoaded
    {
        add => Listeners.Loaded += value;
        remove => Listeners.Loaded -= value;
    }

    /// <summary>Neither the server, nor the storage, nor the game's own content had a level to start with.</summary>
    public static event Action? OnLevelsLoadFailed
    {
        add => Listeners.Failed += value;
        remove => Listeners.Failed -= value;
    }

    public static LevelsManager Instance => App.Service<LevelsManager>();

    /// <summary>The main pack is loaded, and laid out in maps and seasons.</summary>
    public bool MainLevelsReady => _keeper.MainLevelsReady;

    /// <summary>Both packs of the current language are loaded.</summary>
    public bool AllLevelsLoaded => MainLevelsReady && _keeper.DailyLevels is { IsLoaded: true } && _keeper.Language == SafeLanguage();

    private static Outcomes Listeners => App.Shared<Outcomes>();

    private LevelProgressionService Progression => _keeper.Progression;

    public void Construct(LevelDisk disk)
    {
        _disk = disk;
        _keeper = NewKeeper(FallbackLanguage);
    }

    /// <summary>Starts loading the current language, unless that is under way. The outcome comes through the two events.</summary>
    /// <param name="cancelDownloads">Gives up on the server only: the load goes on with what the device has.</param>
    public void PrepareLevels(CancellationToken cancelDownloads = default)
    {
        string language = SafeLanguage();
        if (_runningLoad is null || _keeper.Language != language)
            StartLoad(language);

        // Also on a load that is under way: setting the language has usually started it before the splash asks.
        cancelDownloads.Register(_downloads.Cancel);
    }

    /// <summary>Ends when the load has reported, well or badly; it is cancelled when a newer load takes over.</summary>
    public Task ReloadForCurrentLanguage()
    {
        if (AllLevelsLoaded)
            return Task.CompletedTask;

        PrepareLevels();
        return _load;
    }

    /// <summary>The running load stops at its next step, and raises no event.</summary>
    public void CancelPendingLevelsLoad()
    {
        _runningLoad?.Cancel();
        _runningLoad = null;
    }

    /// <inheritdoc cref="LevelSelectionService.TryGetPlayableMainLevelIndex"/>
    public bool TryGetPlayableMainLevelIndex(int requestedLevel, out int playableLevel) =>
        LevelSelectionService.TryGetPlayableMainLevelIndex(_keeper, requestedLevel, out playableLevel);

    /// <inheritdoc cref="LevelSelectionService.GetMainLevel"/>
    public GameLevel? GetMainLevel(int index) => LevelSelectionService.GetMainLevel(_keeper, index);

    /// <inheritdoc cref="LevelSelectionService.GetDailyLevel"/>
    public GameLevel? GetDailyLevel() => LevelSelectionService.GetDailyLevel(_keeper);

    public bool IsMainLevelsAvailable() => _keeper.MainLevels is { AllLevelsCount: > 0 };

    public bool IsAnyLevelAvailableForToday() => _keeper.DailyLevels is { AllLevelsCount: > 0 };

    /// <summary>No level is presented as a hard one so far.</summary>
    public static Difficulty GetDifficultyOfLevel(int level) => Difficulty.Normal;

    /// <summary>No pack of suggested levels is ever loaded.</summary>
    public static int GetLastSuggestLevelNumber() => -1;

    public int GetAvailableMapsCount() => Progression.GetAvailableMapsCount();

    public int GetAvailableSeasonCount() => Progression.GetAvailableSeasonCount();

    public int GetSeasonCountOfMap(int map) => Progression.GetSeasonCountOfMap(map);

    public int GetLevelCountOfThisSeason(int map, int season) => Progression.GetLevelCountOfThisSeason(map, season);

    /// <inheritdoc cref="LevelProgressionService.GetMapOfThisLevel"/>
    public int GetMapOfThisLevel(int level) => Progression.GetMapOfThisLevel(level);

    /// <inheritdoc cref="LevelProgressionService.GetSeasonOfThisLevel"/>
    public int GetSeasonOfThisLevel(int level) => Progression.GetSeasonOfThisLevel(level);

    /// <inheritdoc cref="LevelProgressionService.GetLastLevelNumber"/>
    public int GetLastLevelNumber() => Progression.GetLastLevelNumber();

    public int GetStartLevelOfThisSeason(int map, int season) => Progression.GetStartLevelOfThisSeason(map, season, Prefs.UnlockedLevel);

    public int GetLastLevelOfThisSeason(int map, int season) => Progression.GetLastLevelOfThisSeason(map, season, Prefs.UnlockedLevel);

    /// <summary>Makes the next load download the daily pack again.</summary>
    public void ResetDailyLevelsVersion() => _keeper.DailyLevels?.LastVersion = 0;

    /// <summary>Makes the next load download the main pack again. Until then there are no main levels.</summary>
    public void ResetMainLevelsVersion()
    {
        _keeper.MainLevels?.LastVersion = 0;
        _keeper.Storage.DeleteMainLevelsChunks(_keeper.MainLevels);
    }

    public void ResetAllLevelsVersion()
    {
        ResetDailyLevelsVersion();
        ResetMainLevelsVersion();
    }

    protected override void OnEnabled() => LanguageHandler.OnChangeLanguage += OnLanguageChanged;

    protected override void OnDisabled()
    {
        LanguageHandler.OnChangeLanguage -= OnLanguageChanged;
        CancelPendingLevelsLoad();
    }

    private static string SafeLanguage()
    {
        if (LanguageHandler.CurrentLanguage is { Length: > 0 } language)
            return language;

        MyDebug.LogWarning($"LanguageHandler.CurrentLanguage is null or empty. Using fallback language: {FallbackLanguage}");
        return FallbackLanguage;
    }

    private void OnLanguageChanged() => _ = ReloadForCurrentLanguage();

    private LevelKeeper NewKeeper(string language) =>
        new(language, new LevelStorageService(new LevelFolder(App.Current.DataFolder, language, _disk), App.Current.Version, _storageJobs));

    private void StartLoad(string language)
    {
        CancelPendingLevelsLoad();
        if (_keeper.Language != language)
            _keeper = NewKeeper(language);

        _runningLoad = new CancellationTokenSource();
        _downloads = CancellationTokenSource.CreateLinkedTokenSource(_runningLoad.Token);
        _load = LoadAsync(new LevelDownloadService(language, _downloads.Token), _runningLoad.Token);
        _load.Forget();
    }

    private async Task LoadAsync(LevelDownloadService downloads, CancellationToken superseded)
    {
        bool isPlayable = false;
        try
        {
            isPlayable = await new LevelLoad(_keeper, downloads, superseded).RunAsync();
            if (!isPlayable)
            {
                MyDebug.LogWarning($"Main levels load finished without playable data. Language: {_keeper.Language}, "
                    + $"MainLevelsReady: {MainLevelsReady}, RequestedLevel: {Prefs.GetStartupRequestedMainLevel()}");
            }
        }
        catch (Exception e) when (e is not OperationCanceledException || !superseded.IsCancellationRequested)
        {
            MyDebug.LogException(e, $"Loading the levels failed. Language: {_keeper.Language}");
        }
        finally
        {
            // Whatever went wrong, the splash is waiting for one of the two events.
            if (!superseded.IsCancellationRequested)
            {
                _runningLoad = null;
                (isPlayable ? Listeners.Loaded : Listeners.Failed)?.Invoke();
            }
        }

        superseded.ThrowIfCancellationRequested();
    }

    private sealed class Outcomes
    {
        public Action? Loaded { get; set; }
        public Action? Failed { get; set; }
    }
}
