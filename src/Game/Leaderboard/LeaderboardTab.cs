/*
 * Ties one board's page to a pill-shaped button; the panel gives the tap its action, marks the
 * open board through SelectTab and blocks taps through SetActiveTab while a board loads.
 */
namespace Quorvanta.Game.Leaderboard;

/// <summary>One half of the switch between the boards.</summary>
public sealed class LeaderboardTab(LeaderboardPage page, LocalizeKey label) : TapArea(Outline.Pill)
{
    private Painted _face = null!;
    private Text _label = null!;

    public LeaderboardPage Page => page;

    public void SelectTab(bool selected)
    {
        _face.Object.SetActive(selected);
        _label.Color = selected ? Tokens.Button.Primary.Text : Tokens.Color.InkOnDark;
    }

    /// <summary>
    /// Decides only whether the tab takes taps; which tab looks selected is left to SelectTab.
    /// </summary>
    public void SetActiveTab(bool active) => Button.Interactable = active;

    protected override void Build()
    {
        base.Build();
        _face = Body.AddPainted("Selected", new Face(Tokens.Button.Primary, Outline) { Lip = 5, LineInset = 0, Shadow = null }).Stretch();
        _label = Body.AddLabel("Label", label, Tokens.Type.ButtonSmall).Stretch(start: Tokens.Space.M, end: Tokens.Space.M);
    }
}
