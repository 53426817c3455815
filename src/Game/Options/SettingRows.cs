/*
 * Builds a vertical list of setting rows. AddSwitch and AddButton both call AddRow for the sign
 * and the name, then dock their own control at the end of the row it returns. The list starts with
 * a height of 0 and the layout fits it to its rows, which stand in the order of the calls.
 */
namespace Quorvanta.Game.Options;

/// <summary>A list of settings with lines between them: a sign and a name at the start, the control at the end.</summary>
internal sealed class SettingRows : Component
{
    public const float Width = 780;

    private const float RowHeight = 132;
    private const float SignSize = 88;
    private const float ButtonWidth = 280;

    public Toggle AddSwitch<TSetting>(string name, Icon sign, LocalizeKey title) where TSetting : SettingToggle, new()
    {
        Switch control = AddRow(sign, title).AddSwitch(name).Docked(Anchor.End);
        control.Object.Add<TSetting>();
        return control.Toggle;
    }

    public FaceButton AddButton(string name, Icon sign, LocalizeKey title, Icon icon, Action? onTapped = null) =>
        AddRow(sign, title).AddButton(name, null, ButtonLook.Quiet, icon, onTapped).Sized(ButtonWidth, 88).Docked(Anchor.End, 0, -3);

    protected override void Build() => Object.Sized(Width, 0).Add(new VerticalLayout { FitsHeight = true });

    private SceneObject AddRow(Icon sign, LocalizeKey title)
    {
        // The first row has no line above it; each later one adds a line before itself.
        if (Object.Children.Count > 0)
            Object.AddRule(Width);

        SceneObject row = Object.AddChild("Row").Sized(Width, RowHeight);
        row.AddMedallion(sign, SignSize).Docked(Anchor.Start, 0, -2);
        // The name stops ButtonWidth short of the end, in switch rows too, so it never runs under
        // a button.
        row.AddLabel("Name", title, Tokens.Type.Heading with { Size = 46 }, alignment: TextAlignment.Start)
            .Stretch(start: SignSize + Tokens.Space.M, end: ButtonWidth);
        return row;
    }
}
