using System.Reflection;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.RegularExpressions;
using Quorvanta.Services.Configuration;

namespace Quorvanta.Game.Tests.Configuration;

/// <summary>Keeps content/configuration/README.md true.</summary>
public sealed partial class ConfigurationGuideTests : ConfigurationRig
{
    private readonly HashSet<MethodInfo> _calledGetters =
    [
        .. new[] { typeof(RemoteConfigController), typeof(IUiManager), typeof(BaseController) }
            .SelectMany(type => GettersCalledIn(type.Assembly)),
    ];

    [Fact]
    public void The_guide_names_every_section_and_just_those_entries_that_nothing_reads()
    {
        string guide = File.ReadAllText(Path.Combine(AppOptions.ShippedContent, "configuration", "README.md"));

        Assert.All(ConfigSection.All, section => Assert.Contains($"`{section.Key}`", guide));
        Assert.Equal(UnreadEntries(DefaultData.GetDefaultData()), ListedEntry().Matches(guide).Select(entry => entry.Groups[1].Value));
        string sample = Machine.Services.Endpoint<ConfigurationEndpoint>().Document;
        Assert.Empty(UnreadEntries(sample));
        Array.ForEach([DefaultData.GetDefaultData(), sample], text => ConfigSection.ReportUnknownEntries(JsonNode.Parse(text)!.AsObject()));
        Assert.DoesNotContain(Game.App.Console.Lines, line => line.Text.Contains("is unknown"));
    }

    /// <summary>
    /// Every byte that could begin a call counts as one: what follows by chance hardly ever names a getter. Left out is the code that
    /// the compiler writes for each property.
    /// </summary>
    private static IEnumerable<MethodInfo> GettersCalledIn(Assembly assembly) =>
        from type in assembly.GetTypes()
        where !type.FullName!.Contains(nameof(ConfigJsonContext))
        from method in type.GetMembers((BindingFlags)(-1)).OfType<MethodBase>()
        where method.DeclaringType == type && method.Name != "PrintMembers"
        let code = method.GetMethodBody()?.GetILAsByteArray() ?? []
        from place in Enumerable.Range(0, Math.Max(0, code.Length - 4))
        where code[place] is 0x28 or 0x6F
        let getter = GetterAt(method, BitConverter.ToInt32(code, place + 1))
        where getter is not null
        select getter;

    private static MethodInfo? GetterAt(MethodBase caller, int token)
    {
        if (token >> 24 is not (0x06 or 0x0A))
            return null;

        try
        {
            Type[]? typeArguments = caller.DeclaringType!.IsGenericType ? caller.DeclaringType.GetGenericArguments() : null;
            Type[]? methodArguments = caller.IsGenericMethod ? caller.GetGenericArguments() : null;
            return caller.Module.ResolveMethod(token, typeArguments, methodArguments) is MethodInfo { IsSpecialName: true } called
                ? called.GetBaseDefinition()
                : null;
        }
        catch (ArgumentException)
        {
            return null;
        }
    }

    private static string NameOf(PropertyInfo property) => property.GetCustomAttribute<JsonPropertyNameAttribute>()?.Name ?? property.Name;

    [GeneratedRegex("^- `(.*)`$", RegexOptions.Multiline)]
    private static partial Regex ListedEntry();

    /// <summary>The paths whose model has no such property, or one that is never read.</summary>
    private string[] UnreadEntries(string document) =>
    [
        .. ConfigSection.All.SelectMany(section => UnreadBelow(section.Key, JsonNode.Parse(document)![section.Key], section.ModelType))
            .Distinct().Order(StringComparer.Ordinal),
    ];

    private IEnumerable<string> UnreadBelow(string path, JsonNode? node, Type type) => node switch
    {
        JsonArray list => list.SelectMany(entry => UnreadBelow(path, entry, type.GetGenericArguments()[0])),
        JsonObject model => model.SelectMany(member =>
            type.GetProperties().FirstOrDefault(property => NameOf(property) == member.Key) is { } property && IsRead(property)
                ? UnreadBelow($"{path}.{member.Key}", member.Value, property.PropertyType)
                : [$"{path}.{member.Key}"]),
        _ => [],
    };

    // Found through a subclass, the same getter is another object.
    private bool IsRead(PropertyInfo property) =>
        property.GetMethod!.GetBaseDefinition() is var getter && _calledGetters.Any(called => called.HasSameMetadataDefinitionAs(getter));
}
