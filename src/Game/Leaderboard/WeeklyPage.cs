namespace Quorvanta.Game.Leaderboard;

/// <summary>The week's board: a podium above the list, and a tutorial that opens by itself once.</summary>
public sealed class WeeklyPage() : LeaderboardPage(LeaderboardPageType.WeekTopPlayers, SheetTop)
{
    private const float SheetTop = 900;

    private IUiManager _uiManager = null!;
    private Podium _podium = null!;

    public event Action? TutorialClosed;

    /// <summary>True from the moment the tutorial is asked for, before it shows.</summary>
    public bool IsTutorialOpen { get; private set; }

    protected override IReadOnlyList<LeaderboardTopCard> TopCards => _podium.TopCards;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public void ShowTutorial() => RunWhileAlive(async destroyed =>
    {
        if (IsTutorialOpen)
            return;

        // The tutorial waits three frames, because the board's own first frames are busy enough.
        IsTutorialOpen = true;
        await Wait.Frames(3, destroyed);

        // The view is loaded before the check: if the leaderboard is left meanwhile, its tutorial must not open over the home screen.
        if (await _uiManager.GetView(ViewNames.LeaderboardTutorial) is null || Object.FindInParents<UiView>() is not { IsOpen: true })
        {
            OnTutorialClosed();
            return;
        }

        Prefs.SeenWeeklyLeaderboardTutorial = true;
        await _uiManager.ShowPanel(ViewNames.LeaderboardTutorial, ShowOrder.OVERRIDE_CURRENT, onHidden: OnTutorialClosed);
    });

    protected override void Build()
    {
        _podium = Object.AddChild("Podium").At(Anchor.Top, 0, SheetTop).Sized(0).Add<Podium>();
        base.Build();
    }

    protected override void OnEnabled()
    {
        if (!Prefs.SeenWeeklyLeaderboardTutorial)
            ShowTutorial();
    }

    private void OnTutorialClosed()
    {
        IsTutorialOpen = false;
        TutorialClosed?.Invoke();
    }
}
