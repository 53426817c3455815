using System.Text.Json.Serialization;
using Quorvanta.Game.Economy.Catalogue;

namespace Quorvanta.Game.Configuration;

[JsonSourceGenerationOptions(GenerationMode = JsonSourceGenerationMode.Metadata)]
[JsonSerializable(typeof(AbTestingConfig))]
[JsonSerializable(typeof(AdsConfig))]
[JsonSerializable(typeof(BannersConfig))]
[JsonSerializable(typeof(DailyChallengeConfigModel))]
[JsonSerializable(typeof(DialogsConfig))]
[JsonSerializable(typeof(HapticConfig))]
[JsonSerializable(typeof(HomeSceneConfig))]
[JsonSerializable(typeof(InGameCurrenciesConfig))]
[JsonSerializable(typeof(LevelsInfoConfig))]
[JsonSerializable(typeof(MainGameConfigModel))]
[JsonSerializable(typeof(MediationConfig))]
[JsonSerializable(typeof(MonthlyChallengeConfigModel))]
[JsonSerializable(typeof(NetworkConfig))]
[JsonSerializable(typeof(NotificationsConfig))]
[JsonSerializable(typeof(PlayFabConfig))]
[JsonSerializable(typeof(RemoteConfigSetting))]
[JsonSerializable(typeof(RewardedHintConfig))]
[JsonSerializable(typeof(ShareConfig))]
[JsonSerializable(typeof(ShopDataModel))]
[JsonSerializable(typeof(ShopOccasionalBundlesModel))]
[JsonSerializable(typeof(ShopSegmentBundlesModel))]
[JsonSerializable(typeof(SpenderSegmentation))]
[JsonSerializable(typeof(StaticBundlesModel))]
[JsonSerializable(typeof(ThemeConfig))]
[JsonSerializable(typeof(UpdateConfig))]
[JsonSerializable(typeof(WeeklyLeaderboardConfig))]
internal sealed partial class ConfigJsonContext : JsonSerializerContext;
