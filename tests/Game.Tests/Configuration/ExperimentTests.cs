using System.Text.Json.Nodes;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Configuration;

public sealed class ExperimentTests : ConfigurationRig
{
    private IEnumerable<string?> Reported =>
        Machine.CallsTo("Firebase").Where(call => call["name"] == "experiment_variant").Select(call => call["value"]);

    [Fact]
    public void A_player_keeps_a_variant_while_it_is_listed_and_is_never_offered_one_twice()
    {
        Assert.Equal(("Default", "Spring"), FetchWith(Variant("missed", percent: 0)));
        Assert.Equal(("Default", "Spring"), FetchWith(Variant("missed", percent: 100)));
        Assert.Equal(("Fall", "Fall"), FetchWith(Variant("Fall", percent: 100)));
        Assert.Equal(("Fall", "Fall"), FetchWith(Variant("Winter", percent: 100), Variant("Fall", percent: 0)));
        Assert.Equal(("Default", "Spring"), FetchWith());
        Assert.Equal(["default", "fall", "default"], Events("experiment_assigned").Select(assigned => assigned["experiment_variant"]));
    }

    [Fact]
    public void A_variant_without_a_name_is_not_taken_for_the_one_a_newcomer_already_has() =>
        Assert.Equal(("Default", "Spring"), FetchWith(Variant("", percent: 0)));

    [Fact]
    public void A_variant_has_one_name_in_analytics_from_the_run_that_draws_it_on()
    {
        Machine.RecordSdkCalls();
        Serve(DocumentWith(Variant("New Shop", percent: 100)));
        for (int run = 0; run < 2; run++)
        {
            int before = Reported.Count();
            Game.Restart();
            Game.AdvanceUntil(() => Reported.Count() > before);
        }

        Assert.Equal(["new_shop"], Reported.Distinct());
    }

    [Fact]
    public void Every_variant_gets_its_own_share()
    {
        List<Challenger> variants =
            [new() { ChallengerId = "a", PercentInWholeUsers = 10 }, new() { ChallengerId = "b", PercentInWholeUsers = 50 }];

        var picks = Enumerable.Range(0, 10_000)
            .CountBy(player => Experiments.PickAChallenger(variants, (player + 0.5f) / 100)?.ChallengerId ?? "")
            .ToDictionary();

        Assert.Equal(4000, picks[""]);
        Assert.InRange(picks["a"], 850, 1150);
    }

    private static JsonObject Variant(string id, int percent) => new()
    {
        ["ChallengerId"] = id,
        ["KeyToChallenge"] = "ThemeConfig",
        ["StringConfig"] = $$"""{"SpecialEvent": "{{id}}"}""",
        ["ActivationEvent"] = "session_start",
        ["PercentInWholeUsers"] = percent,
    };

    private static JsonObject DocumentWith(params JsonNode[] variants)
    {
        JsonObject document = Document(version: 1, hintPrice: 100);
        document["ZestrumAbTestingData"] = new JsonObject { ["Challengers"] = new JsonArray(variants) };
        return document;
    }

    private (string Assignment, string Theme) FetchWith(params JsonNode[] variants)
    {
        Serve(DocumentWith(variants));
        Assert.True(Fetch());
        return (Experiments.LastExperimentId, Config.ThemeConfig.SpecialEvent);
    }
}
