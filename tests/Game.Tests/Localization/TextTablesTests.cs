/*
 * Checks the shipped text tables for completeness, consistent placeholders, correct letters and
 * agreement with the code that uses them. Some tests walk the keys of TextTables for each locale;
 * others read sources and configuration as plain text from the repository, which Root locates.
 * Catalogue lists the keys declared in LocalizeStringKey by reflection, and Sources supplies the
 * files that are searched for keys written as literals.
 */
using System.Reflection;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Localization;

public sealed partial class TextTablesTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();
    private readonly TextTables _tables = new();

    private static string Root
    {
        get
        {
            // Climbs from the test binaries to the first folder holding a solution file, so the
            // tests have to run from a build output inside the repository.
            var folder = new DirectoryInfo(AppContext.BaseDirectory);
            while (folder.GetFiles("*.slnx").Length == 0)
                folder = folder.Parent!;
            return folder.FullName;
        }
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Nothing_lacks_a_language()
    {
        JsonNode configuration = JsonNode.Parse(Read("content/configuration/default.json"))!;
        JsonNode sample = JsonNode.Parse(Read("src/Services/Configuration/sample.json"))!;
        string accounts = Read("src/Services/Accounts/ProgressFunctions.cs");
        string menu = Read("src/Desktop/quorvanta.desktop");
        // Gathers the gaps from all places first, so one run reports them together. FindOwn is
        // used because Find would hide a gap behind the English text. The line break before Name[
        // keeps GenericName[ from counting as a match, and English is skipped there because it
        // needs no bracketed entry.
        string[] missing =
        [
            .. _tables.Keys.SelectMany(key =>
                Missing($"content/texts/{key.Table}.json, {key.Key}", locale => _tables.FindOwn(key, locale) is not null)),
            .. Missing("default.json, HomeConfig", locale => Lists(configuration["HomeConfig"]!["Languages"]!["LanguageList"], locale)),
            .. Missing("default.json, MonthlyChallengeConfig",
                locale => Lists(configuration["MonthlyChallengeConfig"]!["LanguageTrackMappings"], locale)),
            .. Missing("sample.json, HomeConfig", locale => Lists(sample["HomeConfig"]!["Languages"]!["LanguageList"], locale)),
            .. Missing("ProgressFunctions.cs, Languages", locale => accounts.Contains($"\"{locale.Language}\"")),
            .. Missing("quorvanta.desktop, Name", locale => locale == Locale.English || menu.Contains($"\nName[{locale.Code}]=")),
            .. Missing("quorvanta.desktop, GenericName",
                locale => locale == Locale.English || menu.Contains($"\nGenericName[{locale.Code}]=")),
        ];
        Assert.True(missing is [], $"{missing.Length} entries are missing:\n{string.Join('\n', missing)}");

        static string Read(string file) => File.ReadAllText(Path.Combine(Root, file));

        static IEnumerable<string> Missing(string place, Func<Locale, bool> has) =>
            Locale.All.Where(locale => !has(locale)).Select(locale => $"{place}: {locale.Language}");

        // Compares names only, so a language that is listed but switched off still counts as
        // present.
        static bool Lists(JsonNode? list, Locale locale) => list!.AsArray().Any(entry => (string?)entry!["Language"] == locale.Language);
    }

    [Fact]
    public void A_text_that_lacks_the_language_is_shown_in_English() => Assert.Equal(
        _tables.FindOwn(LocalizeStringKey.Common.Cancel, Locale.English),
        _tables.Find(LocalizeStringKey.Common.Cancel, Locale.Default with { Code = "es" }));

    [Fact]
    public void Every_entry_has_the_same_placeholders_in_all_languages() => Assert.All(_tables.Keys, key =>
    {
        string[] texts = [.. Locale.All.Select(locale => _tables.Find(key, locale)).OfType<string>()];
        // Sorting lets a translation reorder its placeholders: "{1} of {0}" and "{0}: {1}" both
        // become "{0}{1}". A dropped or repeated one gives a second distinct string and fails.
        Assert.Single(texts.Select(text => string.Concat(Placeholder().Matches(text).Select(match => match.Value).Order())).Distinct());
        // Whatever brace remains after removing the placeholders is malformed, such as "{0" or
        // "{name}".
        Assert.All(texts, text => Assert.DoesNotMatch("[{}]", Placeholder().Replace(text, "")));
    });

    [Fact]
    public void Persian_and_Arabic_keep_their_own_letters_and_marks() => Assert.All(_tables.Keys, key =>
    {
        // Persian and Arabic yeh and kaf look alike but are different characters, so a mix-up is
        // hard to see by eye. The Latin question mark and comma are barred in both languages.
        Assert.DoesNotMatch("[يكة?,]", _tables.Find(key, Locale.All.Single(locale => locale.Code == "fa")));
        Assert.DoesNotMatch("[یک?,]", _tables.Find(key, Locale.All.Single(locale => locale.Code == "ar")));
    });

    [Fact]
    public void Every_key_that_code_or_configuration_names_has_an_entry()
    {
        LocalizeKey[] catalogued = [.. Catalogue().Select(KeyOf)];
        HashSet<string> tables = [.. _tables.Keys.Select(key => key.Table)];
        // Other quoted strings can have the shape of a key, so those whose table does not exist
        // are passed over.
        LocalizeKey[] written = [.. Sources()
            .SelectMany(file => Reference().Matches(File.ReadAllText(file)))
            .Select(match => LocalizeKey.Parse(match.Groups[1].Value))
            .Where(key => tables.Contains(key.Table))];

        // Proves that the scan finds literals at all; with an empty list the next check would pass
        // without testing them.
        Assert.Contains(LocalizeKey.Parse("MENU/SHOP/BADGE/BEST"), written);
        Assert.Empty(catalogued.Concat(written).Except(_tables.Keys));
    }

    [Fact]
    public void An_entry_that_is_marked_unused_has_no_caller()
    {
        string sources = string.Concat(Sources().Select(File.ReadAllText));
        // A caller is either Table.Member in code or the whole key in quotes. The closing word
        // boundary keeps Common.Cancel from matching a longer name that begins the same way.
        Assert.Empty(Catalogue()
            .Where(member => IsMarked(KeyOf(member))
                && Regex.IsMatch(sources, $@"\b{member.DeclaringType!.Name}\.{member.Name}\b|""{KeyOf(member)}"""))
            .Select(KeyOf));

        static bool IsMarked(LocalizeKey key) =>
            JsonNode.Parse(File.ReadAllText(Path.Combine(Root, "content/texts", key.Table + ".json")))![key.Key]!["unused"] is not null;
    }

    [Fact]
    public void Asset_tables_name_pictures() => Assert.All(
        _tables.Keys.Where(key => key.Table.EndsWith("_ASSETS", StringComparison.Ordinal)),
        key => Assert.NotNull(LocalizationUtils.GetLocalizedSprite(key)));

    /// <summary>
    /// Takes public static properties of directly nested public types, so a key declared as a field
    /// or nested deeper would escape these checks.
    /// </summary>
    private static IEnumerable<PropertyInfo> Catalogue() =>
        typeof(LocalizeStringKey).GetNestedTypes().SelectMany(table => table.GetProperties(BindingFlags.Public | BindingFlags.Static));

    private static LocalizeKey KeyOf(PropertyInfo member) => (LocalizeKey)member.GetValue(null)!;

    /// <summary>
    /// Test code is not searched, so a key that only tests mention still counts as having no
    /// caller.
    /// </summary>
    private static IEnumerable<string> Sources()
    {
        // The catalogue writes its keys without their table.
        return Files("src", "*.cs").Where(file => Path.GetFileNameWithoutExtension(file) != nameof(LocalizeStringKey))
            .Concat(Files("src", "*.json"))
            .Concat(Files("content/configuration", "*.json"));

        string[] Files(string folder, string pattern) =>
            Directory.GetFiles(Path.Combine(Root, folder), pattern, SearchOption.AllDirectories);
    }

    /// <summary>
    /// Accepts a single digit, so "{10}" is not a placeholder and its braces fail the check for
    /// leftovers.
    /// </summary>
    [GeneratedRegex(@"\{\d\}")]
    private static partial Regex Placeholder();

    /// <summary>
    /// The last character must be a letter or digit, so a prefix that code completes at run time,
    /// such as "MENU/SHOP/", is not taken for a key.
    /// </summary>
    [GeneratedRegex("\"([A-Z_]+/[A-Z0-9_/]*[A-Z0-9])\"")]
    private static partial Regex Reference();
}
