using System.Text.Json.Nodes;
using Quorvanta.Game.Developer;
using Quorvanta.Game.Flow;
using Quorvanta.Headless;
using Quorvanta.Services.Configuration;

namespace Quorvanta.Game.Tests.LiveOps;

/// <summary>A player on the home screen, with the sample configuration.</summary>
internal static class HomeRig
{
    /// <summary>Has had every tutorial, and is about to play the level of this number.</summary>
    public static TestMachine AtLevel(int number, bool prompts = false, string language = "English") => new()
    {
        ShowsOptionalPrompts = prompts,
        Prepare = app =>
        {
            Prefs.Language = Prefs.CurrentLanguage = language;
            (Prefs.UnlockedLevel, Prefs.FirstAskLanguage) = (number - 1, true);
            Prefs.SetPlayedGame();
            Prefs.CurrentLanguage = "";
            foreach (FlowItemConfig flow in FlowAssets.ReadFlows(app.Assets).Where(flow => flow.Requirement == RequirementType.Required))
                PlayerPrefsUtility.SetDate(flow.Id, app.Clock.GetUtcNow().Date);
        },
    };

    public static void Configure(this TestMachine machine, Action<JsonNode> change)
    {
        ConfigurationEndpoint server = machine.Services.Endpoint<ConfigurationEndpoint>();
        JsonNode document = JsonNode.Parse(server.Document)!;
        change(document);
        server.Document = document.ToJsonString();
    }

    extension(HeadlessGame game)
    {
        /// <summary>The name of the panel on top once the screen is at rest, or "".</summary>
        public string Prompt()
        {
            game.Advance(1);
            return game.Get<IUiManager>().CurrentPanelView?.ViewName ?? "";
        }

        /// <summary>Enters the home screen anew, and answers its prompt.</summary>
        public string VisitHome()
        {
            game.Await(game.Get<IUiManager>().ShowMain(ViewNames.Home));
            return game.Prompt();
        }

        public void Open(Func<UiTester, Task> action)
        {
            game.Await(action(new UiTester(game.Get<IUiManager>())));
            game.Advance(0.6);
        }

        /// <summary>Each event of this name, as the values of these properties.</summary>
        public string[] Reported(string name, params string[] properties) =>
        [
            .. game.Events.Where(sent => sent.Name == name)
                .Select(sent => string.Join(' ', properties.Select(key => sent.Properties.GetValueOrDefault(key))).Trim()),
        ];

        public bool Toasts(LocalizeKey alert) => game.Shows(LocalizationUtils.GetLocalizedString(alert));
    }
}
