/*
 * The months of one track in one calendar. Both ids together are the key, so changing the calendar
 * starts a separate entry.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Challenge.Rules.Saving;

public sealed class MonthlyChallengeTrackSaveData
{
    [AllowNull]
    public string TrackId { get; set => field = value ?? ""; } = "";

    [AllowNull]
    public string CalendarId { get; set => field = value ?? ""; } = "";

    [AllowNull]
    public List<MonthlyChallengeMonthSaveData> Months { get; set => field = value ?? []; } = [];
}
