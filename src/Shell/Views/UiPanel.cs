using R3;

namespace Quorvanta.Shell;

/// <summary>A popup. Nothing behind it hears the player, unless it clears <see cref="SceneObject.IsModal"/>, as a toast does.</summary>
public sealed class UiPanel() : UiView(SortingLayers.Panel), IKeyTarget
{
    /// <summary>The longest pause within a double click, and time enough to see what has appeared.</summary>
    public const float DoubleClickSeconds = 0.5f;

    private Tween? _deafness;

    /// <summary>What Escape presses. Without one, or while it is switched off, the panel wants an answer and stays.</summary>
    public Button? BackButton { get; set; }

    /// <summary>What a sheet of paper darkens the screen with; null for a panel of another kind. No two sheets are seen at once.</summary>
    public SceneObject? Scrim { get; set; }

    /// <summary>For a panel without paper, which has the garden to itself: all that lies beneath would shine through, and is not seen.</summary>
    public bool StandsAlone { get; set; }

    /// <summary>If a click has just changed what lies under the pointer, its repetition in the same place reaches nothing.</summary>
    public static void IgnoreRepeatedClick() => App.Current.Input.IgnoreRepeatedClick(DoubleClickSeconds);

    public bool OnKey(KeyPress press)
    {
        if (press.Key != Key.Escape || BackButton is null)
            return false;
        if (!Object.IgnoresPointer)
            BackButton.Click();
        return true;
    }

    /// <summary>
    /// For a panel that appears or changes under the pointer: the rest of a double click reaches nothing, nor does a second Escape.
    /// </summary>
    public void IgnoreDoubleClick()
    {
        _deafness?.Kill();
        Object.IgnoresPointer = true;
        _deafness = Tween.Sequence().AppendInterval(DoubleClickSeconds).Unscaled()
            .OnComplete(() => Object.IgnoresPointer = false).BoundTo(WhileAlive);
    }

    /// <summary>For a panel whose buttons may come to lie where the click that opened it was.</summary>
    public void IgnoreDoubleClickWhenShowing() => When(DisplayableLayoutStateEnum.Showing, IgnoreDoubleClick);

    protected override void Build()
    {
        Object.IsModal = true;

        // A closing panel is still on screen for a moment; the second half of a double tap must not reach its buttons.
        OnStateChanged.Subscribe(_ => Object.Interactable = IsOpen);
        When(DisplayableLayoutStateEnum.Showing, ChooseWhatIsSeen);
        When(DisplayableLayoutStateEnum.Hiding, ChooseWhatIsSeen);
    }

    /// <summary>Of the open views, from the top to the screen. A toast neither hides nor is hidden.</summary>
    private void ChooseWhatIsSeen()
    {
        bool isPaperTaken = false, isAllTaken = false;
        foreach (UiView view in Object.Parent!.Children.Select(view => view.Get<UiView>())
            .Where(view => view.IsOpen && (view is UiMain || view.Object.IsModal)).OrderByDescending(view => view.SortingOrder).ToArray())
        {
            bool isSheet = view is UiPanel { Scrim: not null };
            if (isAllTaken || (isSheet && isPaperTaken))
                view.LeaveSight();
            else if (view.IsOutOfSight)
            {
                // One sheet makes way for another at once, and with two scrims the screen would flicker.
                bool isExchange = isSheet && Scrim is not null;
                if (isExchange)
                    Scrim!.Alpha = 0;
                view.ReturnToSight(immediately: isExchange);
            }

            isPaperTaken |= isSheet;
            isAllTaken |= view is UiPanel { StandsAlone: true };
        }
    }
}
