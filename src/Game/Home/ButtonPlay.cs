/*
 * Keeps a level number, its label and a difficulty badge in step on one button. SetLevelText works
 * them out whenever the button is enabled or the language changes, and a click opens the level
 * found then. Construct has to come before the first click, and the same object must carry a
 * FaceButton.
 */
namespace Quorvanta.Game.Home;

/// <summary>Names the level that the player is at on its <see cref="FaceButton"/>, and opens it.</summary>
public sealed class ButtonPlay : MyButton
{
    private IUiManager _uiManager = null!;
    /// <summary>
    /// Written by SetLevelText alone, so a click opens the level that the label names, even if
    /// Prefs has changed since.
    /// </summary>
    private int _level;

    public Text? DifficultyText { get; init; }

    public SceneObject? HardDifficultyTheme { get; init; }

    public SceneObject? VeryHardDifficultyTheme { get; init; }

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    public override void OnButtonClick()
    {
        base.OnButtonClick();
        GameState.CurrentLevel = _level;
        // HomeController sets this to None at each visit, so every click has to set it again.
        GameState.CurrentLevelsType = GameState.LevelsType.Normal;
        _uiManager.OpenAsync(ViewNames.Main).Forget();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        LanguageHandler.OnChangeLanguage += SetLevelText;
        // Catches up with a language or level that changed while the button was disabled and not
        // listening.
        SetLevelText();
    }

    protected override void OnDisabled() => LanguageHandler.OnChangeLanguage -= SetLevelText;

    /// <summary>
    /// A last played level of 57 with a last level of 49 gives 49; a last level of -1 gives 0.
    /// </summary>
    private void SetLevelText()
    {
        // While a language's packs are loading there is no last level.
        _level = Math.Max(0, Math.Min(Prefs.LastPlayedLevel, LevelsManager.Instance.GetLastLevelNumber()));
        Object.Get<FaceButton>().Label.Localize(LocalizeStringKey.Common.StartLevelButton, LocalizationUtils.LevelName(_level));
        ShowDifficulty(LevelsManager.GetDifficultyOfLevel(_level));
    }

    private void ShowDifficulty(Difficulty difficulty)
    {
        // Null means no badge: Undefined and Normal hide the text, while a value not listed here
        // is named SuperHard.
        LocalizeKey? name = difficulty switch
        {
            Difficulty.Undefined or Difficulty.Normal => default(LocalizeKey?),
            Difficulty.Hard => LocalizeStringKey.Common.Hard,
            Difficulty.VeryHard => LocalizeStringKey.Common.VeryHard,
            _ => LocalizeStringKey.Common.SuperHard,
        };
        DifficultyText?.Object.SetActive(name is not null);
        if (name is { } key)
            DifficultyText?.Localize(key);
        HardDifficultyTheme?.SetActive(difficulty == Difficulty.Hard);
        VeryHardDifficultyTheme?.SetActive(difficulty == Difficulty.VeryHard);
    }
}
