using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>The colours and pictures of one season.</summary>
public sealed class SeasonTokens
{
    public required Glaze Accent { get; init; }

    /// <summary>The accent, dark enough for text on paper.</summary>
    public required SKColor AccentText { get; init; }
    public required SKColor AccentSoft { get; init; }
    public required SKColor Second { get; init; }

    /// <summary>The swipe line on the plate.</summary>
    public required SKColor Line { get; init; }
    public required SKColor SkyTop { get; init; }
    public required SKColor Scrim { get; init; }

    /// <summary>The petals, leaves or snow in the air.</summary>
    public required IReadOnlyList<SKColor> Drift { get; init; }

    public required string HomePicture { get; init; }
    public required string PlayPicture { get; init; }
    public required string PlatePicture { get; init; }
    public required string EmblemPicture { get; init; }

    /// <summary>White, with the accent as lip and icon.</summary>
    public Glaze White => Tokens.Button.White with { Lip = Accent.Top, Text = AccentText };

    /// <summary>A pale tint of the accent.</summary>
    public Glaze Soft => Tokens.Button.White with
    {
        Top = AccentSoft.Mix(Tokens.Color.White, 0.15f),
        Bottom = AccentSoft,
        Lip = AccentSoft.Mix(Accent.Top, 0.33f),
        Text = AccentText,
    };
}
