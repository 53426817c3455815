namespace Quorvanta.Engine.Tests;

public sealed class SettingsTests
{
    [Fact]
    public void Later_sources_win_and_a_broken_file_is_skipped()
    {
        string file = Path.GetTempFileName();
        var errors = new List<string>();
        var settings = new Settings();
        string[] files = ["""{"Backend": {"ApiKey": "a", "Host": "a", "On": true}}""", """{"backend": {"host": "b"}}""", "{"];
        foreach (string json in files)
        {
            File.WriteAllText(file, json);
            settings.WithFile(file, errors.Add);
        }

        File.Delete(file);
        settings.WithVariables(new Dictionary<string, string> { ["QUORVANTA_BACKEND_API_KEY"] = "", ["BACKEND_HOST"] = "c" });

        Assert.Equal(("", "b", true), (settings.Get("Backend.ApiKey"), settings.Get("Backend.Host"), settings.GetBool("Backend.On")));
        Assert.Single(errors);
    }
}
