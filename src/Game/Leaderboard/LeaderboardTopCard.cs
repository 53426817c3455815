using Quorvanta.Game.Rewards;

namespace Quorvanta.Game.Leaderboard;

/// <summary>Whoever stands on a step of the podium. Its object lies at the middle of the step's top edge.</summary>
public sealed class LeaderboardTopCard(float avatarY, float avatarSize) : LeaderboardCard
{
    private SceneObject _ownMark = null!;

    protected override void Build()
    {
        Avatar = Object.AddChild("Avatar").At(Anchor.Centre, 0, avatarY).Sized(avatarSize).Add<Image>();
        Glaze accent = ThemeHandler.Season.Accent;
        _ownMark = Avatar.Object.AddPainted("Own", new Face(accent, Outline.Pill) { Lip = 4, LineInset = 0, Shadow = null })
            .At(Anchor.Top, 0, -6).Sized(108, 48).Object;
        _ownMark.AddLabel("Label", "LEADERBOARD/YOU", Tokens.Type.Number with { Size = 30 }, accent.Text).Stretch(start: 8, end: 8);
        SceneObject nameBox = Object.AddChild("NameBox").At(Anchor.Centre, 0, 60).Sized(Podium.StepWidth - 16, 64);
        PlayerName = AddName(nameBox, 36, TextAlignment.Center);
        PlayerScore = Object.AddLabel("Score", null, Tokens.Type.Number).At(Anchor.Centre, 0, 114).Sized(Podium.StepWidth - 40, 56);

        Prize = Object.AddPainted("Reward", Face.Card(Tokens.Radius.Chip) with { Lip = 4, Shadow = null })
            .At(Anchor.Centre, 0, 178).Sized(204, 58).Object;
        RewardIcon = Prize.AddLargePicture(RewardBoxAnimation.PictureOf(1, isOpen: false), 72).At(Anchor.Start, 40, -5);
        RewardAmount = Prize.AddLabel("Amount", null, Tokens.Type.Number with { Size = 34 }).Stretch(start: 72, end: 14);
    }

    // The step has the colour and the medal; only the player's own place is marked.
    protected override void Dress(LeaderboardPlayer player, int prize) => _ownMark.SetActive(player.IsCurrentPlayer);
}
