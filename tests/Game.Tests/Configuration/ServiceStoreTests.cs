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
}
