/*
 * Drives buttons, a scrolling list and a grid of toggles with simulated pointer and keys. Each
 * test builds its objects under the stage's root, acts through the headless game and then checks
 * who was clicked, focused or switched. Buttons made by AddButton write their names into one
 * shared list, so its order and length show exactly which clicks arrived.
 */
using Quorvanta.Headless;

namespace Quorvanta.Engine.Tests;

public sealed class InputTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();
    private readonly List<string> _clicks = [];

    private SceneObject Root => _game.App.Stage.Root;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_button_keeps_its_pointer_and_clicks_only_when_released_inside()
    {
        Vector2 first = AddButton(Root, "First").At(Anchor.Top, 0, 200).WorldCentre;
        Vector2 second = AddButton(Root, "Second").At(Anchor.Top, 0, 600).WorldCentre;

        _game.Drag(first, second);
        // Leaving the button does not lose the press: back inside, the release clicks. The drag
        // before it ended outside and gave nothing, and the second button never clicks for a press
        // that began elsewhere.
        _game.Drag(first, second, first);

        Assert.Equal(["First"], _clicks);
    }

    [Fact]
    public void Nothing_behind_a_modal_panel_hears_pointer_or_keys_unless_it_is_lifted()
    {
        SceneObject behind = AddButton(Root, "Behind");
        // Focus and a held press are both on the button before the panel appears, so the release
        // and Enter below test input that was already under way.
        _game.Press(Key.Tab);
        _game.PressAt(behind.WorldCentre);
        Root.AddChild("Panel").IsModal = true;

        _game.Release();
        _game.Press(Key.Enter);
        _game.TapAt(behind.WorldCentre);
        Assert.Empty(_clicks);

        // Sorting it above the panel lets it hear again: one click comes from Enter and one from
        // the tap.
        behind.Sorting = new Sorting(1);
        _game.Press(Key.Tab);
        _game.Press(Key.Enter);
        _game.Tap("Behind");
        Assert.Equal(["Behind", "Behind"], _clicks);
    }

    [Fact]
    public void A_list_scrolls_in_place_of_clicking_and_comes_to_rest_within_its_ends()
    {
        ScrollView list = Root.AddChild("List").Sized(600, 600).Add<ScrollView>();
        list.Content.Add(new VerticalLayout { FitsHeight = true, Spacing = 50 });
        SceneObject[] rows = [.. Enumerable.Range(0, 10).Select(i => AddButton(list.Content, $"Row{i}"))];
        _game.Frame();
        // Ten rows of 100 and nine gaps of 50.
        Assert.Equal(1450, list.Content.Height);
        Assert.False(_game.CanTap("Row9"));

        Vector2 grip = rows[3].WorldCentre;
        // The pointer moves up by 5 x 90 = 450, while the list can scroll 1450 - 600 = 850. The
        // momentum after release has to cover the rest and stop at the end.
        _game.Drag([.. Enumerable.Range(0, 6).Select(step => grip - new Vector2(0, 90 * step))]);
        _game.Advance(3);
        _game.Tap("Row9");

        Assert.Equal(list.MaxOffset, list.Offset);
        Assert.Equal(["Row9"], _clicks);
    }

    [Fact]
    public void Tab_walks_a_grid_of_toggles_in_reading_order_past_those_that_cannot_be_used()
    {
        _game.App.Stage.IsRightToLeft = true;
        SceneObject grid = _game.App.Stage.Root.AddChild("Grid");
        grid.Add(new GridLayout { Columns = 2, CellSize = new(200, 100), Spacing = new(20), FitsWidth = true, FitsHeight = true });
        Toggle[] toggles = [.. Enumerable.Range(0, 3).Select(_ => grid.AddChild("Toggle").Add<Toggle>())];
        toggles[1].Interactable = false;
        _game.Frame();
        // The grid is 420 x 220 around its centre. Right to left, the first cell is centred at x =
        // 210 - 100 = 110 and y = -110 + 50 = -60, and the third starts the second row on the
        // right again.
        Assert.Equal([new(110, -60), new(-110, -60), new(110, 60)], toggles.Select(toggle => toggle.Object.LocalPosition));

        // The second Tab passes over the disabled toggle, so Space switches the third.
        Array.ForEach([Key.Tab, Key.Tab, Key.Space], key => _game.Press(key));
        Assert.Equal([false, false, true], toggles.Select(toggle => toggle.IsOn));

        _game.Press(Key.Tab, shift: true);
        _game.App.Stage.Root.AddChild("Panel").IsModal = true;
        _game.Press(Key.Enter);
        // The panel leaves the focus where it was, yet Enter no longer reaches the toggle.
        Assert.Equal((true, false), (toggles[0].IsFocused, toggles[0].IsOn));
    }

    private SceneObject AddButton(SceneObject parent, string name)
    {
        Button button = parent.AddChild(name).Sized(300, 100).Add<Button>();
        button.Clicked += () => _clicks.Add(name);
        return button.Object;
    }
}
