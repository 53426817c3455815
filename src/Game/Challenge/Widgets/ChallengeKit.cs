namespace Quorvanta.Game.Challenge.Widgets;

public static class ChallengeKit
{
    /// <summary>The picture at the head of a panel's column, in its light. Answers the picture.</summary>
    public static SceneObject AddShowpiece(this SceneObject column, string picture, float size)
    {
        SceneObject place = column.AddChild("Showpiece").Sized(size);
        place.AddHalo(size * 0.85f, Tokens.Color.Saffron);
        return place.AddLargePicture(picture, size).Object;
    }

    /// <summary>A streak of light over what a bar has filled, for the moments when it has grown.</summary>
    public static Shine AddShine(this ProgressBar bar) => bar.Filled.AddChild("Shine").Stretch().Add(new Shine { Repeats = false });

    /// <summary>
    /// Places an object at a share of its parent's width. The parent should be as long as the way that a bar's tip travels.
    /// </summary>
    public static SceneObject AtShare(this SceneObject onRail, float share, float y = 0) => onRail.At(new Vector2(share, 0.5f), 0, y);
}
