namespace Quorvanta.Game.Flow;

/// <summary>When each flow was last shown, and so whether its rule lets it come again.</summary>
internal sealed class FlowHistory
{
    private readonly HashSet<string> _shownInThisRun = [];

    private static DateTime Today => TimeController.GetCurrentTime(DateTimeKind.Local).Date;

    public static void MarkShownToday(FlowItemConfig flow) => PlayerPrefsUtility.SetDate(flow.Id, Today);

    /// <summary>
    /// For all flows at once: one whose turn rarely comes would otherwise wait for it with a date that a wrong clock has left, and then for
    /// another day.
    /// </summary>
    public static void PutRight(IEnumerable<FlowItemConfig> flows)
    {
        foreach (FlowItemConfig flow in flows)
        {
            if (PlayerPrefsUtility.TryGetDate(flow.Id, out DateTime shown))
                StoredMoment.Read(shown, Today, _ => MarkShownToday(flow));
        }
    }

    public static void RecordHidden(FlowItemConfig flow)
    {
        if (flow.ShowRule == FlowShowRule.ShowToClaimed)
            MarkShownToday(flow);
    }

    public void RecordShown(FlowItemConfig flow)
    {
        if (flow.ShowRule == FlowShowRule.OncePerRunApp)
            _shownInThisRun.Add(flow.Id);
        else if (flow.ShowRule != FlowShowRule.ShowToClaimed)
            MarkShownToday(flow);
    }

    public bool Allows(FlowItemConfig flow)
    {
        if (flow.ShowRule == FlowShowRule.OncePerRunApp)
            return !_shownInThisRun.Contains(flow.Id);
        if (!PlayerPrefsUtility.TryGetDate(flow.Id, out DateTime shown))
            return true;

        int days = (Today - shown.Date).Days;
        return flow.ShowRule switch
        {
            FlowShowRule.OncePerDay => days > 0,
            FlowShowRule.OncePerWeek => days > 7,
            FlowShowRule.OncePerMonth => days > 30,
            _ => false,
        };
    }
}
