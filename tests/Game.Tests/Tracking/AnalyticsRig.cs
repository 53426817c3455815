/*
 * Starts analytics with its consent flow in a headless game, and converts between event properties
 * and the compact "key=value" text in which the tests of this namespace write their expectations.
 */
using Quorvanta.Game.Privacy;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Tracking;

internal static class AnalyticsRig
{
    extension(HeadlessGame game)
    {
        /// <summary>Analytics alone, on an empty stage, as the settings describe it. Its consent comes within three frames.</summary>
        public void StartAnalytics(AppMetricaActivationCoordinator? appMetrica = null)
        {
            SceneObject holder = game.App.Stage.Window.AddChild("Analytics");
            // HomeQuestions is handed over as a getter, so it is looked up when the service asks
            // and need not exist on the empty stage yet.
            var consent = new ConsentManager(new LocalConsentService(game.Get<HomeQuestions>), holder.Add<TrackingAuthorizationService>())
            {
                AskOnStart = true,
            };
            AnalyticsBootstrap.AutoBootstrap(holder, holder.Add(consent), appMetrica ?? new(App.Shared<TrackingSdks>().AppMetrica));
        }

        // Evaluated anew at each enumeration, so it also shows lines logged after it was first
        // read.
        public IEnumerable<string> Warnings =>
            game.App.Console.Lines.Where(line => line.Level == ConsoleLevel.Warning).Select(line => line.Text);
    }

    /// <summary>"level_id=fa_1 amount=3", with numbers as numbers.</summary>
    public static OrderedDictionary<string, object> Properties(string pairs) => new(
        pairs.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(pair => pair.Split('=')).Select(pair => KeyValuePair.Create(
            pair[0], long.TryParse(pair[1], out long whole) ? whole : double.TryParse(pair[1], out double real) ? real : (object)pair[1])));

    /// <summary>
    /// Keeps the order of the source, so a comparison with the result also checks the order.
    /// </summary>
    public static string Describe<T>(IEnumerable<KeyValuePair<string, T>> properties) =>
        string.Join(' ', properties.Select(property => $"{property.Key}={property.Value}"));
}
