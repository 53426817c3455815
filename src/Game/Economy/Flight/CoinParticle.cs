namespace Quorvanta.Game.Economy.Flight;

/// <summary>A fixed handful of coins that swell around a point and dart to the counter, one after another.</summary>
internal sealed class CoinParticle : Component
{
    private const int MostCoins = 10;
    private const float CoinSize = 84;
    private const float TotalDelay = 1;
    private const float StartOffset = 100;

    private readonly List<SceneObject> _items = [];

    /// <summary>Ends with the last landing, or as a cancellation when the flight is cut short.</summary>
    /// <param name="onReceiveCoin">Told how many coins have landed, and how many fly.</param>
    public Task FlyAsync(int amount, Vector2? origin, Vector2 destination, Action<int, int> onReceiveCoin)
    {
        int total = Math.Min(amount, _items.Count);
        int landed = 0;
        Sequence flight = Tween.Sequence();
        for (int i = 0; i < total; i++)
        {
            SceneObject coin = _items[i];
            float delay = TotalDelay / total * i;
            coin.WorldPosition = (origin ?? Object.WorldCentre) + new Vector2(Scatter(), Scatter());
            coin.Scale = Vector2.Zero;
            coin.SetActive(true);
            flight.Insert(0, coin.ScaleTo(1, delay));
            flight.Insert(delay, coin.MoveWorldTo(destination, Tokens.Motion.CoinFly.Seconds, Ease.InBack).OnComplete(() =>
            {
                Sound.Instance.Play(Sound.Others.Correct);
                HapticController.CoinTick();
                coin.SetActive(false);
                onReceiveCoin(++landed, total);
            }));
        }

        Sound.Instance.Play(Sound.Others.Coin);
        return flight.BoundTo(WhileEnabled).AsTask();
    }

    protected override void Build()
    {
        for (int i = 0; i < MostCoins; i++)
        {
            SceneObject coin = Object.AddPicture("coin", CoinSize).Object;
            coin.Name = "Flying Coin";
            coin.SetActive(false);
            _items.Add(coin);
        }
    }

    protected override void OnDisabled() => _items.ForEach(coin => coin.SetActive(false));

    private static float Scatter() => (App.Current.Chance.NextSingle() * 2 - 1) * StartOffset;
}
