using System.Globalization;
using Quorvanta.Game.Rewards;
using SkiaSharp;

namespace Quorvanta.Game.Leaderboard;

/// <summary>One player on a board: rank, avatar, name, prize and score. As it stands it is a row of the list.</summary>
public class LeaderboardCard : Component
{
    public const float RowWidth = 1000;
    public const float RowHeight = 128;

    private const int MaxNameLength = 20;
    private const float AppearDuration = 0.28f;
    private const float AppearDelayStep = 0.02f;
    private const float AppearStartScale = 0.975f;
    private const float AppearRise = 28;
    private const float NameStart = 244;

    private Painted _background = null!;
    private Image _medal = null!;
    private Image _trophy = null!;
    private Text _rank = null!;

    public static IReadOnlyList<string> Medals { get; } = ["medal-1", "medal-2", "medal-3"];

    protected Image Avatar { get; set; } = null!;
    protected Text PlayerName { get; set; } = null!;
    protected Text PlayerScore { get; set; } = null!;
    protected SceneObject Prize { get; set; } = null!;
    protected LargePicture RewardIcon { get; set; } = null!;
    protected Text RewardAmount { get; set; } = null!;

    /// <param name="prize">Coins; 0 for none.</param>
    public void SetupCard(LeaderboardPlayer player, int prize)
    {
        Dress(player, prize);
        Avatar.Picture = ImageKeeper.Instance.GetAvatarImageByName(player.Avatar);
        PlayerScore.Value = LocalizationUtils.AddNumberUnit(Plain(player.Score), truncate: false, "0.#", "0.##", "0.####");
        ShowName(player.Name);
        RewardIcon.Picture = RewardBoxAnimation.PictureOf(player.Rank, isOpen: false);
        RewardAmount.Value = LocalizationUtils.FormatGain(prize);
        Prize.SetActive(prize > 0);
    }

    /// <param name="index">Its place among the rows that are made with it.</param>
    public void PlayAppear(int index)
    {
        float delay = AppearDelayStep * index, y = Object.Position.Y;
        (Object.Alpha, Object.Scale) = (0, new Vector2(AppearStartScale));
        Object.Position += new Vector2(0, AppearRise);
        Object.FadeTo(1, AppearDuration, Ease.OutSine).Delayed(delay);
        Object.ScaleTo(1, AppearDuration, Ease.OutCubic).Delayed(delay);
        Object.MoveYTo(y, AppearDuration, Ease.OutCubic).Delayed(delay);
    }

    protected static Text AddName(SceneObject box, float size, TextAlignment alignment)
    {
        // A name can pile any number of accents on one letter. Clipping keeps them off the neighbouring rows.
        box.ClipsChildren = true;
        Text name = box.AddLabel("Name", null, Tokens.Type.Number with { Size = size }, alignment: alignment).Stretch(start: 4, end: 4);

        // A long name shrinks instead of wrapping. ShowName shortens it, so that it need not shrink far.
        (name.IsForeign, name.MinScale) = (true, 0.05f);
        return name;
    }

    protected override void Build()
    {
        Object.Sized(RowWidth, RowHeight);
        _background = Object.Add<Painted>();
        _medal = Object.AddChild("Medal").At(Anchor.Start, 68, 8).Sized(104).Add<Image>();
        _rank = Object.AddLabel("Rank", null, Tokens.Type.Number).At(Anchor.Start, 68).Sized(96, 60);
        Avatar = Object.AddChild("Avatar").At(Anchor.Start, 178).Sized(100).Add<Image>();
        PlayerName = AddName(Object.AddChild("NameBox").Pivoted(Anchor.Start).At(Anchor.Start, NameStart), 40, TextAlignment.Start);

        Prize = Object.AddChild("Reward").At(Anchor.End, -290);
        Prize.SetActive(false);
        RewardIcon = Prize.AddLargePicture(RewardBoxAnimation.PictureOf(1, isOpen: false), 80).At(Anchor.Centre, 0, -19);
        RewardAmount = Prize.AddLabel("Amount", null, Tokens.Type.Number with { Size = 30 }).At(Anchor.Centre, 0, 35).Sized(124, 40);

        _trophy = Object.AddIcon(Icons.Trophy, 46).At(Anchor.End, -196);
        PlayerScore = Object.AddLabel("Score", null, Tokens.Type.Number with { Size = 42 }, alignment: TextAlignment.Start)
            .Docked(Anchor.End, -24).Sized(138, 60);
    }

    /// <summary>What depends on the kind of card: ground, colours, rank and room for the name.</summary>
    protected virtual void Dress(LeaderboardPlayer player, int prize)
    {
        bool isOwn = player.IsCurrentPlayer, hasMedal = player.Rank <= Medals.Count;
        Glaze glaze = isOwn ? ThemeHandler.Season.Accent : Glaze.Flat(Tokens.Color.White) with { Lip = Tokens.Color.PaperLip };
        _background.Painting = new Face(glaze, Outline.Rounded(Tokens.Radius.Card)) { Lip = 6, Shadow = null, LineInset = isOwn ? 7 : 0 };
        PlayerName.Color = PlayerScore.Color = RewardAmount.Color = glaze.Text;
        _trophy.Tint = isOwn ? Tokens.Color.Gilt : Tokens.Color.Gold;

        _medal.Show(hasMedal ? Medals[player.Rank - 1] : null);
        _rank.Value = LocalizationUtils.AddNumberUnit(Plain(player.Rank), truncate: true, "0.#", "0.##", "0.###");
        SKColor plainRank = isOwn ? glaze.Text : Tokens.Color.InkSoft;
        (_rank.Color, _rank.Size) = hasMedal ? (Tokens.Color.Ink, 38) : (plainRank, Tokens.Type.Number.Size);
        PlayerName.Object.Parent!.Sized(RowWidth - NameStart - (prize > 0 ? 352 : 236), RowHeight - Tokens.Space.M);
    }

    private static string Plain(int number) => number.ToString(CultureInfo.InvariantCulture);

    /// <summary>Control characters, line breaks, and the marks that would change a name's writing direction.</summary>
    private static bool IsCommand(char c) => char.IsControl(c) || c is (>= '\u2028' and <= '\u202E') or (>= '\u2066' and <= '\u2069');

    private void ShowName(string name)
    {
        name = string.Concat(name.Select(c => IsCommand(c) ? ' ' : c)).Trim();

        // Wide letters are cut sooner, so that what is left can be read.
        float widest = PlayerName.Object.Width * PlayerName.Size / Tokens.Type.Small.Size;
        int length = MaxNameLength;
        do
        {
            PlayerName.Value = name.TruncateLongStringWith3Dots(length);

            // The direction decides on which side the dots stand, so letters that were cut off have no say in it.
            PlayerName.Direction = Bidi.HasRightToLeftLetters(PlayerName.Value) ? TextDirection.RightToLeft : TextDirection.LeftToRight;
            length -= 2;
        }
        while (PlayerName.PreferredWidth > widest && length > 3);
    }
}
