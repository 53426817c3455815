using R3;

namespace Quorvanta.Shell;

/// <summary>A popup. Nothing behind it hears the player, unless it clears <see cref="SceneObject.IsModal"/>, as a toast does.</summary>
public sealed class UiPanel() : UiView(SortingLayers.Panel), IKeyTarget
{
    /// <summary>The longest pause within a double click, and time enough to see what has appeared.</summary>
    public const float DoubleClickSeconds = 0.5f;

    private Tween? _deafness;

    // The other sheets of paper that are open.
    private UiPanel? _above;
    private UiPanel? _beneath;

    /// <summary>What Escape presses. Without one, or while it is switched off, the panel wants an answer and stays.</summary>
    public Button? BackButton { get; set; }

    /// <summary>What a sheet of paper darkens the screen with; null for a panel of another kind. No two sheets are seen at once.</summary>
    public SceneObject? Scrim { get; set; }

    /// <summary>If a click has just changed what lies under the pointer, its repetition in the same place reaches nothing.</summary>
    public static void IgnoreRepeatedClick() => App.Current.Input.IgnoreRepeatedClick(DoubleClickSeconds);

    public bool OnKey(KeyPress press)
    {
        if (press.Key != Key.Escape || BackButton is null)
            return false;
        BackButton.Click();
        return true;
    }

    /// <summary>For a panel that appears or changes under the pointer: the rest of a double click reaches nothing.</summary>
    public void IgnoreDoubleClick()
    {
        _deafness?.Kill();
        Object.IgnoresPointer = true;
        _deafness = Tween.Sequence().AppendInterval(DoubleClickSeconds).Unscaled()
            .OnComplete(() => Object.IgnoresPointer = false).BoundTo(WhileAlive);
    }

    /// <summary>For a panel whose buttons may come to lie where the click that opened it was.</summary>
    public void IgnoreDoubleClickWhenShowing() => When(DisplayableLayoutStateEnum.Showing, IgnoreDoubleClick);

    /// <summary>The other sheet stays open, but is out of sight until this one closes.</summary>
    internal void TakePlaceOf(UiPanel other)
    {
        (_beneath, other._above) = (other, this);
        other.LeaveSight();
    }

    protected override void Build()
    {
        Object.IsModal = true;

        // A closing panel is still on screen for a moment; the second half of a double tap must not reach its buttons.
        OnStateChanged.Subscribe(_ => Object.Interactable = IsOpen);
        When(DisplayableLayoutStateEnum.Hiding, () =>
        {
            if (_above is null && _beneath is not null)
            {
                // The other sheet is back at once, and with two scrims the screen would flicker.
                Scrim!.Alpha = 0;
                _beneath.UiAnimation.Settle();
            }

            _above?._beneath = _beneath;
            _beneath?._above = _above;
            _above = _beneath = null;
        });
    }
}
