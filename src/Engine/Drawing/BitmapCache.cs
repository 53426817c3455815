/*
 * Lends painted bitmaps by key and counts the users of each. Acquire finds or bakes an entry, and
 * Release hands it back. An entry whose key has a look stays findable at zero users and waits in
 * the idle list, which is trimmed from its oldest end when it outgrows its budget. Nothing here
 * locks, so calls must not overlap.
 */
using SkiaSharp;

namespace Quorvanta.Engine.Drawing;

/// <summary>The bitmaps of baked graphics. Those nobody shows are kept for a while, so a panel opens a second time for free.</summary>
internal sealed class BitmapCache : IDisposable
{
    /// <summary>
    /// 16,777,216 bytes: at four bytes a pixel, four bitmaps of 1024 by 1024.
    /// </summary>
    private const long IdleBudgetBytes = 16 << 20;

    private readonly Dictionary<Key, Entry> _shared = [];
    private readonly List<Entry> _idle = [];
    private readonly SKPaint _paint = new();
    private long _idleBytes;

    public SKPaint PaintFor(float alpha)
    {
        // One paint serves all callers, so the result holds only until the next call.
        _paint.ColorF = new SKColorF(1, 1, 1, alpha);
        return _paint;
    }

    public bool Has(Key key) => _shared.ContainsKey(key);

    public Entry Acquire(Key key, Func<BakedBitmap> bake)
    {
        if (!_shared.TryGetValue(key, out Entry? entry))
        {
            entry = new Entry(key, bake());
            if (key.Look is not null)
                _shared.Add(key, entry);
        }
        else if (entry.Users == 0)
        {
            // Off the idle list, the bitmap cannot be trimmed while it is shown.
            _idle.Remove(entry);
            _idleBytes -= entry.Bytes;
        }

        entry.Users++;
        return entry;
    }

    public void Release(Entry entry)
    {
        if (--entry.Users > 0)
            return;
        // Without a look it was never shared, so nobody could find it again.
        if (entry.Key.Look is null)
        {
            entry.Bitmap.Dispose();
            return;
        }

        _idle.Add(entry);
        _idleBytes += entry.Bytes;
        TrimTo(IdleBudgetBytes);
    }

    public void Dispose()
    {
        TrimTo(0);
        _paint.Dispose();
    }

    private void TrimTo(long bytes)
    {
        // The total equals the sum over the list, so above the limit the list is not empty.
        while (_idleBytes > bytes)
        {
            Entry oldest = _idle[0];
            _idle.RemoveAt(0);
            _idleBytes -= oldest.Bytes;
            _shared.Remove(oldest.Key);
            oldest.Bitmap.Dispose();
        }
    }

    public readonly record struct Key(Type Painter, object? Look, SKRect Bounds, float Scale, bool IsMirrored);

    public sealed class Entry(Key key, BakedBitmap bitmap)
    {
        public Key Key => key;
        public BakedBitmap Bitmap => bitmap;
        public long Bytes => bitmap.Bytes;
        public int Users { get; set; }
    }
}
