/*
 * Builds the three steps of the podium, each with a block, a vacant seat, a hidden card and a
 * medal. The weekly page hands TopCards to the code that fills a board, which pairs them with the
 * players in order, then sets up and shows one card per player. A card without a player stays
 * hidden, so the seat beneath it remains in view.
 */
using System.Globalization;

namespace Quorvanta.Game.Leaderboard;

/// <summary>Three steps with their medals, standing on the object's foot. A step that nobody has reached shows a vacant seat.</summary>
internal sealed class Podium : Component
{
    public const float StepWidth = 310;

    private const float Rim = 9;

    /// <summary>The steps reach this far behind the sheet, so that only their top corners are round.</summary>
    private const float Footing = 60;

    private readonly List<LeaderboardTopCard> _topCards = [];

    /// <summary>First place first.</summary>
    public IReadOnlyList<LeaderboardTopCard> TopCards => _topCards;

    protected override void Build()
    {
        // The order of these calls sets the ranks, not the positions: first place stands in the
        // middle, second to the left and third to the right.
        AddStep(Tokens.Podium.Gold, x: 0, height: 320, seat: 222);
        AddStep(Tokens.Podium.Silver, x: -330, height: 266, seat: 186);
        AddStep(Tokens.Podium.Bronze, x: 330, height: 230, seat: 186);
    }

    private void AddStep(Glaze glaze, float x, float height, float seat)
    {
        // Counts the cards made so far, so each step must add exactly one.
        int rank = _topCards.Count + 1;
        // Up is negative here. The seat's lower edge ends 22 above the step: for first place the
        // middle lies at -222 / 2 - 22 = -133.
        float seatY = -seat / 2 - 22;
        SceneObject step = Object.AddChild($"Step {rank}").At(Anchor.Bottom, x, -height).Sized(0);
        step.AddPainted("Block", new Face(glaze, Outline.Rounded(40)) { Lip = 0, LineInset = 0, Shadow = null })
            .Docked(Anchor.Top).Sized(StepWidth, height + Footing).BakesAhead = true;

        Painted frame = step.AddPainted("Seat", Face.Flat(glaze.Top, Outline.Pill) with { Shadow = Tokens.Shadow.Cell })
            .At(Anchor.Centre, 0, seatY).Sized(seat);
        frame.BakesAhead = true;
        frame.Object.AddPainted("Hollow", Face.Flat(Tokens.Color.Paper, Outline.Pill)).Stretch(Rim + 1, Rim + 1, Rim + 1, Rim + 1)
            .Object.AddIcon(Icons.Profile, seat * 0.5f, glaze.Bottom).At(Anchor.Centre, 0, -Rim);

        SceneObject card = step.AddChild("Card");
        card.SetActive(false);
        // The avatar fills the seat inside its rim, 222 - 2 * 9 = 204 for first place. The hollow
        // is 202, one less on each side, so the avatar covers it whole.
        _topCards.Add(card.Add(new LeaderboardTopCard(seatY, seat - 2 * Rim)));

        SceneObject medal = step.AddLargePicture(LeaderboardCard.Medals[rank - 1], 96).At(Anchor.Centre, 0, -18).Object;
        medal.AddLabel("Rank", null, Tokens.Type.Number with { Size = 38 }).At(Anchor.Centre, 0, -8).Sized(56)
            .Value = rank.ToString(CultureInfo.InvariantCulture);
    }
}
