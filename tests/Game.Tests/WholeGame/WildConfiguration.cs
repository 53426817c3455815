/*
 * Builds a random but readable configuration for a test. The constructor lays the sample over the
 * built-in document, remembers the values found there by name, and calls ChangeOne 20 to 69 times.
 * ChangeOne picks an entry, lets Change alter it in place, and puts the section back if its reader
 * refuses the result. Document then holds what was accepted, and Changes describes it. The same
 * texts and a Random in the same state give the same document.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;

namespace Quorvanta.Game.Tests.WholeGame;

/// <summary>The built-in configuration with the server's sample over it, in which chance has changed some entries.</summary>
internal sealed partial class WildConfiguration
{
    /// <summary>
    /// An update may lock players out, addresses belong to the world outside, and without a network there are no ads: all as asked. The
    /// others have no effect.
    /// </summary>
    private static readonly string[] Kept =
    [
        "version", "country", "country_realtime", "UpdateConfig", "ForcedRemoteConfigSetting", "MediationConfig", "Urls",
        "DailyChallengeConfig", "PlayFabConfig", "Menu",
    ];

    /// <summary>What an entry may say besides the values of its namesakes.</summary>
    private static readonly Dictionary<string, JsonNode[]> Choices = new()
    {
        ["AutoPopup"] = ["None", "OneTime", "TwoTime", "AppStartup", "Onetime"],
        ["CalendarId"] = ["Gregorian"],
        ["Discount"] = [12.5],
        ["StarProgressThresholds"] = [new JsonArray(0.1, 0.2, 0.3)],
    };

    /// <summary>What an offer may have besides.</summary>
    private static readonly (string Key, JsonNode Value)[] Additions =
    [
        ("StartAt", "2026-07-01"), ("StartAt", "2026-08-01"), ("ExpireAt", "2026-07-15T20:00"), ("ExpireAt", "2026-07-01"),
        ("IsFree", true), ("RemoveAds", true), ("Price", 0), ("CooldownTimeHour", 1),
    ];

    private readonly Random _dice;
    private readonly ILookup<string, JsonNode> _namesakes;

    public WildConfiguration(string builtIn, string sample, Random dice)
    {
        _dice = dice;
        Document = JsonNode.Parse(builtIn)!.AsObject();
        // A section of the sample replaces the built-in one as a whole. It is cloned because a
        // JsonNode can have only one parent.
        foreach ((string key, JsonNode? section) in JsonNode.Parse(sample)!.AsObject())
            Document[key] = section?.DeepClone();
        // Collected before the first change, and as clones, so that later changes do not alter the
        // values to choose from.
        _namesakes = Below(Document).ToLookup(NameOf, entry => entry.DeepClone());
        // Refused changes count too, so fewer may remain in the end.
        for (int changes = dice.Next(20, 70); changes > 0; changes--)
            ChangeOne();
    }

    public JsonObject Document { get; }

    /// <summary>For reading a fault off.</summary>
    public List<string> Changes { get; } = [];

    [GeneratedRegex(@"\[\d+\]")]
    private static partial Regex Index();

    /// <summary>
    /// Entries of arrays have no name and share the empty one, which makes them namesakes of each
    /// other across the document.
    /// </summary>
    private static string NameOf(JsonNode entry) => entry.Parent is JsonObject ? entry.GetPropertyName() : "";

    /// <summary>
    /// Yields each entry before those inside it. A kept name is skipped at any depth with all below
    /// it, and nulls are dropped.
    /// </summary>
    private static IEnumerable<JsonNode> Below(JsonNode node) =>
        ((node as JsonObject)?.Select(member => member.Value) ?? node as JsonArray ?? []).OfType<JsonNode>()
        .Where(child => !Kept.Contains(NameOf(child))).SelectMany(child => Below(child).Prepend(child));

    private T Draw<T>(T[] choices) => _dice.GetItems(choices, 1)[0];

    private void ChangeOne()
    {
        // All coin packs together have the chance of one.
        JsonNode[][] kinds = [.. Below(Document).Where(entry => entry.Parent != Document)
            .GroupBy(entry => Index().Replace(entry.GetPath(), "")).Select(kind => kind.ToArray())];
        // Draws a kind first and then one of its entries. Without their indices, $.A[0].B and
        // $.A[7].B are one kind, so a long list is not changed more often for its length. Whole
        // sections are no candidates.
        JsonNode entry = Draw(Draw(kinds));
        string section = entry.GetPath().Split('.')[1];
        // A copy from before the change, as Change works on the document itself. The section is
        // the second part of the path: A in $.A.B[2].
        JsonNode before = Document[section]!.DeepClone();
        string change = Change(entry, entry.GetPath());

        // Behind a section that is refused, its other changes would not be tried.
        if (ConfigSection.All.First(known => known.Key == section).TryReadConfig(Document) is null)
            Document[section] = before;
        else
            Changes.Add(change);
    }

    /// <summary>
    /// Tries an addition, a change of list or another value, each by chance, and otherwise removes
    /// the entry. The path is handed in because a removed or replaced entry no longer has its own.
    /// </summary>
    private string Change(JsonNode entry, string path)
    {
        if (entry is JsonObject offer && offer.ContainsKey("Uuid") && _dice.Next(3) > 0)
        {
            (string key, JsonNode value) = Draw(Additions);
            // Cloned, since the shared value may be added many times but can have only one parent.
            offer[key] = value.DeepClone();
            return $"{path}.{key} = {value.ToJsonString()}";
        }

        if (entry is JsonArray { Count: > 0 } list && _dice.Next(4) > 0)
        {
            int index = _dice.Next(list.Count), kind = _dice.Next(3);
            if (kind == 0)
                list.Clear();
            else if (kind == 1)
                list.Insert(index, list[index]?.DeepClone());
            else
                list.RemoveAt(index);
            return $"{path} {(kind == 0 ? "is emptied" : kind == 1 ? $"has [{index}] twice" : $"lacks [{index}]")}";
        }

        if (entry is JsonValue && _dice.Next(4) > 0)
        {
            JsonNode value = Other(entry).DeepClone();
            entry.ReplaceWith(value);
            return $"{path} = {value.ToJsonString()}";
        }

        if (entry.Parent is JsonArray entries)
            entries.Remove(entry);
        else
            entry.Parent!.AsObject().Remove(NameOf(entry));
        return $"{path} is left out";
    }

    private JsonNode Other(JsonNode entry)
    {
        // Only different values of the same kind qualify. True and false are two kinds, so a true
        // never finds a namesake here and is simply turned round below.
        JsonNode[] known = [.. _namesakes[NameOf(entry)].Concat(Choices.GetValueOrDefault(NameOf(entry)) ?? [])
            .Where(value => value.GetValueKind() == entry.GetValueKind() && !JsonNode.DeepEquals(value, entry))];
        return known.Length > 0 && _dice.Next(2) == 0
            ? Draw(known)
            : entry.GetValueKind() switch
            {
                JsonValueKind.True => false,
                JsonValueKind.False => true,
                JsonValueKind.Number => Draw([0, -1, 1, 1000, 1_000_000]),
                _ => "",
            };
    }
}
