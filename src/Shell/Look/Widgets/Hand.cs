namespace Quorvanta.Shell.Look;

public static class Hand
{
    private const float Size = 230;

    private static readonly Vector2 Fingertip = new Vector2(60, 33) / 256;

    /// <summary>The tutorial's hand, placed and turned by its fingertip. Its parent has to keep its direction.</summary>
    public static SceneObject AddHand(this SceneObject parent) => parent.AddPicture("tutorial-hand", Size).Pivoted(Fingertip).Object;
}
