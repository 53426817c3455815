/*
 * Draws a swipe over seven avatars seated round a plate. Each frame is worked out from the time
 * alone, with nothing carried over from the frame before. DrawScene turns the time into a number
 * of finished steps, draws the line up to the finger, then the friends over it and the hand on
 * top. SeatOf fixes both where a friend sits and the path of the swipe.
 */
using SkiaSharp;

namespace Quorvanta.Game.Ads.Fallback;

/// <summary>The garden's animals sit down round the plate like letters, and one swipe joins them all.</summary>
internal sealed class FriendsClip : PictureClip
{
    /// <summary>
    /// These numbers are positions in Stills, with the friends from FirstFriend on. Reordering that
    /// list means renumbering here.
    /// </summary>
    private const int Garden = 0;
    private const int Plate = 1;
    private const int Hand = 2;
    private const int Bird = 3;
    private const int FirstFriend = 4;
    private const float SwipeAt = 3.2f;
    private const float StepSeconds = 0.75f;

    private static readonly string[] Friends = ["01-cat", "03-hoopoe", "04-lion", "05-goldfish", "07-gazelle", "08-owl", "10-fox"];

    public override string Soundtrack => "Menu";

    protected override IEnumerable<Still> Stills =>
    [
        new(Tokens.Of(ThemeType.Spring).PlayPicture, Width, Height),
        new(Tokens.Of(ThemeType.Spring).PlatePicture, 960, 960),
        new("tutorial-hand", 220, 220),
        new("rose-and-nightingale", 720, 560),
        .. Friends.Select(friend => new Still("avatar-" + friend, 190, 190) { Under = Face.Card(radius: 110), Border = 8 }),
    ];

    private static Vector2 PlateCentre => new(Width / 2, 1290);

    protected override void DrawScene(SKCanvas canvas, float time)
    {
        int last = Friends.Length - 1;
        // At 5 seconds, (5 - 3.2) / 0.75 gives 2.4 steps: two lines are complete and the third is
        // on its way. All six are done at 7.7 seconds.
        float steps = Math.Clamp((time - SwipeAt) / StepSeconds, 0, last), doneAt = SwipeAt + last * StepSeconds;
        Put(canvas, Garden, Middle);
        Put(canvas, Plate, PlateCentre);
        Put(canvas, Bird, new Vector2(Width / 2, 440 + 12 * MathF.Sin(time * 2)), Share(time, 0.6f, 0.8f));

        // Before the swipe the loop does not run, and the finger rests on the first seat.
        Vector2 finger = SeatOf(0);
        for (int i = 0; i < steps; i++)
        {
            finger = Vector2.Lerp(SeatOf(i), SeatOf(i + 1), Ease.InOutSine.At(steps - i));
            Line(canvas, SeatOf(i), finger, Tokens.Of(ThemeType.Spring).Line, 26);
        }

        for (int i = 0; i <= last; i++)
        {
            // A friend hops when the finger reaches its seat. The cheer runs through them later,
            // 0.12 seconds apart, from 0.6 seconds after the last line.
            float greeting = Hop(time, SwipeAt + i * StepSeconds), cheer = Hop(time, doneAt + 0.6f + i * 0.12f);
            float scale = Ease.OutBack.At(Share(time, 0.6f + i * 0.28f, 0.45f)) + 0.2f * greeting;
            Put(canvas, FirstFriend + i, SeatOf(i) - new Vector2(0, 70 * cheer), scale: scale);
        }

        // The second share takes away what the first has given, so the hand leaves once the swipe
        // is done.
        Put(canvas, Hand, finger + new Vector2(40, 110), Share(time, SwipeAt - 0.4f, 0.3f) - Share(time, doneAt + 0.2f, 0.3f));
        DrawPetals(canvas, time, ThemeType.Spring);
    }

    /// <summary>
    /// Half a sine wave: a share of 0.5 gives the full 1, and a finished one gives 0.
    /// </summary>
    private static float Hop(float time, float start) => Share(time, start, 0.45f) is < 1 and var share ? MathF.Sin(share * MathF.PI) : 0;

    /// <summary>Every third seat in turn, so that the swipe draws a star.</summary>
    private static Vector2 SeatOf(int friend)
    {
        (float sin, float cos) = float.SinCos(MathF.Tau * friend * 3 / Friends.Length);
        // The minus puts friend 0 at the top. Seven and three have no common divisor, so no two
        // friends share a seat; nine friends would fall on just three.
        return PlateCentre + new Vector2(sin, -cos) * 310;
    }
}
