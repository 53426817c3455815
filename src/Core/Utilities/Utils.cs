namespace Quorvanta.Core.Utilities;

/// <summary>What the build pipeline recorded about this build.</summary>
public static class Utils
{
    public static string GetBuildNumber() => App.Shared<State>().Build.BuildNumber;

    /// <summary>The store that this build was made for.</summary>
    public static string GetBuildType() => App.Shared<State>().Build.BuildType;

    private sealed class State
    {
        public FennBuildSettings Build { get; } = FennBuildSettings.Load(App.Current.Assets);
    }
}
