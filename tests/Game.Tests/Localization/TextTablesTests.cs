using System.Reflection;
using System.Text.RegularExpressions;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Localization;

public sealed partial class TextTablesTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();
    private readonly TextTables _tables = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Every_entry_is_there_in_four_languages_with_the_same_placeholders() => Assert.All(_tables.Keys, key =>
    {
        string[] texts = [.. Locale.All.Select(locale => _tables.Find(key, locale)).OfType<string>()];
        Assert.Equal(Locale.All.Count, texts.Length);
        Assert.Single(texts.Select(text => string.Concat(Placeholder().Matches(text).Select(match => match.Value).Order())).Distinct());
        Assert.All(texts, text => Assert.DoesNotMatch("[{}]", Placeholder().Replace(text, "")));
    });

    [Fact]
    public void Persian_and_Arabic_keep_their_own_letters_and_marks() => Assert.All(_tables.Keys, key =>
    {
        Assert.DoesNotMatch("[يكة?,]", _tables.Find(key, Locale.All.Single(locale => locale.Code == "fa")));
        Assert.DoesNotMatch("[یک?,]", _tables.Find(key, Locale.All.Single(locale => locale.Code == "ar")));
    });

    [Fact]
    public void Every_key_that_code_or_configuration_names_has_an_entry()
    {
        LocalizeKey[] catalogued = [.. typeof(LocalizeStringKey).GetNestedTypes()
            .SelectMany(table => table.GetProperties(BindingFlags.Public | BindingFlags.Static))
            .Select(property => (LocalizeKey)property.GetValue(null)!)];
        HashSet<string> tables = [.. _tables.Keys.Select(key => key.Table)];
        LocalizeKey[] written = [.. Sources()
            .SelectMany(file => Reference().Matches(File.ReadAllText(file)))
            .Select(match => LocalizeKey.Parse(match.Groups[1].Value))
            .Where(key => tables.Contains(key.Table))];

        Assert.Contains(LocalizeKey.Parse("MENU/SHOP/BADGE/BEST"), written);
        Assert.Empty(catalogued.Concat(written).Except(_tables.Keys));
    }

    [Fact]
    public void Asset_tables_name_pictures() => Assert.All(
        _tables.Keys.Where(key => key.Table.EndsWith("_ASSETS", StringComparison.Ordinal)),
        key => Assert.NotNull(LocalizationUtils.GetLocalizedSprite(key)));

    private static IEnumerable<string> Sources()
    {
        var root = new DirectoryInfo(AppContext.BaseDirectory);
        while (root.GetFiles("*.slnx").Length == 0)
            root = root.Parent!;

        // The catalogue writes its keys without their table.
        return Files("src", "*.cs").Where(file => Path.GetFileNameWithoutExtension(file) != nameof(LocalizeStringKey))
            .Concat(Files("src", "*.json"))
            .Concat(Files("content/configuration", "*.json"));

        string[] Files(string folder, string pattern) =>
            Directory.GetFiles(Path.Combine(root.FullName, folder), pattern, SearchOption.AllDirectories);
    }

    [GeneratedRegex(@"\{\d\}")]
    private static partial Regex Placeholder();

    [GeneratedRegex("\"([A-Z_]+/[A-Z0-9_/]*[A-Z0-9])\"")]
    private static partial Regex Reference();
}
