/*
 * Groups the image texts of one banner; each is empty until set.
 */
namespace Quorvanta.Core.Configuration;

public sealed record BannerImagesConfig
{
    public string Main { get; set; } = "";
    public string BackGround { get; set; } = "";
    public string Title { get; set; } = "";
    public string AdPkgName { get; set; } = "";
}
