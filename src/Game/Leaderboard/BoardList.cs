namespace Quorvanta.Game.Leaderboard;

/// <summary>The rows of a board in their scroll view, and the pinned card at its foot.</summary>
internal sealed class BoardList : Component
{
    private const float Gap = 20;
    private const float Pitch = LeaderboardCard.RowHeight + Gap;
    private const float FootMargin = 32;
    private const float LoadMoreThreshold = 0.15f;
    private const float ScrollSeconds = 2;
    private const float FullBoardRows = 100;

    private ScrollView _scroll = null!;

    public CurrentPlayerLeaderboardCard CurrentPlayerCard { get; private set; } = null!;

    public int RowCount => _scroll.Content.Children.Count;

    public float RowsHeight => RowCount * Pitch;

    /// <summary>Also in a window so tall that there is nothing to scroll yet.</summary>
    public bool IsNearEnd => _scroll.MaxOffset == 0 || _scroll.NormalizedPosition >= 1 - LoadMoreThreshold;

    public LeaderboardCard AddRow(LeaderboardPlayer player, int prize)
    {
        float middle = RowsHeight + LeaderboardCard.RowHeight / 2;
        LeaderboardCard card = _scroll.Content.AddChild($"Row {player.Rank}").At(Anchor.Top, 0, middle).Add<LeaderboardCard>();
        card.SetupCard(player, prize);

        // The last row can be scrolled clear of the pinned card.
        _scroll.Content.Height = RowsHeight + LeaderboardCard.RowHeight + FootMargin;
        return card;
    }

    /// <summary>Scrolls to the player's row, which was added last, then shows the pinned card. A drag cuts the scrolling short.</summary>
    public void ScrollToCurrentPlayer(LeaderboardCard row, CancellationToken fill)
    {
        CurrentPlayerCard.SetPlayerCellInLeaderBoard(row);
        if (_scroll.IsDragged)
        {
            Pin();
            return;
        }

        _scroll.Stop();
        (int index, float from) = (RowCount - 1, _scroll.Offset);
        Tween.Float(0, 1, ScrollSeconds, share => _scroll.Offset = float.Lerp(from, OffsetShowing(index), share), Ease.InOutBack)
            .WithTarget(_scroll).BoundTo(fill).OnComplete(Pin).OnKill(Pin);

        void Pin()
        {
            if (!fill.IsCancellationRequested)
                CurrentPlayerCard.SetActive(true);
        }
    }

    public void Clear()
    {
        _scroll.Content.DestroyChildren();
        _scroll.Content.Height = 0;
        _scroll.NormalizedPosition = 0;
        CurrentPlayerCard.SetPlayerCellInLeaderBoard(null);
        CurrentPlayerCard.SetActive(false);
    }

    protected override void Build()
    {
        _scroll = Object.AddChild("Rows").Stretch().Add<ScrollView>();

        // Paper from the pinned card's middle down, or the rows would look out from under it.
        SceneObject foot = Object.AddChild("Foot").Pivoted(Anchor.Bottom).At(Anchor.Bottom).StretchWidth();
        foot.Height = LeaderboardCard.RowHeight / 2 + FootMargin;
        foot.Add(new Fill { Color = Tokens.Color.PaperLow });
        CurrentPlayerCard = foot.AddChild("Pinned").At(Anchor.Top).Add<CurrentPlayerLeaderboardCard>();
        Clear();
    }

    /// <summary>
    /// The scroll offset for a row: in proportion to its place on a full board, but always such that the row is in view. It is worked out
    /// in every frame, because rows may be added meanwhile.
    /// </summary>
    private float OffsetShowing(int index)
    {
        float atTop = index * Pitch, abovePinned = atTop + Pitch + LeaderboardCard.RowHeight + FootMargin - Object.Height;
        return Math.Clamp(Math.Clamp(index / FullBoardRows * _scroll.MaxOffset, abovePinned, atTop), 0, _scroll.MaxOffset);
    }
}
