/*
 * Scrolls a column of chapter pictures upwards past the middle of the frame, joined by a line.
 * PlaceOf gives a card's place from its index and the time alone, so DrawScene can also ask for
 * the next card's place before that card is drawn.
 */
using SkiaSharp;

namespace Quorvanta.Game.Ads.Fallback;

/// <summary>The places of the chapters pass like postcards on a golden thread, and each earns its star.</summary>
internal sealed class JourneyClip : PictureClip
{
    /// <summary>
    /// Positions in Stills, where the cards follow from FirstCard on in the order of Chapters.
    /// </summary>
    private const int Sky = 0;
    private const int Star = 1;
    private const int FirstCard = 2;
    private const float CardsApart = 500;
    private const float Speed = 270;

    private static readonly int[] Chapters = [0, 1, 2, 7, 6, 9, 11, 15];

    public override string Soundtrack => "Gameplay";

    protected override IEnumerable<Still> Stills =>
    [
        new(Tokens.Of(ThemeType.Winter).PlayPicture, Width, Height),
        new("star-full", 150, 150),
        .. Chapters.Select(chapter =>
            new Still($"Chapter_{chapter:0000}", 860, 360) { CornerRadius = 36, Under = Face.Card(radius: 50), Border = 16 }),
    ];

    protected override void DrawScene(SKCanvas canvas, float time)
    {
        Put(canvas, Sky, Middle);
        for (int i = 0; i < Chapters.Length; i++)
        {
            Vector2 card = PlaceOf(i, time);
            // Drawn before both of its cards, which then cover its ends. The last card has no next
            // one to be joined to.
            if (i + 1 < Chapters.Length)
                Line(canvas, card, PlaceOf(i + 1, time), Tokens.Color.Gilt, 12);
            Put(canvas, FirstCard + i, card);

            // A card earns its star as it passes the middle.
            float earned = Math.Clamp((Middle.Y - card.Y) / 130, 0, 1);
            Vector2 corner = card + new Vector2(i % 2 == 0 ? 400 : -400, -160);
            // Over the 130 units past the middle, about half a second at this speed, the star
            // grows and turns from -90 degrees to upright.
            Put(canvas, Star, corner, scale: Ease.OutBack.At(earned), degrees: 90 * (earned - 1));
        }

        DrawPetals(canvas, time, ThemeType.Winter);
    }

    /// <summary>
    /// Even cards stand left of the middle and odd ones right. Card 0 crosses it after 120 / 270,
    /// about 0.4 seconds, and card 7 after 3620 / 270, about 13.4.
    /// </summary>
    private static Vector2 PlaceOf(int card, float time) =>
        new(Middle.X + (card % 2 == 0 ? -40 : 40), Middle.Y + 120 + card * CardsApart - time * Speed);
}
