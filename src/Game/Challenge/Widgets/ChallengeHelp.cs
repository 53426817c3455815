namespace Quorvanta.Game.Challenge.Widgets;

/// <summary>A panel that explains a screen of the challenge in three lines.</summary>
public abstract class ChallengeHelp(LocalizeKey title, string picture, params (Icon Icon, LocalizeKey Text)[] lines) : Component
{
    protected override void Build()
    {
        SceneObject column = Object.AddPanel(title).Content;
        column.AddShowpiece(picture, 240);
        foreach ((Icon icon, LocalizeKey text) in lines)
        {
            SceneObject line = column.AddChild("Line").Sized(790, 124);
            line.AddMedallion(icon, 96).At(Anchor.Start, 48);
            line.AddParagraph("Text", text, TextAlignment.Start).Stretch(start: 96 + Tokens.Space.M).Color = Tokens.Color.Ink;
        }

        UiPanel view = Object.Get<UiPanel>();
        column.AddButton("OK", LocalizeStringKey.Common.Ok, ButtonLook.Primary, onTapped: view.Hide);
        view.IgnoreDoubleClickWhenShowing();
    }
}
