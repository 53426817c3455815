namespace Quorvanta.Game.LiveOps;

/// <summary>A bundle of the configuration on the home screen. Its contents, price and end are those of <see cref="SourceModel"/>.</summary>
public sealed record BundleLiveOpsModel : LiveOpsModel
{
    public BundleLiveOpsModel(ShopBundleItemModel offer)
        : base(offer.Uuid, ViewNames.BundlePopup, LiveOpsType.Bundle)
    {
        SourceModel = offer;
        (LiveOpsId, LevelIndex, RightAlign) = (offer.Id, offer.Level, true);
        (IconTitleKey, IconImageKey) = (offer.Popup?.Title, offer.Popup?.Icon);
        AutoPopup = offer is ShopWelcomeBackModel ? "TwoTime" : offer.Popup?.AutoPopup;
    }

    public ShopBundleItemModel SourceModel { get; }

    /// <summary>Null for an offer without an end.</summary>
    public DateTime? ExpireAt => SourceModel.HasExpireDate ? SourceModel.ExpireAt : null;
}
