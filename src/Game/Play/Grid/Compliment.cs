/*
 * Runs one praise at a time by scaling the object: hidden at 0 on enable, up to 1 on request, then
 * back to 0 after 1.3 seconds in all, or sooner once a new swipe holds a letter.
 */
using Quorvanta.Game.Play.Wheel;

namespace Quorvanta.Game.Play.Grid;

/// <summary>A word of praise that springs up over the garden.</summary>
public sealed class Compliment(LineDrawer drawer) : Component
{
    private static readonly LocalizeKey[] Praises =
    [
        LocalizeStringKey.Gameplay.Compliment01, LocalizeStringKey.Gameplay.Compliment02, LocalizeStringKey.Gameplay.Compliment03,
        LocalizeStringKey.Gameplay.Compliment04, LocalizeStringKey.Gameplay.Compliment05,
    ];

    private Band _band = null!;
    private Tween? _praise;

    public void ShowRandom()
    {
        // A request made while the object's scale is still moving is dropped, not queued.
        if (Tween.IsRunning(Object))
            return;
        _band.Label.Value = LocalizationUtils.GetLocalizedString(Praises.GetRandom());
        _praise = Tween.Sequence()
            .Append(Object.ScaleTo(1, 0.3f, Ease.OutBack)).AppendInterval(0.7f).Append(Object.ScaleTo(0, 0.3f, Ease.InQuad))
            .WithTarget(Object).BoundTo(WhileEnabled);
    }

    protected override void Build()
    {
        _band = Object.AddBand("Band", null, height: 124);
        _band.Glaze = Tokens.Button.Primary;
        _band.MinWidth = 440;
    }

    protected override void OnEnabled() => Object.Scale = Vector2.Zero;

    // The praise covers the word bubble, so it goes as soon as the player begins the next word.
    protected override void Update()
    {
        if (drawer.CurrentIndexes.Count == 0 || _praise is not { IsActive: true })
            return;

        // Ends the sequence first, so that its remaining steps do not drive the same scale. It is
        // then no longer active, which keeps later frames from starting the shrink again.
        _praise.Kill();
        Object.ScaleTo(0, 0.1f, Ease.InQuad).BoundTo(WhileEnabled);
    }
}
