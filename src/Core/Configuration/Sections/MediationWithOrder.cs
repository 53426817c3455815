/*
 * Pairs a network name with its rank for GetSortedPreferredMediations; the JSON names are pinned
 * to lower case.
 */
using System.Text.Json.Serialization;

namespace Quorvanta.Core.Configuration;

public sealed record MediationWithOrder
{
    [JsonPropertyName("name")]
    public string Name { get; set; } = "";

    [JsonPropertyName("order")]
    public int Order { get; set; }
}
