/*
 * Carries an endpoint's status, body and headers to whichever server sends them on. Headers starts
 * as an empty dictionary, so senders loop over it without a null check.
 */
using System.Collections.ObjectModel;
using System.Net;
using System.Text;

namespace Quorvanta.Services;

public sealed record ServiceResponse(HttpStatusCode Status, byte[] Body, string ContentType = "application/octet-stream")
{
    public IReadOnlyDictionary<string, string> Headers { get; init; } = ReadOnlyDictionary<string, string>.Empty;

    public static ServiceResponse Empty(HttpStatusCode status) => new(status, []);

    public static ServiceResponse Json(string json, HttpStatusCode status = HttpStatusCode.OK) =>
        new(status, Encoding.UTF8.GetBytes(json), "application/json");
}
