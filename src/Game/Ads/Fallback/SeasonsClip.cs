/*
 * Shows four garden pictures in turn, sliding them sideways as time passes, with petals and a
 * growing row of emblems on top. Stills lists the pictures first and the emblems after them, and
 * DrawScene relies on that order: season 2 has its picture at 2 and its emblem at 6.
 */
using SkiaSharp;

namespace Quorvanta.Game.Ads.Fallback;

/// <summary>A walk past the pavilion while a year goes by.</summary>
internal sealed class SeasonsClip : PictureClip
{
    private const int Seasons = 4;
    private const float SeasonSeconds = 2.5f;
    private const float ChangeSeconds = 0.8f;
    private const float Walk = 640;

    public override string Soundtrack => "Menu";

    protected override IEnumerable<Still> Stills =>
    [
        .. Year.Select(season => new Still(season.HomePicture, Width + Walk, Height)),
        .. Year.Select(season => new Still(season.EmblemPicture, 130, 130) { Under = new Face(season.Accent, Outline.Pill), Border = 26 }),
    ];

    private static IEnumerable<SeasonTokens> Year => Enumerable.Range(0, Seasons).Select(season => Tokens.Of((ThemeType)season));

    protected override void DrawScene(SKCanvas canvas, float time)
    {
        // At 6 s this is 2. From 10 s on the division gives 4, and the minimum keeps the last
        // season under the end card.
        int season = Math.Min(Seasons - 1, (int)(time / SeasonSeconds));
        float arrival = season == 0 ? 1 : Share(time, season * SeasonSeconds, ChangeSeconds);
        // Moves from 320 right of the middle to 320 left; the pictures are 640 wider than the
        // frame, so no edge shows.
        Vector2 garden = Middle + new Vector2(Walk * (0.5f - time / (float)Seconds), 0);
        // The previous picture stays opaque beneath the new one while that fades in.
        if (arrival < 1)
            Put(canvas, season - 1, garden);
        Put(canvas, season, garden, Ease.InOutSine.At(arrival));
        DrawPetals(canvas, time, (ThemeType)season);

        for (int i = 0; i <= season; i++)
        {
            var place = new Vector2(Width / 2 + (i - 1.5f) * 220, Height - 230);
            Put(canvas, Seasons + i, place, scale: Ease.OutBack.At(Share(time, i * SeasonSeconds + 0.4f, 0.5f)));
        }
    }
}
