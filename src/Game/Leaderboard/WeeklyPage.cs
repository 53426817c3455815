namespace Quorvanta.Game.Leaderboard;

/// <summary>The week's board: a podium above the list, and a tutorial that opens by itself once.</summary>
public sealed class WeeklyPage() : LeaderboardPage(LeaderboardPageType.WeekTopPlayers, SheetTop)
{
    private const float SheetTop = 900;

    private IUiManager _uiManager = null!;
    private Podium _podium = null!;

    public event Action? TutorialClosed;

    /// <summary>From the moment it is asked for.</summary>
    public bool IsTutorialOpen { get; private set; }

    protected override IReadOnlyList<LeaderboardTopCard> TopCards => _podium.TopCards;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public void ShowTutorial() => RunWhileAlive(async destroyed =>
    {
        if (IsTutorialOpen)
            return;

        // Not in the board's own first frames, which are full.
        IsTutorialOpen = true;
        await Wait.Frames(3, destroyed);

        // Built first: a leaderboard that is left meanwhile must not put its tutorial on the home screen.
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
