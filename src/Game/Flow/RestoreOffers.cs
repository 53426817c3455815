using Quorvanta.Game.Account;

namespace Quorvanta.Game.Flow;

/// <summary>
/// What becomes of the question whether the player wants an account's progress, or another account: it waits for a quiet home screen, is
/// shown, closed or answered, and may come again at another visit.
/// </summary>
internal sealed class RestoreOffers(
    IUiManager uiManager, CustomFlowController presenter, Func<bool> isHomeQuiet, CancellationToken directorAlive)
{
    private const double PauseAfterAnswerSeconds = 0.1;

    private LevelToRetrieveModel? _waiting;
    private IReadOnlyList<int>? _levelsClosedThisVisit;

    public bool IsShowing { get; private set; }

    /// <summary>The player has just asked for another account, perhaps in a level.</summary>
    public bool MayComeAnywhere => _waiting?.RecoveryMode == ProgressRecoveryMode.AccountSwitch;

    public void BeginVisit() => _levelsClosedThisVisit = null;

    public void Set(LevelToRetrieveModel offer)
    {
        // The service repeats its offers, but any other question comes only once. What the player has just closed would take the place of
        // every other prompt at the next visit, which asks the service anyway.
        bool wasClosed = _levelsClosedThisVisit?.SequenceEqual(offer.Levels) == true;
        if (offer.RecoveryMode == ProgressRecoveryMode.Standard
            && (wasClosed || _waiting is { RecoveryMode: not ProgressRecoveryMode.Standard }))
            return;

        _waiting = offer;

        bool mayComeDuringVisit = offer.RecoveryMode switch
        {
            ProgressRecoveryMode.MandatoryStartup => true,

            // After lost data it waits for the next visit: signing in first brings back more.
            ProgressRecoveryMode.Standard => !PlayFabController.IsProgressRecoveryConsentRequired,
            _ => false,
        };
        if (mayComeDuringVisit)
            ShowAtQuietHomeAsync(offer).Forget();
    }

    public void Clear() => _waiting = null;

    /// <summary>False when nothing waits.</summary>
    public bool TryShow()
    {
        if (IsShowing)
            return true;

        // The player may have come further since it was stored.
        if (_waiting is { ForceSync: false } offer && !new ProgressSnapshot(offer.Levels, TotalScore: 0, Coins: 0).IsAheadOfPlayer)
            _waiting = null;
        if (_waiting is not { } shown)
            return false;

        IsShowing = true;
        presenter.ShowLoadLevelDialog(shown, wasShown => End(shown, wasShown)).Forget();
        return true;
    }

    /// <summary>The login may end after the home screen has passed its gate, and nothing is uploaded until the player answers.</summary>
    private async Task ShowAtQuietHomeAsync(LevelToRetrieveModel offer)
    {
        await Wait.Until(() => !IsWaiting() || isHomeQuiet(), directorAlive);
        if (IsWaiting())
            TryShow();

        bool IsWaiting() => ReferenceEquals(_waiting, offer) && !IsShowing;
    }

    /// <summary>
    /// For a mandatory restore that was pushed aside or could not be carried out. It waits for another visit: the player who has closed it
    /// after a failure is let go.
    /// </summary>
    private async Task ShowAtNextVisitAsync(LevelToRetrieveModel offer)
    {
        await Wait.Until(() => uiManager.CurrentMain != ViewNames.Home, directorAlive);
        await ShowAtQuietHomeAsync(offer);
    }

    private async Task ShowNextAsync(LevelToRetrieveModel offer)
    {
        // A yes to the one before leads to the map, which closes whatever is open.
        await Wait.Seconds(PauseAfterAnswerSeconds, directorAlive);
        await ShowAtQuietHomeAsync(offer);
    }

    private void End(LevelToRetrieveModel ended, bool wasShown)
    {
        IsShowing = false;

        // Whoever leaves home with the question open has not closed it, and perhaps not even seen it.
        if (wasShown && uiManager.CurrentMain == ViewNames.Home)
            _levelsClosedThisVisit = ended.Levels;

        // A newer offer of the same kind has been answered with this one, but not a question about another account.
        if (_waiting is { } next && next.RecoveryMode != ended.RecoveryMode)
            ShowNextAsync(next).Forget();
        else if (wasShown && _waiting is { RecoveryMode: ProgressRecoveryMode.MandatoryStartup } unanswered)
            ShowAtNextVisitAsync(unanswered).Forget();
        else
            _waiting = null;
    }
}
