/*
 * Serves level files from the content folder, where each language has its own folder under levels.
 * Answer takes language and file name from the path, and Serve reads the matching .json file and
 * hands its bytes to OneVersionNewer or Compressed, which shape the response.
 */
using System.IO.Compression;
using System.Net;
using System.Text.Json.Nodes;

namespace Quorvanta.Services.Levels;

/// <summary>The data host. It offers the game's own packs one version newer, so that every first start takes the download road.</summary>
public sealed class LevelsEndpoint(ServiceContext context) : IEndpoint
{
    public Route Route { get; } = new("data.*", "/FieldOfReeds/*/LevelsJson/*");

    public ServiceResponse Answer(ServiceRequest request)
    {
        // Only a plain name may become part of a path.
        if (request.Address.AbsolutePath.Split('/') is not [.., string language, "LevelsJson", string file]
            || !language.All(char.IsAsciiLetter))
        {
            return ServiceResponse.Empty(HttpStatusCode.NotFound);
        }

        // For example, /FieldOfReeds/English/LevelsJson/MainLevels.json.gz is made from
        // levels/English/MainLevels.json. The name on disk comes from this list, not from the
        // request.
        return file switch
        {
            "LevelsInformation.txt" => Serve(language, "LevelsInformation", OneVersionNewer),
            "MainLevels.json.gz" => Serve(language, "MainLevels", Compressed),
            "DailyLevels.json.gz" => Serve(language, "DailyLevels", Compressed),
            _ => ServiceResponse.Empty(HttpStatusCode.NotFound),
        };
    }

    /// <summary>
    /// A pack listed with Version 3 is offered as 4; the file on disk stays unchanged.
    /// </summary>
    private static ServiceResponse OneVersionNewer(byte[] list)
    {
        JsonNode document = JsonNode.Parse(list)!;
        foreach (JsonNode? entry in document["Informations"]!.AsArray())
            entry!["Version"] = (int)entry["Version"]! + 1;
        return ServiceResponse.Json(document.ToJsonString());
    }

    private static ServiceResponse Compressed(byte[] pack)
    {
        using var archive = new MemoryStream();
        // Closing the gzip stream writes its last bytes, so it must end before ToArray, which
        // still works on the closed MemoryStream.
        using (var gzip = new GZipStream(archive, CompressionLevel.Fastest))
            gzip.Write(pack);
        return new ServiceResponse(HttpStatusCode.OK, archive.ToArray(), "application/gzip");
    }

    private ServiceResponse Serve(string language, string name, Func<byte[], ServiceResponse> present)
    {
        string path = Path.Combine(context.ContentFolder, "levels", language, name + ".json");
        return File.Exists(path) ? present(File.ReadAllBytes(path)) : ServiceResponse.Empty(HttpStatusCode.NotFound);
    }
}
