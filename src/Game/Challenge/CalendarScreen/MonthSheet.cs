/*
 * Lays a month out as a grid of seven columns. Build makes the weekday labels and enough cells for
 * the longest month once; Show then fills, places and hides them for the month it is given. It
 * keeps that month in a field, which PlaceOf and PlayEntranceWave read, so Show has to run before
 * either is used.
 */
using Quorvanta.Game.Challenge.Widgets;

namespace Quorvanta.Game.Challenge.CalendarScreen;

/// <summary>A month on paper: its name, the weekdays and the days.</summary>
public sealed class MonthSheet(Action<int> selectDay) : Component
{
    private const int Week = 7;
    private const int LongestMonth = 31;
    private const float ColumnWidth = 128;
    private const float GridTop = 200;
    private const float GridFoot = 44;

    private readonly List<Text> _weekdays = [];
    private readonly List<MonthlyChallengeDayItemView> _cells = [];
    private Text _title = null!;
    private MonthlyChallengePanelModel _month = null!;

    /// <summary>
    /// Days count from 1, and a number outside 1 to 31 throws.
    /// </summary>
    public MonthlyChallengeDayItemView CellOf(int day) => _cells[day - 1];

    public void Show(MonthlyChallengePanelModel month)
    {
        // Set before anything else, because PlaceOf reads the weekday offset from it.
        _month = month;
        _title.Value = month.MonthTitle;
        // With a week that starts on Monday (1), column 6 gives (1 + 6) % 7 = 0, which is Sunday.
        foreach ((int column, Text weekday) in _weekdays.Index())
            weekday.Localize($"CHALLENGE/WEEKDAY/{(DayOfWeek)(((int)month.FirstDayOfWeek + column) % Week)}".ToUpperInvariant());

        // The rows share the full height: 31 days after an offset of 5 end in row 5, so six rows
        // are needed.
        float rowHeight = (Object.Height - GridTop - GridFoot) / (PlaceOf(month.DaysInMonth).Row + 1);
        foreach (MonthlyChallengeDayPresentation day in month.Days)
        {
            (int row, int column) = PlaceOf(day.Day);
            CellOf(day.Day).At(Anchor.Top, XOf(column), GridTop + (row + 0.5f) * rowHeight).Setup(day);
        }

        foreach ((int index, MonthlyChallengeDayItemView cell) in _cells.Index())
            cell.Object.SetActive(index < month.DaysInMonth);
    }

    /// <summary>The days spring up from the top start corner. The selected one and <paramref name="spared"/> are there already.</summary>
    public void PlayEntranceWave(int? spared)
    {
        foreach (MonthlyChallengeDayPresentation day in _month.Days.Where(day => !day.IsSelected && day.Day != spared))
        {
            (int row, int column) = PlaceOf(day.Day);
            // The delay grows along the diagonal: row 2, column 3 starts after 0.05 + 0.028 * 5 =
            // 0.19 seconds.
            DailyChallengeMotion.PopIn(CellOf(day.Day).Object, 0.05f + 0.028f * (row + column), 0.32f, overshoot: 1.8f);
        }
    }

    protected override void Build()
    {
        Object.Add<Painted>().Painting = Paper.Card;
        _title = Object.AddLabel("Month", null, Tokens.Type.Heading).At(Anchor.Top, 0, 82);
        for (int column = 0; column < Week; column++)
        {
            _weekdays.Add(Object.AddLabel("Weekday", null, Tokens.Type.BodyStrong, Tokens.Color.InkSoft)
                .Sized(ColumnWidth, 60).At(Anchor.Top, XOf(column), 160));
        }

        Object.AddRule(Week * ColumnWidth - Tokens.Space.L).At(Anchor.Top, 0, GridTop - 4);
        while (_cells.Count < LongestMonth)
            _cells.Add(Object.AddChild("Day").Sized(ColumnWidth - 8, 136).Add(new MonthlyChallengeDayItemView(selectDay)));
    }

    /// <summary>
    /// Column 3 is the centre, so the offsets run from -384 to 384.
    /// </summary>
    private static float XOf(int column) => (column - Week / 2) * ColumnWidth;

    /// <summary>
    /// With an offset of 3, day 5 has index 7 and falls in row 1, column 0.
    /// </summary>
    private (int Row, int Column) PlaceOf(int day) => Math.DivRem(day - 1 + _month.FirstWeekdayOffset, Week);
}
