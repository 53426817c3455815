using System.Runtime.Loader;
using Quorvanta.Bench;

/// <summary>The runtime calls this, by its name, before the game starts when DOTNET_STARTUP_HOOKS names this assembly.</summary>
internal static class StartupHook
{
    public static void Initialize()
    {
        // Asked only for what the published game lacks: the headless player.
        string folder = Path.GetDirectoryName(typeof(StartupHook).Assembly.Location)!;
        AssemblyLoadContext.Default.Resolving += (context, name) =>
            Path.Combine(folder, $"{name.Name}.dll") is var file && File.Exists(file) ? context.LoadFromAssemblyPath(file) : null;
        Console.SetOut(new WindowTour(Console.Out));
    }
}
