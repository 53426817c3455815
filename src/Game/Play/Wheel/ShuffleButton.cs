/*
 * Passes a tap on to the session's Pan, and skips the shuffle while that is null.
 */
namespace Quorvanta.Game.Play.Wheel;

public sealed class ShuffleButton : MyButton
{
    private GameplaySession _session = null!;

    public void Construct(GameplaySession session) => _session = session;

    public override void OnButtonClick()
    {
        base.OnButtonClick();
        _session.Pan?.Shuffle();
    }
}
