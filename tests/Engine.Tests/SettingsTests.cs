/*
 * Checks how settings from JSON files and environment variables are layered, and how mistakes in
 * them are reported. One test stacks several sources on one Settings object and reads the winners.
 * The other writes a single value, once through a file and once through a variable, and compares
 * the messages of FindSlips, which measures it against a set of shipped settings.
 */
namespace Quorvanta.Engine.Tests;

public sealed class SettingsTests
{
    [Fact]
    public void Later_sources_win_and_a_broken_file_is_skipped()
    {
        string file = Path.GetTempFileName();
        var errors = new List<string>();
        var settings = new Settings();
        // The second file spells its names in lower case and still replaces Host, while ApiKey and
        // On stay from the first. The third is broken JSON: it reports one error and changes
        // nothing.
        string[] files = ["""{"Backend": {"ApiKey": "a", "Host": "a", "On": true}}""", """{"backend": {"host": "b"}}""", "{"];
        foreach (string json in files)
        {
            // One path serves all files in turn, so WithFile has to read it before the next round
            // overwrites it.
            File.WriteAllText(file, json);
            settings.WithFile(file, errors.Add);
        }

        File.Delete(file);
        // An empty variable still counts as a value and replaces "a". BACKEND_HOST lacks the
        // QUORVANTA_ prefix and is ignored, so the host stays "b".
        settings.WithVariables(new Dictionary<string, string> { ["QUORVANTA_BACKEND_API_KEY"] = "", ["BACKEND_HOST"] = "c" });

        Assert.Equal(("", "b", true), (settings.Get("Backend.ApiKey"), settings.Get("Backend.Host"), settings.GetBool("Backend.On")));
        Assert.Single(errors);
    }

    [Theory]
    [InlineData("Account.Adress", "https://game.test", "Account.Adress is unknown.")]
    [InlineData("Account.Address", "game.test:8470", "Account.Address is no address: it begins with neither https:// nor http://.")]
    [InlineData("Google.TokenUrl", "game.test/token", "Google.TokenUrl is no address: it begins with neither https:// nor http://.")]
    [InlineData("Backend.Enabled", "yes", "Backend.Enabled is neither true nor false.")]
    [InlineData("Notifications.Allowed", "1", "Notifications.Allowed is neither true nor false.")]
    [InlineData("Privacy.Region", "Germany", "Privacy.Region is no region: that is two letters, such as DE.")]
    [InlineData("Privacy.Region", "de", null)]
    [InlineData("Account.Address", "http://192.168.1.5:8470", null)]
    [InlineData("Account.Address", "", null)]
    [InlineData("Backend.Enabled", "True", null)]
    public void What_cannot_be_meant_is_told_by_its_name(string name, string value, string? slip)
    {
        // The shipped settings define which names exist: "Account.Adress" is unknown because it is
        // not among them.
        var shipped = new Settings()
            .With("Account.Address", "https://a.example").With("Google.TokenUrl", "").With("Backend.Enabled", "false")
            .With("Notifications.Allowed", "").With("Privacy.Region", "");
        string file = Path.GetTempFileName();
        string[] path = name.Split('.');
        // With three dollar signs, three braces insert a value and single ones are plain JSON,
        // such as {"Privacy": {"Region": "de"}}.
        File.WriteAllText(file, $$$"""{"{{{path[0]}}}": {"{{{path[1]}}}": "{{{value}}}"}}""");
        Settings written = new Settings().WithFile(file, Assert.Fail);
        File.Delete(file);

        Assert.Equal(slip is null ? [] : [$"[Settings] {slip}"], written.FindSlips(shipped));

        // Account.Address becomes QUORVANTA_ACCOUNT_ADDRESS. The data folder's variable has no
        // shipped counterpart, yet must not be reported.
        string variable = "QUORVANTA_" + string.Join('_', path).ToUpperInvariant();
        Settings told = new Settings()
            .WithVariables(new Dictionary<string, string> { [variable] = value, ["QUORVANTA_DATA_FOLDER"] = "a" });
        // The message names the variable instead of the setting, so the setting's name is cut from
        // the front and the rest, such as " is unknown.", is kept.
        Assert.Equal(slip is null ? [] : [$"[Settings] {variable}{slip[name.Length..]}"], told.FindSlips(shipped));
    }
}
