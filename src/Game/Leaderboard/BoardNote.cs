using Quorvanta.Game.Account;

namespace Quorvanta.Game.Leaderboard;

/// <summary>A picture and a few words for the room that a short board, or none, leaves on the sheet.</summary>
internal sealed class BoardNote : Component
{
    /// <summary>With its margins, and room for the pinned card below it.</summary>
    public const float NeededHeight = 800;

    private LargePicture _picture = null!;
    private Text _heading = null!;
    private Text _advice = null!;

    public void ShowNoAnswer() => Show("hourglass", "LEADERBOARD/NO_ANSWER/HEADING", "LEADERBOARD/NO_ANSWER/DESC");

    public void ShowNobody() => Invite("LEADERBOARD/NOBODY/HEADING", "LEADERBOARD/NOBODY/DESC", top: 0);

    public void ShowFew(float rowsHeight) => Invite("LEADERBOARD/FEW/HEADING", "LEADERBOARD/FEW/DESC", rowsHeight);

    protected override void Build()
    {
        Object.SetActive(false);
        Object.AddHalo(230, Tokens.Color.Saffron).At(Anchor.Centre, 0, -150);
        _picture = Object.AddLargePicture("trophy", 256).At(Anchor.Centre, 0, -150);
        _heading = Object.AddLabel("Heading", null, Tokens.Type.Heading).At(Anchor.Centre, 0, 70).Sized(900, 70);
        _advice = Object.AddParagraph("Advice", null).At(Anchor.Centre, 0, 180).Sized(820, 130);
        _advice.VerticalAlignment = TextAlignment.Start;
    }

    // What is won while signed out comes onto no board.
    private void Invite(LocalizeKey heading, LocalizeKey advice, float top) =>
        Show("trophy", heading, PlayFabController.IsSignedOut ? LocalizeStringKey.Popup.SignOutDescription : advice, top);

    private void Show(string picture, LocalizeKey heading, LocalizeKey advice, float top = 0)
    {
        _picture.Picture = picture;
        _heading.Localize(heading);
        _advice.Localize(advice);
        Object.Stretch(top: top).SetActive(true);
        Object.Alpha = 0;
        Object.FadeTo(1, Tokens.Motion.SceneFade.Seconds).BoundTo(WhileEnabled);
    }
}
