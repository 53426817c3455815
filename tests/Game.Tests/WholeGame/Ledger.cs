using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.WholeGame;

/// <summary>The game's own reports of coins and errors, over all its runs.</summary>
internal sealed class Ledger(HeadlessGame game)
{
    private readonly List<AnalyticsEvent> _events = [];
    private readonly List<string> _errors = [];

    public IEnumerable<AnalyticsEvent> Events => _events.Concat(game.Events);

    public IEnumerable<string> Errors => _errors.Concat(game.Errors);

    /// <summary>Every grant, and every spend as a negative amount.</summary>
    public IEnumerable<(string Item, int Coins)> Entries =>
        from sent in Events
        where sent.Name is AnalyticsEventNames.EconomySource or AnalyticsEventNames.EconomySink
        select ($"{sent.Properties["item_type"]} {sent.Properties["item_id"]}",
            Convert.ToInt32(sent.Properties["amount"]) * (sent.Name == AnalyticsEventNames.EconomySink ? -1 : 1));

    public int Sum => Entries.Sum(entry => entry.Coins);

    /// <summary>Starts the next run; one that has not quit is killed.</summary>
    public void Restart()
    {
        _events.AddRange(game.Events);
        _errors.AddRange(game.Errors);
        game.Restart(kill: true);
    }
}
