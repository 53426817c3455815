namespace Quorvanta.Services;

/// <summary>One address of an outside party, in miniature. It may be asked from any thread, one request at a time.</summary>
public interface IEndpoint
{
    Route Route { get; }

    ServiceResponse Answer(ServiceRequest request);
}
