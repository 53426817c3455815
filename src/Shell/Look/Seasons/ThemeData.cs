namespace Quorvanta.Shell.Look;

/// <summary>What a season brings to the home screen.</summary>
public sealed record ThemeData(ThemeType ThemeType)
{
    /// <summary>A name in content/pictures.</summary>
    public string HomeBackground => Tokens.Of(ThemeType).HomePicture;
}
