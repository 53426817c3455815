using System.Diagnostics;

namespace Quorvanta.Headless;

/// <summary>The headless player as a process of its own. Disposing kills it without warning.</summary>
public sealed class HeadlessProcess(string command, string dataFolder) : IDisposable
{
    private readonly Process _process = Process.Start(
        new ProcessStartInfo(
            Environment.GetEnvironmentVariable("DOTNET_HOST_PATH") ?? "dotnet",
            [typeof(HeadlessProcess).Assembly.Location, command, dataFolder])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            Environment = { ["DOTNET_EnableDiagnostics"] = "0" }, // Killed, it would leave their pipes in the temporary folder.
        })!;

    public string ReadLine() =>
        Task.Run(_process.StandardOutput.ReadLine).WaitAsync(TimeSpan.FromMinutes(1)).Result
        ?? throw new InvalidOperationException("The process has ended.");

    public void Dispose()
    {
        _process.Kill();
        _process.WaitForExit();
        _process.Dispose();
    }
}
