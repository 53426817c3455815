namespace Quorvanta.Core.Configuration;

internal enum RemoteConfigFetchMode
{
    ApplyImmediately,
    StageForNextLaunch,
}
