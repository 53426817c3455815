/*
 * Runs the entrance of the bar and the cards as one sequence, which Chapter starts and can cut
 * short with SnapToFinalState. The pointer is ignored from Play until the sequence completes, and
 * its completion handler is what turns input on again.
 */
namespace Quorvanta.Game.Chapters;

/// <summary>
/// The map's entrance: the top bar drops in and the cards around the player's rise one after the other. Taps wait for its end.
/// </summary>
public sealed class ChapterIntro(SceneObject inputGuard, SceneObject topBar)
{
    private const float TopChromeOffset = 400;
    private const float TopChromeDuration = 0.3f;
    private const float CardStagger = 0.04f;
    private const float CardDuration = 0.28f;
    private const int CardsPerSide = 3;
    private const float CardStartScale = 0.97f;
    private const float CardStartYOffset = 36;

    private Tween? _running;

    public void Play(ChapterTower tower, int currentChapter)
    {
        // Must come first: Arrive takes the present position as its goal, so a half-arrived bar
        // would stop there, and the old run's completion would switch input on again after the
        // next line.
        SnapToFinalState();
        inputGuard.IgnoresPointer = true;
        Sequence intro = Tween.Sequence().Append(Arrive(topBar, -TopChromeOffset, TopChromeDuration));

        float delay = 0;
        // From the top down: chapter 5 gives 8 to 2. Chapters without a card add no delay.
        for (int chapter = currentChapter + CardsPerSide; chapter >= currentChapter - CardsPerSide; chapter--)
        {
            if (tower.CardOf(chapter)?.Body is not { } card)
                continue;
            card.Scale = new Vector2(CardStartScale);
            card.Alpha = 0;
            intro.Insert(delay, card.ScaleTo(1, CardDuration, Ease.OutCubic))
                .Insert(delay, card.FadeTo(1, 0.8f * CardDuration, Ease.OutQuad))
                .Insert(delay, Arrive(card, CardStartYOffset, CardDuration));
            delay += CardStagger;
        }

        _running = intro.Unscaled().OnComplete(() => inputGuard.IgnoresPointer = false);
    }

    public void SnapToFinalState() => _running?.Complete();

    private static Tween Arrive(SceneObject element, float offset, float seconds)
    {
        Vector2 origin = element.Position;
        element.Position += new Vector2(0, offset);
        return element.MoveTo(origin, seconds, Ease.OutCubic);
    }
}
