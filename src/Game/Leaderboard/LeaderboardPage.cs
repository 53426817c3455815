using Quorvanta.Game.Account;

namespace Quorvanta.Game.Leaderboard;

/// <summary>
/// One board on a sheet of paper; its rows are made a few at a time, as the player scrolls. A fill lasts for as long as the page stays
/// enabled, so <see cref="Component.WhileEnabled"/> is its version: every answer, step and tween carries that token.
/// </summary>
public class LeaderboardPage(LeaderboardPageType pageType, float sheetTop) : Component
{
    private const int InitialItemsToCreate = 15;
    private const int ItemsPerScrollLoad = 10;
    private const int ItemsPerFrame = 5;

    /// <summary>The sheet runs on below the stage, behind the banner's strip.</summary>
    private const float SheetOverhang = 300;

    private readonly Queue<LeaderboardPlayer> _unmade = [];
    private BoardList _list = null!;
    private BoardNote _note = null!;
    private bool _isCreatingItems;

    public LeaderboardPageType PageType => pageType;

    /// <summary>What the player should be told about the latest load, if anything.</summary>
    public LocalizeKey? StatusMessageKey { get; private set; }

    /// <summary>The cards that take the first places instead of the list.</summary>
    protected virtual IReadOnlyList<LeaderboardTopCard> TopCards => [];

    /// <param name="onLoaded">Hears once whether there is a board to see, unless the page is closed or filled again before.</param>
    public void FillPage(Action<bool> onLoaded)
    {
        ClosePage();
        Object.SetActive(true);
        CancellationToken fill = WhileEnabled;
        var request = new LeaderBoardPageModel(PageType);
        request.OnFetchComplete = content =>
        {
            if (content is not null)
            {
                SetPlayersDataAsync(content, onLoaded, fill).Forget();
                return;
            }

            StatusMessageKey = request.FailureMessageKey;
            _note.ShowNoAnswer();
            onLoaded(false);
        };
        fill.Register(request.Cancel);
        LeaderboardFetch.GetLeaderBoard(request);
    }

    public void ClosePage()
    {
        Object.SetActive(false);
        (StatusMessageKey, _isCreatingItems) = (null, false);
        _unmade.Clear();
        _list.Clear();
        _note.Object.SetActive(false);
        foreach (LeaderboardTopCard card in TopCards)
            card.Object.SetActive(false);
    }

    protected override void Build()
    {
        Object.SetActive(false);
        Object.AddChild("Sheet").Stretch(top: sheetTop, bottom: -SheetOverhang)
            .Add(new Fill { Color = Tokens.Color.PaperLow, CornerRadius = Tokens.Radius.Panel });
        SceneObject list = Object.AddChild("List").Stretch(top: sheetTop + Tokens.Space.SafeMargin);
        _note = list.AddChild("Note").Add<BoardNote>();
        _list = list.Add<BoardList>();
    }

    protected override void Update()
    {
        if (_unmade.Count > 0 && !_isCreatingItems && _list.IsNearEnd)
            CreateNextItemsAsync(ItemsPerScrollLoad, WhileEnabled).Forget();
    }

    private async Task SetPlayersDataAsync(LeaderBoardContentModel content, Action<bool> onLoaded, CancellationToken fill)
    {
        LeaderboardPlayer[] players = [.. content.AllPlayers.Select(row => row.PlayerData)];
        if (content.IsFromCache)
            StatusMessageKey = LocalizeStringKey.Alert.LeaderboardCachedAlert;
        else if (players.Length == 0 && !PlayFabController.IsSignedOut)
            StatusMessageKey = LocalizeStringKey.Alert.LeaderboardEmptyAlert;

        // The player's own card shows a prize on the all-time board too: what that rank would win on the weekly board.
        LeaderboardPlayer? own = content.CurrentPlayer?.PlayerData;
        if (own is not null)
            _list.CurrentPlayerCard.SetupCard(own, LeaderboardPrizes.GetPrizeBaseOnRank(own.Rank));

        foreach ((LeaderboardTopCard card, LeaderboardPlayer player) in TopCards.Zip(players))
        {
            // One podium card per frame: a local service answers so fast that the panel itself is still being drawn for the first time.
            await Wait.NextFrame(fill);
            card.SetupCard(player, PrizeOf(player));
            card.Object.SetActive(true);
        }

        foreach (LeaderboardPlayer player in players.Skip(TopCards.Count))
            _unmade.Enqueue(player);
        await CreateNextItemsAsync(InitialItemsToCreate, fill);

        if (own is not null && !Array.Exists(players, player => player.IsCurrentPlayer))
            _list.CurrentPlayerCard.SetActive(true);
        if (players.Length == 0)
            _note.ShowNobody();
        else if (_unmade.Count == 0 && _list.Object.Height - _list.RowsHeight >= BoardNote.NeededHeight)
            _note.ShowFew(_list.RowsHeight);
        onLoaded(true);
    }

    private async Task CreateNextItemsAsync(int count, CancellationToken fill)
    {
        _isCreatingItems = true;
        for (int made = 0; made < count && _unmade.TryDequeue(out LeaderboardPlayer? player); made++)
        {
            LeaderboardCard card = _list.AddRow(player, PrizeOf(player));
            card.PlayAppear(made);
            if (player.IsCurrentPlayer)
                _list.ScrollToCurrentPlayer(card, fill);
            if (made % ItemsPerFrame == ItemsPerFrame - 1)
                await Wait.NextFrame(fill);
        }

        _isCreatingItems = false;
    }

    private int PrizeOf(LeaderboardPlayer player) =>
        PageType == LeaderboardPageType.TopPlayers ? 0 : LeaderboardPrizes.GetPrizeBaseOnRank(player.Rank);
}
