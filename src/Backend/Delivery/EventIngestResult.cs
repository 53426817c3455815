namespace Quorvanta.Backend.Delivery;

internal sealed record EventIngestResult(int Accepted, IReadOnlyList<EventRejection> Rejected)
{
    /// <summary>A batch leaves the queue on the strength of this answer, so it must account for every event, once.</summary>
    public static EventIngestResult ParseIngestResponse(JsonMap answer, int batchLength)
    {
        if (answer.GetValueOrDefault("rejected") is not List<object?> elements
            || answer.LongValue("accepted") is not (long accepted and >= 0 and <= int.MaxValue))
            throw new NorvekProtocolError("track/flush returned an invalid ingest result");

        List<EventRejection> rejected = [];
        HashSet<long> seen = [];
        foreach (object? element in elements)
        {
            if (element is not JsonMap rejection
                || rejection.StringValue("code") is not { } code
                || rejection.LongValue("index") is not (long index and >= 0)
                || index >= batchLength
                || !seen.Add(index))
                throw new NorvekProtocolError("track/flush returned invalid rejection metadata");
            rejected.Add(new EventRejection((int)index, code));
        }

        return accepted + rejected.Count == batchLength
            ? new EventIngestResult((int)accepted, rejected)
            : throw new NorvekProtocolError("track/flush result does not account for the batch");
    }
}
