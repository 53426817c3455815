namespace Quorvanta.Shell;

/// <summary>
/// Asks what a phone's system would ask, outside the flows: on the home screen, after one second without another panel, in the order
/// of asking. A question that something else closes comes again.
/// </summary>
public sealed class HomeQuestions : Component
{
    private const double QuietSeconds = 1;

    private readonly Queue<(string ViewName, Action<bool> OnAnswered)> _waiting = new();
    private IUiManager _ui = null!;

    /// <summary>Coins fly above every panel, and would cross the question's text.</summary>
    public Func<bool> AreCoinsFlying { get; set; } = () => false;

    private bool IsAtHome => _ui.CurrentMain == ViewNames.Home;

    private bool IsHomeQuiet => IsAtHome && !_ui.IsPanelShowing && !_ui.IsCovered;

    public void Construct(IUiManager ui) => _ui = ui;

    /// <param name="viewName">A view with a <see cref="QuestionPanel"/>.</param>
    /// <param name="onAnswered">Runs once, in the frame of the click; never if the game ends first.</param>
    public void Ask(string viewName, Action<bool> onAnswered)
    {
        _waiting.Enqueue((viewName, onAnswered));
        if (_waiting.Count == 1)
            RunWhileAlive(AskInTurnAsync);
    }

    /// <summary>
    /// Ends when the home screen has been without a panel for a second. A quick player is off again by then, visit after visit, so after
    /// the first such visit the wait ends on arrival at the next, even if the level's last coins are still flying.
    /// </summary>
    public Task WaitForQuietAsync(CancellationToken cancellation)
    {
        GameTime time = App.Current.Time;
        double quietSince = time.Now;
        bool wasAtHome = false, hasMissedVisit = false, isArriving = false;
        return Wait.Until(
            () =>
            {
                // An ad may cover the arrival; a prompt ends it.
                isArriving = IsAtHome && (isArriving || !wasAtHome) && !_ui.IsPanelShowing;
                hasMissedVisit |= wasAtHome && !IsAtHome;
                wasAtHome = IsAtHome;
                if (!IsHomeQuiet)
                    quietSince = time.Now;
                return IsHomeQuiet && ((isArriving && hasMissedVisit) || (time.Now - quietSince >= QuietSeconds && !AreCoinsFlying()));
            },
            cancellation);
    }

    private async Task AskInTurnAsync(CancellationToken cancellation)
    {
        while (_waiting.TryPeek(out (string ViewName, Action<bool> OnAnswered) next))
        {
            await WaitForQuietAsync(cancellation);
            if (await TryAskAsync(next.ViewName, next.OnAnswered, cancellation))
                _waiting.Dequeue();
        }
    }

    private async Task<bool> TryAskAsync(string viewName, Action<bool> onAnswered, CancellationToken cancellation)
    {
        // The player may leave while the view loads.
        if (await _ui.GetView(viewName) is null || !IsHomeQuiet
            || await _ui.ShowPanel(viewName, ShowOrder.DONT_SHOW_IF_OTHER_SHOWING) is not { } view)
            return false;

        bool isAnswered = false;
        view.Object.Get<QuestionPanel>().OnAnswered = answer =>
        {
            isAnswered = true;
            Guard.RunWith(answer, onAnswered);
        };
        await Wait.Until(() => view.IsDestroyed || !(view.IsOpen || view.IsStacked), cancellation);
        return isAnswered;
    }
}
