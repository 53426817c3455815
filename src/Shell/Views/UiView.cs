using R3;

namespace Quorvanta.Shell;

/// <summary>The life of a screen or popup. Its own component sits on the same object and follows <see cref="OnStateChanged"/>.</summary>
public abstract class UiView(int sortingLayer) : Component
{
    private readonly ReactiveProperty<DisplayableLayoutStateEnum> _state = new();

    /// <summary>Raised after every observer has heard of it, since the manager may answer by showing the view again.</summary>
    internal event Action<UiView>? BecameHidden;

    public string ViewName { get; internal set; } = "";

    /// <summary>Pushed aside by another panel, and due to come back.</summary>
    public bool IsStacked { get; internal set; }

    public DisplayableLayoutStateEnum State => _state.Value;

    /// <summary>Gives the current state at once, then every change.</summary>
    public ReadOnlyReactiveProperty<DisplayableLayoutStateEnum> OnStateChanged => _state;

    /// <summary>Open, but beneath a panel that leaves nothing of it to be seen.</summary>
    internal bool IsOutOfSight { get; private set; }

    /// <summary>Showing or shown.</summary>
    public bool IsOpen => State is DisplayableLayoutStateEnum.Showing or DisplayableLayoutStateEnum.Shown;

    public UiAnimation UiAnimation => Object.Get<UiAnimation>();

    public int SortingLayer => sortingLayer;

    public int SortingOrder
    {
        get => Object.Sorting?.Order ?? -1;
        internal set => Object.Sorting = new Sorting(sortingLayer, value);
    }

    /// <summary>Calls back each time the view enters the state, for as long as the view lives.</summary>
    public void When(DisplayableLayoutStateEnum state, Action callback) =>
        _state.Where(entered => entered == state).Subscribe(_ => callback()).RegisterTo(WhileAlive);

    public void Show()
    {
        if (BeginShowing())
            UiAnimation.Show(() => _state.Value = DisplayableLayoutStateEnum.Shown);
    }

    public void ShowImmediately()
    {
        if (BeginShowing())
            _state.Value = DisplayableLayoutStateEnum.Shown;
    }

    public void Hide()
    {
        IsStacked = false;
        PlayHide();
    }

    public void HideImmediately()
    {
        IsStacked = false;
        if (Enter(DisplayableLayoutStateEnum.Hiding))
            FinishHiding();
    }

    internal void Show(bool immediately)
    {
        if (immediately)
            ShowImmediately();
        else
            Show();
    }

    internal void Hide(bool immediately)
    {
        if (immediately)
            HideImmediately();
        else
            Hide();
    }

    /// <summary>The flag is up before anyone hears of the hide, however short it is.</summary>
    internal void StepAside()
    {
        IsStacked = true;
        PlayHide();
    }

    /// <summary>Plays an open view out without closing it.</summary>
    internal void LeaveSight()
    {
        if (IsOutOfSight)
            return;
        IsOutOfSight = true;

        // Its way in ends here, if it was still under way.
        if (Enter(DisplayableLayoutStateEnum.Shown))
            UiAnimation.Hide(onFinished: null);
    }

    internal void ReturnToSight(bool immediately)
    {
        IsOutOfSight = false;
        if (immediately)
            UiAnimation.Settle();
        else
            UiAnimation.Show(onFinished: null);
    }

    private bool BeginShowing()
    {
        if (Object.IsDestroyed)
            return false;
        IsOutOfSight = false;
        UiAnimation.Settle();
        Object.SetActive(true);
        return Enter(DisplayableLayoutStateEnum.Showing);
    }

    private void PlayHide()
    {
        // Asking again must not put off the end of a hide that is under way.
        if (State is DisplayableLayoutStateEnum.Hiding or DisplayableLayoutStateEnum.Hidden || !Enter(DisplayableLayoutStateEnum.Hiding))
            return;
        if (Object.ActiveInHierarchy)
            UiAnimation.Hide(FinishHiding);
        else
            FinishHiding();
    }

    private void FinishHiding()
    {
        Object.SetActive(false);
        if (Enter(DisplayableLayoutStateEnum.Hidden))
            BecameHidden?.Invoke(this);
    }

    /// <summary>False when an observer has sent the view elsewhere meanwhile, as a tutorial does that has been seen before.</summary>
    private bool Enter(DisplayableLayoutStateEnum state)
    {
        // Every change of screen passes here. A toast changes nothing under the pointer.
        if (state is DisplayableLayoutStateEnum.Showing or DisplayableLayoutStateEnum.Hiding && (this is UiMain || Object.IsModal))
            UiPanel.IgnoreRepeatedClick();

        _state.Value = state;
        return State == state && !Object.IsDestroyed;
    }
}
