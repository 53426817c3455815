using Quorvanta.Game.Play;

namespace Quorvanta.Game.Options;

/// <summary>The view "SelectLanguage". It is also a newcomer's first question, so it needs no language to be understood.</summary>
public sealed class SelectLanguagePanel : Component
{
    private readonly List<LanguageElement> _languageElements = [];
    private IUiManager _uiManager = null!;
    private GameplaySession _session = null!;
    private Panel _panel = null!;

    public void Construct(IUiManager uiManager, GameplaySession session) => (_uiManager, _session) = (uiManager, session);

    protected override void Build()
    {
        _panel = Object.AddPanel(title: null);
        _panel.Title.Object.AddIcon(Icons.Language, 76, Tokens.Color.White);
        _panel.CloseButton.Button.ClearHandlers();
        _panel.CloseButton.Button.AddHandler(Close);

        foreach ((int index, LanguageModelConfig entry) in LanguageHandler.GetLanguageModels().Where(entry => entry.IsEnable).Index())
        {
            LanguageElement row = _panel.Content.AddChild(entry.Language).Add(new LanguageElement(entry, index));
            row.IsSelected = entry.Language == LanguageHandler.CurrentLanguage;
            row.OnSelected += Select;
            _languageElements.Add(row);
        }
    }

    private void Select(int index)
    {
        _panel.Card.Interactable = false;
        foreach ((int place, LanguageElement row) in _languageElements.Index())
            row.IsSelected = place == index;
        ChangeLanguageAsync(index).Forget();
    }

    // Not bound to the panel, which the restart destroys. The splash loads the levels and the configuration of the language.
    private async Task ChangeLanguageAsync(int index)
    {
        await Wait.NextFrame();
        Prefs.FirstAskLanguage = true;
        (_session.Controller as MainController)?.Leave("back_to_menu");
        await LanguageHandler.SetLanguage(index);
        _uiManager.HideCurrentContent();
        _uiManager.RestartUI();
    }

    /// <summary>A newcomer goes into the first level, and never in a language that is not offered.</summary>
    private void Close()
    {
        Prefs.FirstAskLanguage = true;
        if (Prefs.IsPlayedGame())
            Object.Get<UiView>().Hide();
        else if (_languageElements.Exists(row => row.IsSelected))
            _uiManager.LeaveFor(ViewNames.Main).Forget();
        else
            Select(0);
    }
}
