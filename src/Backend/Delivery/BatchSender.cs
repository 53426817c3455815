using System.Text;
using Quorvanta.Backend.Events;
using Quorvanta.Backend.Identity;

namespace Quorvanta.Backend.Delivery;

/// <summary>Chooses the events of one request and sends it. The queue is not changed here.</summary>
internal sealed class BatchSender(
    ClientLifetime lifetime, EventQueue queue, HeldIdentity held, Identification identification, BackendApi api,
    INorvekClock clock, int batchSize)
{
    private const int MaximumBodyBytes = 1024 * 1024;

    /// <summary>The oldest events that fit into one request. To be called with the client's lock held.</summary>
    public List<EventRecord> SelectBatch()
    {
        List<EventRecord> batch = [];
        int bodyBytes = ByteLength(Body([]));
        foreach (EventRecord record in queue.Events.Take(batchSize))
        {
            int comma = batch.Count > 0 ? 1 : 0;
            bodyBytes += comma + ByteLength(record.ToJsonObject());
            if (bodyBytes > MaximumBodyBytes)
                return batch.Count > 0 ? batch : throw new NorvekProtocolError("One queued event exceeds the API request byte limit");
            batch.Add(record);
        }

        return batch;
    }

    /// <summary>An expired token is renewed once, and the batch sent again.</summary>
    public async Task<EventIngestResult> SendEventBatchAsync(List<EventRecord> batch, CancellationToken cancellation)
    {
        try
        {
            return await SendAsync(batch, cancellation);
        }
        catch (NorvekAuthError e) when (e.Code == ErrorCodes.ExpiredToken)
        {
            string? deviceId;
            lock (lifetime.Gate)
                deviceId = held.DeviceId;
            if (deviceId is null)
                throw;

            cancellation.ThrowIfCancellationRequested();
            identification.ClearIdentity();
            await identification.IdentifyCoreAsync(deviceId, cancellation);
            return await SendAsync(batch, cancellation);
        }
    }

    private static int ByteLength(JsonMap value) => Encoding.UTF8.GetByteCount(NorvekJson.Serialize(value));

    private async Task<EventIngestResult> SendAsync(List<EventRecord> batch, CancellationToken cancellation)
    {
        JsonMap answer = await api.CallAsync("track/flush", () => BuildEventRequest(batch), cancellation);
        return EventIngestResult.ParseIngestResponse(answer, batch.Count);
    }

    private NorvekHttpRequest BuildEventRequest(List<EventRecord> batch)
    {
        string? token;
        lock (lifetime.Gate)
            token = held.Identity?.Token;
        return api.Post("/v1/events", Body(batch), token);
    }

    private JsonMap Body(List<EventRecord> batch) =>
        new() { ["sent_at"] = clock.UtcNow.FormatUtc(), ["events"] = batch.ConvertAll(record => record.ToJsonObject()) };
}
