namespace Quorvanta.Game.Play;

/// <summary>Writes the level's number into the band on its object.</summary>
public sealed class LevelContentController : Component
{
    protected override void OnEnabled() => Object.Get<Band>().Label.Localize(
        LocalizeStringKey.Common.StartLevelButton, LocalizationUtils.LevelName(GameState.CurrentLevel));
}
