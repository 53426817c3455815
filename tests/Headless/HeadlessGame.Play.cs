using Quorvanta.Game.Play;
using Quorvanta.Game.Play.Wheel;

namespace Quorvanta.Headless;

public sealed partial class HeadlessGame
{
    /// <summary>The level on the screen: what a player who knows all the words would know.</summary>
    public GameLevel Level => Get<GameplaySession>().Controller?.GameLevel ?? throw Missing("No level is in play.");

    /// <summary>Where the wheel's letters for a word stand.</summary>
    public Vector2[] WayOf(string word)
    {
        Pan wheel = Get<GameplaySession>().Pan ?? throw Missing("No wheel is shown.");
        return [.. (wheel.SlotsOf(word) ?? throw Missing($"The wheel cannot spell \"{word}\".")).Select(wheel.LetterPosition)];
    }

    /// <summary>Draws the word across the wheel, a letter a frame.</summary>
    public void Swipe(string word) => Drag(WayOf(word));

    /// <summary>Waits for the level's entrance, taps away its tutorial, swipes what is missing, and waits for the ending panel.</summary>
    /// <param name="rest">Seconds spent on that panel.</param>
    public void FinishLevel(double rest = 0.5)
    {
        Advance(1);
        DismissTutorial();
        foreach (var row in Get<GameplaySession>().WordRegion!.Lines.Where(row => !row.IsShown))
            Swipe(row.Answer);
        WaitFor("Win");
        Advance(rest);
    }

    public void DismissTutorial()
    {
        if (!Shows("TutorialPanel"))
            return;

        // Nobody reads it any faster, and until then it ignores the player.
        Advance(0.5);
        Press(Key.Escape);
        Advance(0.5);
    }
}
