/*
 * Keeps one promotion's settings and pictures for the views that show it. SetValues takes over
 * texts and links at once and starts three picture loads, so IsReady may turn true only later,
 * when a first picture arrives. The slot owns its pictures and disposes each one when it is
 * replaced or cleared, so a view must not draw one after that.
 */
using SkiaSharp;

namespace Quorvanta.Game.Ads.House;

/// <summary>A slot for one of the game's own banners: its texts, its links, and its pictures as they arrive.</summary>
public sealed class RemoteAdHandler : Component
{
    private bool _enable;

    public SKImage? MainImage { get; private set => Replace(ref field, value); }

    public SKImage? TitleImage { get; private set => Replace(ref field, value); }

    public SKImage? BgImage { get; private set => Replace(ref field, value); }

    public string URL { get; private set; } = "";

    public string ImpressionsURL { get; private set; } = "";

    public string Title { get; private set; } = "";

    public string Description { get; private set; } = "";

    public string ButtonText { get; private set; } = "";

    public double GapHoursBetweenAds { get; private set; } = 7;

    /// <summary>The slot is switched on, has a picture, and can say what it advertises.</summary>
    public bool IsReady() => _enable && (MainImage ?? TitleImage ?? BgImage) is not null
        && HouseText.IsReadable(Title) && HouseText.IsReadable(Description);

    /// <summary>What the section leaves empty stays as it was.</summary>
    public void SetValues(BannerAdConfig data)
    {
        URL = Given(data.Url) ?? URL;
        Title = Given(data.Title) ?? Title;
        Description = Given(data.Description) ?? Description;
        ButtonText = Given(data.InteractButtonText) ?? ButtonText;
        ImpressionsURL = Given(data.ImpressionsURL) ?? ImpressionsURL;
        // Zero or a negative gap counts as not given and keeps the earlier one, at first 7 hours.
        GapHoursBetweenAds = data.GapBetweenAds > 0 ? data.GapBetweenAds : GapHoursBetweenAds;
        // Unlike the texts, this is taken as it comes, so a section that holds nothing else can
        // still switch the slot off.
        _enable = data.Enable;
        Load(data.Images?.Main, picture => MainImage = picture);
        Load(data.Images?.Title, picture => TitleImage = picture);
        Load(data.Images?.BackGround, picture => BgImage = picture);
    }

    public void SendImpression()
    {
        if (ImpressionsURL != "")
            NetworkUtility.SendGetRequest(ImpressionsURL);
    }

    /// <summary>
    /// Each assignment goes through Replace, which disposes the picture held until then.
    /// </summary>
    protected override void OnDestroyed() => MainImage = TitleImage = BgImage = null;

    private static string? Given(string? text) => string.IsNullOrEmpty(text) ? null : text;

    private static void Replace(ref SKImage? held, SKImage? picture)
    {
        held?.Dispose();
        held = picture;
    }

    /// <summary>
    /// A load without a result keeps the old picture. The second look at IsDestroyed matters
    /// because a picture stored after OnDestroyed would never be disposed by this slot.
    /// </summary>
    private void Load(string? url, Action<SKImage> keep) => RunWhileAlive(async destroyed =>
    {
        if (await ImageCache.LoadAsync(url, useCache: true, destroyed) is { } picture && !IsDestroyed)
            keep(picture);
    });
}
