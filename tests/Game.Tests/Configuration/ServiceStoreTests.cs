using Quorvanta.Headless;
using Quorvanta.Services;

namespace Quorvanta.Game.Tests.Configuration;

public sealed class ServiceStoreTests
{
    [Fact]
    public void What_the_services_remember_outlives_their_run()
    {
        using var machine = new TestMachine();
        string path = Path.Combine(machine.DataFolder, "services.db");
        using (var first = new ServiceStore(path))
        {
            first.Set("accounts", "a", "old");
            first.Set("accounts", "a", "new");
            first.Set("events", "a", "another shelf");
        }

        using var second = new ServiceStore(path);

        Assert.False(second.TryAdd("accounts", "a", "taken"));
        Assert.True(second.TryAdd("accounts", "b", "added"));
        Assert.Equal(["new", "added"], second.Values("accounts"));
        Assert.Null(second.Get("events", "b"));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(4096)]
    public void A_damaged_file_is_set_aside_and_begun_anew(int damagedPlace)
    {
        using var machine = new TestMachine();
        string path = Path.Combine(machine.DataFolder, "services.db");
        using (var first = new ServiceStore(path))
            first.Set("accounts", "a", "old");
        byte[] bytes = File.ReadAllBytes(path);
        bytes.AsSpan(damagedPlace, 50).Fill(7);
        File.WriteAllBytes(path, bytes);

        using var second = new ServiceStore(path);
        second.Set("accounts", "b", "new");

        Assert.Equal(["new"], second.Values("accounts"));
        Assert.Equal(bytes, File.ReadAllBytes(path + ".damaged"));
    }
}
