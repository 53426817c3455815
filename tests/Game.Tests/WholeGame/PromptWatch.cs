/*
 * Follows the uppermost panel through the frames of a running game and collects faults in
 * Collisions, which a test reads at its end. Look hangs on FrameRan from construction on. When the
 * top panel changes, it compares the panels open now with those of the last change, and judges the
 * prompts that are new.
 */
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.WholeGame;

/// <summary>Sees in every frame what opens by itself, and notes when it meets an ad, another panel or the wrong screen.</summary>
internal sealed class PromptWatch
{
    private static readonly string[] HomePrompts =
    [
        ViewNames.PrivacyConsent, ViewNames.NotificationPermission, ViewNames.GiftPopup, ViewNames.Spinner, ViewNames.RateGame,
        ViewNames.RemoveAdsOffer, ViewNames.LoadLevel,
    ];

    private static readonly string[] Prompts = [.. HomePrompts, ViewNames.TutorialPanel, ViewNames.HomeTutorial, ViewNames.FullBannerAd];

    /// <summary>
    /// GetValue(null) and the cast require each public field of ViewNames to be a static string; a
    /// new name is then watched without further work here.
    /// </summary>
    private static readonly string[] Views = [.. typeof(ViewNames).GetFields().Select(name => (string)name.GetValue(null)!)];

    private readonly HeadlessGame _game;
    private string[] _open = [];
    private UiView? _top;
    private bool _wasCovered;

    public PromptWatch(HeadlessGame game) => (_game = game).FrameRan += _ => Look();

    public List<string> Collisions { get; } = [];

    private void Look()
    {
        if (_game.App.Services is null || _game.App.ExitCode is not null)
            return;

        IUiManager ui = _game.Get<IUiManager>();
        bool isUnderAd = _wasCovered && ui.IsCovered;
        // Kept up to date before the early return below, so an ad counts as up only if it covered
        // the previous look too.
        _wasCovered = ui.IsCovered;
        if (ui.CurrentPanelView == _top)
            return;

        string[] before = _open;
        _top = ui.CurrentPanelView;
        _open = [.. Views.Where(view => view != ViewNames.ErrorToast && view != ui.CurrentMain && ui.IsPanelOpen(view))];
        foreach (string prompt in _open.Except(before).Intersect(Prompts))
        {
            if (isUnderAd)
                Collisions.Add($"{prompt} opens with an ad up");
            if (_open.Length > 1)
                Collisions.Add($"{prompt} meets {string.Join(", ", _open.Except([prompt]))}");
            if (HomePrompts.Contains(prompt) ? ui.CurrentMain != ViewNames.Home : ui.CurrentMain is not (ViewNames.Home or ViewNames.Main))
                Collisions.Add($"{prompt} opens on {ui.CurrentMain}");
        }
    }
}
