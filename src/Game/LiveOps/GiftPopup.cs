/*
 * Presents a gift of coins and pays it out once. SetupGift fills in the amount, title and cover
 * and makes the gift claimable; it uses objects that Build creates, so it has to come after Build.
 * Once the view is shown, the fireworks, sound and a shake of the cover play. Claim grants the
 * coins, records the gift's id and hides the view, while closing in any other way records nothing.
 */
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.LiveOps;

/// <summary>The view "GiftPopup": a present from the configuration. Closed unclaimed, it comes again.</summary>
public sealed class GiftPopup : Component, IGiftPopup
{
    private const string Title = "LIVEOPS/GIFT/TITLE";
    private const float CoverSize = 700;
    private const float CoverY = -150;

    private ICoinGrantFlow _coinGrantFlow = null!;
    private UiView _view = null!;
    private Showcase _showcase = null!;
    private SceneObject _cover = null!;
    private Chip _amount = null!;
    private Fireworks _fireworks = null!;
    /// <summary>
    /// Build already shows this amount, before SetupGift replaces it.
    /// </summary>
    private int _giftCoin = 100;
    private string _giftId = "Test-Gift";
    private bool _claimHandled;

    public void Construct(ICoinGrantFlow coinGrantFlow) => _coinGrantFlow = coinGrantFlow;

    public void SetupGift(int giftCoin, string giftId, string? titleKey, string? coverKey)
    {
        (_giftCoin, _giftId, _claimHandled) = (giftCoin, giftId, false);
        ShowAmount();
        _showcase.Title.Label.LocalizeConfigured(titleKey, Title);
        // Without a key the cover keeps the picture it has, at first the red gift from Build.
        if (string.IsNullOrEmpty(coverKey))
            return;

        // The old picture is removed before the new one is looked up, so a key that finds nothing
        // leaves the cover empty and logs an error.
        _cover.DestroyChildren();
        if (LocalizationUtils.GetLocalizedObject(coverKey) is { } template)
            template(_cover.AddChild("Picture").Stretch());
        else
            MyDebug.LogError($"Gift cover could not be loaded. Key: {coverKey}");
    }

    protected override void Build()
    {
        _view = Object.Get<UiView>();
        _showcase = Object.Add(new Showcase(Title, titleY: -630, haloY: CoverY));
        SceneObject scene = _showcase.Content;
        _cover = scene.AddChild("Cover").Sized(CoverSize).At(Anchor.Centre, 0, CoverY);
        _cover.AddLargePicture("gift-red-open", CoverSize);
        _amount = scene.AddChip("Amount", "coin").Sized(116).At(Anchor.Centre, 0, 290);
        _amount.Label.Size = Tokens.Type.Title.Size;
        ShowAmount();
        scene.AddButton("Claim", LocalizeStringKey.Common.ClaimReward, ButtonLook.Primary, onTapped: Claim).At(Anchor.Centre, 0, 520);
        _fireworks = scene.AddChild("Fireworks").Stretch().Add<Fireworks>();

        Object.Add<UnloadViewOnDisable>();
        _view.When(DisplayableLayoutStateEnum.Shown, () => RunWhileEnabled(CelebrateAsync));
        // Brings back the menu music that the celebration stopped.
        _view.When(DisplayableLayoutStateEnum.Hiding, () => Music.Instance.Play(Music.Type.Menu));
    }

    private void ShowAmount() => _amount.Label.Value = LocalizationUtils.FormatGain(_giftCoin);

    private async Task CelebrateAsync(CancellationToken disabled)
    {
        _fireworks.Play();
        // Holds the sound and the shake back until the fireworks are in full bloom, so that they
        // come together.
        await Wait.Until(() => _fireworks.IsInFullBloom, disabled);

        // A popup that is closing has restarted the menu music, which must not be stopped again.
        if (!_view.IsOpen)
            return;
        Music.Instance.Stop(isLerp: false);
        Sound.Instance.Play(Sound.Others.Gift);
        // Not awaited, as nothing follows it; the token ties the shake to the time the popup is
        // enabled.
        _ = _cover.PunchRotation(7, seconds: 0.9f, vibrato: 5).BoundTo(disabled);
    }

    private void Claim()
    {
        if (_claimHandled)
            return;

        // Set before the grant, so another tap while the view is hiding pays nothing. Only
        // SetupGift clears it, for the next gift.
        _claimHandled = true;
        _coinGrantFlow.Grant(_giftCoin, origin: null, "Gift", _giftId);
        Prefs.ClaimedGift(_giftId);
        _view.Hide();
    }
}
