namespace Quorvanta.Backend.Delivery;

/// <param name="Index">The event's place in its batch, from 0.</param>
internal sealed record EventRejection(int Index, string Code);
