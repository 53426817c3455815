/*
 * Lets startup check the Firebase dependencies, and repair them where possible, before it creates
 * the default app.
 */
namespace Quorvanta.Core.Tracking;

public enum DependencyStatus
{
    Available,
    UnavailableDisabled,
    UnavailableInvalid,
    UnavailableMissing,
    UnavailablePermission,
    UnavailableUpdateRequired,
    UnavailableUpdating,
    UnavailableOther,
}

public interface IFirebaseApp
{
    Task<DependencyStatus> CheckAndFixDependenciesAsync();

    void CreateDefaultApp();
}
