namespace Quorvanta.Shell.Look;

public enum ButtonLook
{
    /// <summary>Saffron: one a screen.</summary>
    Primary,
    Season,
    Positive,
    Danger,
    Lapis,

    /// <summary>Clay, for the lesser choice.</summary>
    Quiet,

    /// <summary>White with the season's colour as lip and icon: icon buttons on the garden.</summary>
    White,

    /// <summary>A pale tint of the season: icon buttons on paper.</summary>
    Soft,

    /// <summary>Looks disabled and still answers, as a locked level does.</summary>
    Locked,
}
