namespace Quorvanta.Game.Leaderboard;

/// <summary>
/// The player's own card, pinned to the foot of the list with the paper below it. It stands in for the own row until that has risen past.
/// </summary>
public sealed class CurrentPlayerLeaderboardCard : LeaderboardCard
{
    private LeaderboardCard? _row;

    private SceneObject Foot => Object.Parent!;

    /// <summary>Without a row to follow it stays in view.</summary>
    public void SetPlayerCellInLeaderBoard(LeaderboardCard? row) => _row = row;

    public void SetActive(bool active) => Foot.SetActive(active);

    protected override void Dress(LeaderboardPlayer player, int prize)
    {
        base.Dress(player, prize);
        Painted ground = Object.Get<Painted>();
        ground.Painting = (Face)ground.Painting! with { Shadow = Tokens.Shadow.Soft };
    }

    protected override void OnEnabled() => Follow();

    protected override void LateUpdate() => Follow();

    private void Follow() => Foot.Alpha = _row is null || _row.Object.WorldCentre.Y >= Object.WorldCentre.Y ? 1 : 0;
}
