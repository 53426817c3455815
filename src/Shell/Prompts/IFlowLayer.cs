namespace Quorvanta.Shell;

/// <summary>An element that a prompt points at, and that lifts itself above the prompt's scrim.</summary>
public interface IFlowLayer
{
    void SetLayerOrder(int layerId, int order);
}
