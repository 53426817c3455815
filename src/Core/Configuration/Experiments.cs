/*
 * Lays one variant's section over the saved configuration and remembers in the store which variant
 * that was. InitializeAbTesting has to run first, with a server document: it reads the variants,
 * then either applies the held one again or strikes off those already seen.
 * ActivateAbTestingExperiment draws among the variants that wait for its event, and Assign hands
 * the altered document to the RemoteConfigController.
 */
using System.Text.Json.Nodes;

namespace Quorvanta.Core.Configuration;

/// <summary>A/B tests. A player is offered each variant once, gets at most one, and keeps it for as long as the server lists it.</summary>
public sealed class Experiments(RemoteConfigController store)
{
    internal const string AssignmentKey = "zestrum_ab_testing_last_experiment";

    private const string SeenKey = "zestrum_ab_testing_seen_challengers";
    private const string DocumentKey = "ZestrumAbTestingData";
    private const string ExperimentId = "zestrum_ab_testing";
    private const string NoVariant = "Default";
    private const string SessionStart = "session_start";

    private List<Challenger>? _challengers;
    /// <summary>
    /// True only while unseen variants are on offer; an assignment closes it until another document
    /// brings new ones.
    /// </summary>
    private bool _canAcceptChallengers;

    /// <summary>The player's variant; empty before any experiment.</summary>
    public static string LastExperimentId => App.Current.Store.Plain.GetString(AssignmentKey);

    private static string[] SeenChallengers => App.Current.Store.Encrypted.GetStringArray(SeenKey);

    /// <summary>Offers the variants that wait for this event.</summary>
    public void ActivateAbTestingExperiment(string activationEvent)
    {
        if (_challengers is null)
        {
            MyDebug.Info("ZESTRUM ====> a/b testing is not yet initialized");
            return;
        }

        if (!_canAcceptChallengers)
            return;

        List<Challenger> candidates = _challengers.FindAll(challenger => challenger.ActivationEvent == activationEvent);
        if (PickAChallenger(candidates, percentile: App.Current.Chance.NextSingle() * 100) is { } picked)
            Assign(picked);
        else
            SetLastExperimentId(NoVariant);

        // Losing variants are recorded along with the picked one, and InitializeAbTesting strikes
        // them off when the next document comes in.
        if (candidates.Count > 0)
            App.Current.Store.Encrypted.SetStringArray(SeenKey, [.. SeenChallengers.Union(candidates.Select(seen => seen.ChallengerId))]);
    }

    /// <summary>Lays the variants' shares end to end and answers the one that the percentile falls into.</summary>
    internal static Challenger? PickAChallenger(List<Challenger> candidates, float percentile)
    {
        // Shuffled, so that shares adding up to more than 100 do not favour the first in the list.
        candidates.Shuffle();
        float total = 0;
        // The running total grows inside the predicate, which works because Find goes in order and
        // stops at the first match. With shares of 20 and 30 in that order, 15 picks the first, 45
        // the second, and 70 none, which the caller records as Default.
        return candidates.Find(candidate => (total += (float)candidate.PercentInWholeUsers) >= percentile);
    }

    /// <summary>For a document fresh from the server, after it was applied.</summary>
    internal void InitializeAbTesting(JsonObject document)
    {
        if (document[DocumentKey] is not JsonObject data || data[nameof(AbTestingConfig.Challengers)] is null)
            return;

        // Closed before the read, which throws on a value of the wrong kind; the earlier variants
        // are then no longer offered.
        _canAcceptChallengers = false;
        _challengers = ((AbTestingConfig)ConfigJson.Read(data, typeof(AbTestingConfig))!).Challengers;
        IEnumerable<string> sections = ConfigSection.All.Select(section => section.Key);
        foreach (string key in _challengers.Select(challenger => challenger.KeyToChallenge).Except(sections))
            MyDebug.LogWarning($"RemoteConfig:{DocumentKey}: the section {key} is unknown");

        // Has to come before the seen ones are removed, since the held variant is normally among
        // them. It is assigned again because the fresh document does not carry its section.
        if (LastExperimentId is { Length: > 0 } last && _challengers.Find(challenger => challenger.ChallengerId == last) is { } kept)
        {
            Assign(kept);
            return;
        }

        string[] seen = SeenChallengers;
        _challengers.RemoveAll(challenger => seen.Contains(challenger.ChallengerId));
        _canAcceptChallengers = _challengers.Count > 0;
        if (!_canAcceptChallengers)
            SetLastExperimentId(NoVariant);
        else if (_challengers.Exists(challenger => challenger.ActivationEvent == SessionStart))
            ActivateAbTestingExperiment(SessionStart);
    }

    private static void SetLastExperimentId(string id)
    {
        // The comparison must precede the write below, as LastExperimentId reads the same key.
        // Only a changed id is tracked as an assignment.
        if (id == LastExperimentId)
            RevenueAnalytics.SetActiveExperiment(ExperimentId, id);
        else
            RevenueAnalytics.TrackExperimentAssigned(ExperimentId, id);

        MyDebug.Info($"ZESTRUM ====> Current experiment changed to {id}");
        MyDebug.Info($"ZestrumABTest:RemoteConfig:{id}");
        App.Current.Store.Plain.SetString(AssignmentKey, id);
    }

    private void Assign(Challenger challenger)
    {
        // Text that is not JSON, in the saved document or the variant, throws before the id is
        // stored or the offers are closed.
        JsonNode document = JsonNode.Parse(Prefs.SavedRemoteConfigData)!;
        document[challenger.KeyToChallenge] = JsonNode.Parse(challenger.StringConfig);
        ConfigSection.ReportUnknownEntries(document.AsObject());
        store.HandleCustomRemoteConfigData(document.ToJsonString(), invokeCallbacks: true);
        SetLastExperimentId(challenger.ChallengerId);
        _canAcceptChallengers = false;
    }
}
