namespace Quorvanta.Shell;

/// <summary>What the view "BundlePopup" is told before it is shown.</summary>
public interface ILiveOpsBundlePopup
{
    Task Initialize(LiveOpsModel liveOps);
}
