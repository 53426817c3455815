/*
 * Gathers the endpoints over one shared context and sends each request to the first whose route
 * matches, or answers 404. One lock guards the list and is held while an endpoint answers, so
 * requests are handled one at a time whichever thread they come from.
 */
using System.Net;
using Quorvanta.Services.Accounts;
using Quorvanta.Services.Ads;
using Quorvanta.Services.Backend;
using Quorvanta.Services.Configuration;
using Quorvanta.Services.Feedback;
using Quorvanta.Services.Levels;
using Quorvanta.Services.Store;

namespace Quorvanta.Services;

/// <summary>
/// Every outside party of the game. <see cref="InProcessHandler"/> asks them without a network, <see cref="LoopbackServer"/> over sockets.
/// </summary>
public sealed class LocalServices(ServiceContext context)
{
    private readonly Lock _gate = new();

    /// <summary>
    /// Order counts where routes overlap: on a loopback address hosts are ignored, and the earlier
    /// of two matching paths wins.
    /// </summary>
    private readonly List<IEndpoint> _endpoints =
    [
        new ConfigurationEndpoint(context),
        new LevelsEndpoint(context),
        new ProbeEndpoint(),
        new AdEndpoint(context),
        new PictureEndpoint(context),
        new ImpressionEndpoint(context),
        new FeedbackEndpoint(context),
        new StoreEndpoint(context),
        new SignInEndpoint(context),
        new EventsEndpoint(context),
        new AccountEndpoint(context),
        new TestSignInEndpoint(context),
    ];

    /// <summary>Puts an endpoint in front of the others, to script a party's answers.</summary>
    public void Override(IEndpoint endpoint)
    {
        lock (_gate)
            _endpoints.Insert(0, endpoint);
    }

    /// <summary>
    /// An override of the same type is found before the built-in one; with none of that type, First
    /// throws.
    /// </summary>
    public T Endpoint<T>() where T : IEndpoint
    {
        lock (_gate)
            return _endpoints.OfType<T>().First();
    }

    public ServiceResponse Answer(ServiceRequest request)
    {
        lock (_gate)
        {
            ServiceResponse response = _endpoints.Find(endpoint => endpoint.Route.Matches(request.Address))?.Answer(request)
                ?? ServiceResponse.Empty(HttpStatusCode.NotFound);
            // A HEAD answer keeps its status and headers.
            return request.Method == HttpMethod.Head ? response with { Body = [] } : response;
        }
    }
}
