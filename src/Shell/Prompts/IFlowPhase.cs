namespace Quorvanta.Shell;

/// <summary>A view that shows one of several steps.</summary>
public interface IFlowPhase
{
    /// <summary>Called before the view is shown.</summary>
    void ChangePhase(string phaseName);

    /// <summary>Called once it is shown, with the sorting that puts a highlighted element above it.</summary>
    void SetLayerSetting(string phaseName, int layer, int order);
}
