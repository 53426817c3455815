/*
 * Keeps the window up to date by redrawing only damaged areas. FindChanges walks the scene in draw
 * order, compares each visible graphic's placement with its last one and collects the differing
 * areas as damage; DrawArea then repaints every graphic that touches such an area. DrawChanges
 * does this for the window, while DrawCopy paints elsewhere and leaves the damage to the next
 * DrawChanges.
 */
using SkiaSharp;

namespace Quorvanta.Engine.Drawing;

/// <summary>Compares the scene with what the window shows and draws the difference.</summary>
internal sealed class Renderer(Stage stage)
{
    /// <summary>Pixels by which smoothing and snapping may reach beyond a graphic's bounds.</summary>
    private const int Bleed = 3;

    private readonly DrawOrder _order = new(stage);
    private readonly Damage _damage = new();
    private readonly SKRoundRect _roundMask = new();
    private List<Graphic> _shown = [];
    private List<Graphic> _shownBefore = [];
    private (int StageVersion, SKColor Background) _drawnFor;
    private bool _hasDrawnDamage;
    private long _pass;

    private SKRectI WholeWindow => SKRectI.Create(stage.PixelSize);

    public ReadOnlySpan<SKRectI> DrawChanges(SKCanvas canvas, bool everything)
    {
        FindChanges();
        // A new stage version or background affects pixels that no graphic's placement accounts
        // for.
        if (everything || _drawnFor != (stage.Version, stage.Background))
            _damage.Add(WholeWindow);
        _drawnFor = (stage.Version, stage.Background);

        foreach (SKRectI area in _damage.Rectangles)
            DrawArea(canvas, area);
        _hasDrawnDamage = true;
        // A view of the damage list, valid only until changes are next sought.
        return _damage.Rectangles;
    }

    /// <summary>Draws everything onto another canvas. What the window still owes stays owed.</summary>
    public void DrawCopy(SKCanvas canvas)
    {
        FindChanges();
        DrawArea(canvas, WholeWindow);
    }

    private void FindChanges()
    {
        // Damage found for a copy was never drawn to the window, so it must survive and add up.
        if (_hasDrawnDamage)
            _damage.Clear();
        _hasDrawnDamage = false;
        _pass++;
        (_shown, _shownBefore) = (_shownBefore, _shown);
        _shown.Clear();

        foreach (ref readonly PlacedObject placed in _order.Collect())
        {
            // Too faint to count as shown; if it was shown before, the sweep below erases it.
            if (placed.Alpha < 1 / 255f)
                continue;
            IReadOnlyList<Component> components = placed.Object.Components;
            for (int i = 0; i < components.Count; i++)
            {
                if (components[i] is Graphic { IsActiveAndEnabled: true } graphic)
                    Place(graphic, placed);
            }
        }

        foreach (Graphic graphic in _shownBefore)
        {
            if (graphic.SeenInPass == _pass)
                continue;
            // Not placed in this pass, so its old area is redrawn without it. The cleared
            // placement makes it count as changed when it returns.
            _damage.Add(graphic.Placement.Area);
            graphic.Placement = default;
        }

        _shownBefore.Clear();
    }

    private void Place(Graphic graphic, in PlacedObject placed)
    {
        SKRect box = placed.Matrix.Map(graphic.Bounds);
        // Written as a negation so that NaN sizes are turned away too.
        if (!(box.Width > 0 && box.Height > 0))
            return;
        // A box from 10.2 to 20.7 grows to 10 to 21, then to 7 to 24 with the bleed, before the
        // mask cuts it.
        SKRectI area = SKRectI.Intersect(
            SKRectI.Inflate(SKRectI.Ceiling(box, outwards: true), Bleed, Bleed), SKRectI.Round(placed.Mask.Box));
        if (area.Width <= 0 || area.Height <= 0)
            return;

        var placement = new Placement(placed.Matrix, placed.Alpha, placed.Mask, placed.Sorting, placed.Object.Size, area);
        if (graphic.IsDirty || placement != graphic.Placement)
        {
            // The old area needs erasing and the new one painting. For a newcomer the old one is
            // empty, which Damage ignores.
            _damage.Add(graphic.Placement.Area);
            _damage.Add(area);
            graphic.Placement = placement;
            graphic.IsDirty = false;
        }

        graphic.SeenInPass = _pass;
        _shown.Add(graphic);
    }

    private void DrawArea(SKCanvas canvas, SKRectI area)
    {
        int outer = canvas.Save();
        canvas.ClipRect(area);
        canvas.Clear(stage.Background);
        foreach (Graphic graphic in _shown)
        {
            Placement placement = graphic.Placement;
            if (!placement.Area.IntersectsWith(area))
                continue;

            int inner = canvas.Save();
            canvas.ClipRect(placement.Area);
            if (placement.Mask.Radius > 0)
            {
                _roundMask.SetRect(placement.Mask.RoundBox, placement.Mask.Radius, placement.Mask.Radius);
                canvas.ClipRoundRect(_roundMask, antialias: true);
            }

            // Set after the clips, because those are in window pixels and the graphic draws in
            // local space.
            canvas.SetMatrix(placement.Matrix.ToSkia());
            Guard.RunWith((graphic, canvas), static job => job.graphic.Render(job.canvas));
            // Also closes any saves the graphic left open.
            canvas.RestoreToCount(inner);
        }

        canvas.RestoreToCount(outer);
    }
}
