using SkiaSharp;

namespace Quorvanta.Shell.Look;

public static class Pictures
{
    extension(Image image)
    {
        /// <summary>A small picture of content/pictures, or none.</summary>
        public Image Show(string? picture)
        {
            image.Picture = picture is null ? null : App.Current.Assets.Picture(picture);
            image.FlipsWithDirection = false;
            return image;
        }

        /// <summary>Without a tint it keeps the one it has.</summary>
        public Image Show(Icon? icon, SKColor? tint = null)
        {
            image.Show(icon is null ? null : "icons/" + icon.Value.Name);
            image.FlipsWithDirection = icon is { IsMirrored: true };
            image.Tint = tint ?? image.Tint;
            return image;
        }
    }
}
