namespace Quorvanta.Game.Ads.Showing;

/// <summary>
/// What an ad and a clip share. While its object is active it fills the window, alone hears the player and keeps the game still;
/// and it counts the seconds for which it has been seen.
/// </summary>
internal sealed class AdCover : Component, IKeyTarget
{
    /// <summary>The most that one frame adds to <see cref="SecondsSeen"/>, so that a computer's sleep does not count as watching.</summary>
    private const double LongestStepSeconds = 0.5;

    private IUiManager _uiManager = null!;
    private IDisposable? _stillness;
    private double _countedUntil;

    /// <summary>Escape presses it.</summary>
    public Button? CloseButton { get; set; }

    public bool IsCounting { get; set; }

    /// <summary>Real time while <see cref="IsCounting"/>, less what has passed with the window minimised.</summary>
    public double SecondsSeen { get; private set; }

    /// <summary>Makes a cover whose object is not active yet.</summary>
    public static AdCover Create(string name, int order = 0)
    {
        SceneObject cover = App.Current.Stage.Window.AddChild(name);
        cover.SetActive(false);
        cover.CoversWindow = cover.IsModal = cover.BlocksPointer = true;
        cover.Sorting = new Sorting(SortingLayers.Ads, order);
        return cover.Add<AdCover>();
    }

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public bool OnKey(KeyPress press)
    {
        if (press.Key == Key.Escape)
            CloseButton?.Click();
        return press.Key == Key.Escape;
    }

    protected override void OnEnabled()
    {
        (_stillness, IsCounting, SecondsSeen) = (_uiManager.CoverGame(), false, 0);
        _countedUntil = App.Current.Time.RealNow;
    }

    protected override void OnDisabled()
    {
        _stillness?.Dispose();
        UiPanel.IgnoreRepeatedClick();

        // An Escape that was meant for the ad must not answer the panel behind it. A toast never hears the player.
        foreach (UiPanel panel in App.Current.Stage.Root.FindInChildren<UiPanel>().Where(panel => panel.Object.IsModal))
            panel.IgnoreDoubleClick();
    }

    protected override void Update()
    {
        App app = App.Current;
        if (IsCounting && !app.IsPaused)
            SecondsSeen += Math.Min(app.Time.RealNow - _countedUntil, LongestStepSeconds);
        _countedUntil = app.Time.RealNow;
    }
}
