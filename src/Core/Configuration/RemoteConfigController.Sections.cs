namespace Quorvanta.Core.Configuration;

// Applying a document replaces the models: take a section at the moment of use, do not keep it.
public sealed partial class RemoteConfigController
{
    private readonly Dictionary<Type, object?> _models = [];

    /// <summary>Like <see cref="UpdateConfig"/> and <see cref="ShopConfig"/>, null only while the configuration is not ready.</summary>
    public HomeSceneConfig? HomeConfig => Held<HomeSceneConfig>();

    public UpdateConfig? UpdateConfig => Held<UpdateConfig>();
    public ShopDataModel? ShopConfig => Held<ShopDataModel>();

    public AdsConfig AdsConfig => Section<AdsConfig>();
    public BannersConfig Banners => Section<BannersConfig>();
    public DialogsConfig Dialogs => Section<DialogsConfig>();
    public InGameCurrenciesConfig InGameCurrencies => Section<InGameCurrenciesConfig>();
    public DailyChallengeConfigModel DailyChallengeConfig => Section<DailyChallengeConfigModel>();
    public MonthlyChallengeConfigModel MonthlyChallengeConfig => Section<MonthlyChallengeConfigModel>();
    public MainGameConfigModel MainGameConfig => Section<MainGameConfigModel>();
    public NotificationsConfig Notifications => Section<NotificationsConfig>();
    public StaticBundlesModel StaticBundles => Section<StaticBundlesModel>();
    public ShopOccasionalBundlesModel OccasionalBundles => Section<ShopOccasionalBundlesModel>();
    public ShopSegmentBundlesModel SegmentBundles => Section<ShopSegmentBundlesModel>();
    public ShareConfig ShareConfig => Section<ShareConfig>();
    public ThemeConfig ThemeConfig => Section<ThemeConfig>();
    public LevelsInfoConfig LevelsInfoConfig => Section<LevelsInfoConfig>();
    public PlayFabConfig PlayFabConfig => Section<PlayFabConfig>();
    public RemoteConfigSetting ForcedRemoteConfigSetting => Section<RemoteConfigSetting>();
    public WeeklyLeaderboardConfig WeeklyLeaderboardConfig => Section<WeeklyLeaderboardConfig>();
    public RewardedHintConfig RewardedHintConfig => Section<RewardedHintConfig>();
    public MediationConfig MediationConfig => Section<MediationConfig>();
    public NetworkConfig NetworkConfig => Section<NetworkConfig>();
    public HapticConfig HapticConfig => Section<HapticConfig>();
    public SpenderSegmentation SpenderSegmentationConfig => Section<SpenderSegmentation>();

    private T? Held<T>() where T : class => (T?)_models.GetValueOrDefault(typeof(T));

    private T Section<T>() where T : class, new() => Held<T>() ?? new T();
}
