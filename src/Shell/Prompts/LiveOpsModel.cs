namespace Quorvanta.Shell;

/// <summary>Something the home screen advertises, with a button and perhaps a popup that opens by itself.</summary>
/// <param name="Uuid">What its showings are counted under.</param>
public record LiveOpsModel(string Uuid, string PanelName, LiveOpsType LiveOpsType)
{
    /// <summary>Names its button; for an offer, the item's id in the store.</summary>
    public string LiveOpsId { get; init; } = Uuid;

    /// <summary>The index of the level that must be unlocked.</summary>
    public int LevelIndex { get; init; }

    /// <summary>"AppStartup", "OneTime" or "TwoTime". With anything else the popup never opens by itself.</summary>
    public string? AutoPopup { get; init; }

    public string? IconTitleKey { get; init; }

    /// <summary>For a title of the configuration that this version does not have.</summary>
    public string GeneralTitleKey { get; init; } = "LIVEOPS/OFFER/TITLE";

    public string? IconImageKey { get; init; }

    /// <summary>At the end side: right in English, left in Persian.</summary>
    public bool RightAlign { get; init; }
}
