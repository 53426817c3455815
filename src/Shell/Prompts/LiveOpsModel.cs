namespace Quorvanta.Shell;

/// <summary>A live offer, as far as the director needs to know it.</summary>
public record LiveOpsModel(string Uuid, string PanelName, LiveOpsType LiveOpsType);
