namespace Quorvanta.Backend.Delivery;

/// <param name="EventsSent">The events of the batch that the backend accepted.</param>
/// <param name="EventsRejected">Those it refused. They have left the queue too.</param>
/// <param name="PendingEvents">What still waits: a flush sends one batch.</param>
public sealed record FlushResult(int EventsSent, int EventsRejected, int PendingEvents);
