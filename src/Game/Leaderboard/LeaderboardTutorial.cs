/*
 * Explains the weekly board in three steps and a row of prize tiles, closed by one button. The
 * tiles are made from LeaderboardPrizes.Steps, the same table that prices the ranks on the boards,
 * so a change there shows here too.
 */
using Quorvanta.Game.Rewards;

namespace Quorvanta.Game.Leaderboard;

/// <summary>The view "LeaderboardTutorial": how a week runs, and what its places pay.</summary>
public sealed class LeaderboardTutorial : Component
{
    private const float Width = 780;
    private const float PrizeGap = 12;

    protected override void Build()
    {
        UiPanel view = Object.Get<UiPanel>();
        view.IgnoreDoubleClickWhenShowing();
        SceneObject content = Object.AddPanel("LEADERBOARD/TUTORIAL/TITLE").Content;
        content.AddStep(Icons.Trophy, "LEADERBOARD/TUTORIAL/SCORE");
        content.AddStep(Icons.Clock, "LEADERBOARD/TUTORIAL/WEEK");
        content.AddStep(Icons.Gift, "LEADERBOARD/TUTORIAL/PRIZE");

        SceneObject prizes = content.AddRow("Prizes", 290, PrizeGap);
        // A step names only its last rank, so the first is carried over from the step before: last
        // ranks 1, 2, 3 and 10 give the tiles 1, 2, 3 and 4 to 10.
        int firstRank = 1;
        foreach ((int lastRank, int coins) in LeaderboardPrizes.Steps)
        {
            AddPrize(prizes, firstRank, lastRank, coins);
            firstRank = lastRank + 1;
        }

        content.AddButton("OK", "COMMON/BUTTON/OK", ButtonLook.Primary, onTapped: view.Hide);
    }

    private static void AddPrize(SceneObject row, int firstRank, int lastRank, int coins)
    {
        // One gap is added before dividing because there is one gap fewer than tiles: (780 + 12) /
        // 4 - 12 = 186, and four tiles with three gaps make 780 again.
        float width = (Width + PrizeGap) / LeaderboardPrizes.Steps.Count - PrizeGap;
        SceneObject tile = row.AddInset($"Place {firstRank}", width, row.Height);
        Text place = tile.AddLabel("Place", null, Tokens.Type.Label, Tokens.Color.InkSoft).At(Anchor.Top, 0, 42).Sized(width - 16, 48);
        // A step of one rank gets the wording for a single place, a longer one that for a range.
        place.Localize(firstRank == lastRank ? "LEADERBOARD/TUTORIAL/PLACE" : "LEADERBOARD/TUTORIAL/PLACES", firstRank, lastRank);
        tile.AddLargePicture(RewardBoxAnimation.PictureOf(firstRank, isOpen: false), 160).At(Anchor.Centre, 0, -6);
        tile.AddLabel("Coins", null, Tokens.Type.Number with { Size = 38 }).At(Anchor.Bottom, 0, -44).Sized(width - 16, 52)
            .Localize(() => $"<sprite index=0> {LocalizationUtils.AddDividerToNumber(coins)}");
    }
}
