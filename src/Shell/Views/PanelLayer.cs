namespace Quorvanta.Shell;

/// <summary>The open panels from the bottom to the top, those that wait in the queue and those that have stepped aside.</summary>
internal sealed class PanelLayer(Action<UiView> onOpened, Action onEmptied)
{
    private const int EmptySortingOrder = 1;

    private readonly List<UiView> _opened = [];
    private readonly List<UiView> _queue = [];
    private readonly Stack<UiView> _stack = [];
    private readonly Dictionary<string, Action> _onHidden = [];
    private int _greatestSortingOrder = EmptySortingOrder;

    public UiView? Current => _opened.Count > 0 ? _opened[^1] : null;

    public bool HasOpenModal => _opened.Exists(static open => open is { IsOpen: true, Object.IsModal: true });

    public bool Holds(UiView view) => _opened.Contains(view);

    /// <summary>Answers whether the panel is on screen now, as opposed to queued or refused.</summary>
    public bool Request(UiView view, ShowOrder order, Action? onHidden, bool immediately)
    {
        // Clicks pass through a toast, so it must not refuse them, nor make way in place of the panel beneath. Only the queue waits for it.
        UiView? below = order == ShowOrder.QUEUE ? Current : _opened.FindLast(open => open.Object.IsModal);
        bool isOnScreen = Holds(view);
        bool mustWait = below is not null && !isOnScreen
            && order is not (ShowOrder.OVERRIDE_CURRENT or ShowOrder.REPLACE_CURRENT or ShowOrder.STACK);
        if (mustWait && order != ShowOrder.QUEUE)
            return false;

        // Before the show: a panel may close itself within it.
        if (onHidden is not null)
            _onHidden[view.ViewName] = _onHidden.GetValueOrDefault(view.ViewName) + onHidden;

        if (mustWait)
        {
            if (_queue.FirstOrDefault() != view)
                _queue.Add(view);
            return false;
        }

        if (isOnScreen && view.IsOpen)
        {
            // A toast that is still up may lie beneath a panel that has opened since, where its new text would go unread.
            if (!view.Object.IsModal)
                Raise(view);
            return true;
        }

        Open(view, immediately);

        // A panel that is closing already has had its answer: stacking it would bring it back.
        if (!isOnScreen && view.IsOpen && below is { IsOpen: true })
        {
            if (order == ShowOrder.REPLACE_CURRENT)
                below.Hide();
            if (order == ShowOrder.STACK)
            {
                _stack.Push(below);
                below.StepAside();
            }
        }

        return true;
    }

    public void Close(UiView view)
    {
        if (_onHidden.Remove(view.ViewName, out Action? actions))
            Guard.RunEach(actions);

        // One of the actions may have asked for this very panel again.
        if (view.IsOpen || !_opened.Remove(view) || _opened.Count > 0)
            return;

        _greatestSortingOrder = EmptySortingOrder;
        if (TakeNext() is { } next)
            Open(next, immediately: false);
        else
            onEmptied();
    }

    public void CloseAll()
    {
        DropWaiting();
        foreach (UiView view in _opened.ToArray())
            view.HideImmediately();
    }

    public void DropWaiting()
    {
        foreach (UiView view in _queue.ToArray())
            DropFromQueue(view);
        while (_stack.TryPop(out UiView? view))
            view.IsStacked = false;
    }

    public void DropFromQueue(UiView view)
    {
        if (_queue.RemoveAll(queued => queued == view) > 0 && !Holds(view))
            _onHidden.Remove(view.ViewName);
    }

    /// <summary>A failing action must not leave an invisible panel open for good.</summary>
    private void Open(UiView view, bool immediately)
    {
        Raise(view);
        view.IsStacked = false;
        view.Show(immediately);
        onOpened(view);
    }

    private void Raise(UiView view)
    {
        _opened.Remove(view);
        _opened.Add(view);
        view.SortingOrder = ++_greatestSortingOrder;

        // An element lifted above the panel below has the same order as this one; the tree decides between them.
        view.Object.BringToFront();
    }

    private UiView? TakeNext()
    {
        while (_stack.TryPop(out UiView? stacked))
        {
            if (stacked.IsStacked)
                return stacked;
        }

        UiView? queued = _queue.FirstOrDefault();
        if (queued is not null)
            _queue.RemoveAt(0);
        return queued;
    }
}
