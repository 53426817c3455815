/*
 * Nudges the player by two routes that meet in ShowHint: ManageHintForUser counts misses, and
 * Update measures idle time. A click passes the request to the word region and sets both counts
 * back, so a player who has just asked for a hint isn't nudged at once. The button is registered
 * with the session only while it is enabled.
 */
namespace Quorvanta.Game.Play.Hints;

/// <summary>The hint button. It shows the free hints left or the price, and nudges a player who is stuck.</summary>
public sealed class HintBtn : NotificationButton
{
    private const float IdleSeconds = 25;
    private const int MissesBeforeNudge = 2;

    /// <summary>From the end of a click to the next press. A double click by a slip is quicker, a player in a hurry is not.</summary>
    private const float SlipSeconds = 0.2f;

    private IUiManager _uiManager = null!;
    private GameplaySession _session = null!;
    private Chip _price = null!;
    private SceneObject _glow = null!;
    /// <summary>
    /// Runs from 0 to 2. The first two misses raise it, and the third nudges and sets it back to 0.
    /// </summary>
    private int _strikeInWrongGuess;
    private float _timer;

    /// <summary>The next miss will nudge.</summary>
    public bool IsTimeToShowHint => _strikeInWrongGuess >= MissesBeforeNudge;

    public void Construct(IUiManager uiManager, GameplaySession session) => (_uiManager, _session) = (uiManager, session);

    public override void OnButtonClick()
    {
        // Without a controller the left side is null, which also differs from false, so the click
        // is ignored then too.
        if (_session.Controller?.IsGameFreezing() != false)
            return;
        App.Current.Input.IgnoreRepeatedClick(SlipSeconds);
        base.OnButtonClick();
        _session.BaseWordRegion?.HintClick();
        ResetHintStrike();
        ResetHintTimer();
    }

    public void UpdateFreeRewardHint()
    {
        int free = Prefs.FreeRewardHint;
        _price.Picture.Object.SetActive(free <= 0);
        if (free > 0)
        {
            ShowNotification(free.ToString());
            _price.Label.Localize(LocalizeStringKey.Common.Free);
        }
        else
        {
            HideNotification();
            _price.Label.Localize(LocalizeStringKey.Common.CoinDisplay, RemoteConfigController.Instance.InGameCurrencies.HintPrice);
        }
    }

    /// <summary>Counts a miss.</summary>
    public void ManageHintForUser()
    {
        // Even a miss that is only counted shows that the player is active, so the idle wait
        // starts over.
        ResetHintTimer();
        if (!IsTimeToShowHint)
        {
            _strikeInWrongGuess++;
            return;
        }

        ResetHintStrike();
        ShowHint();
    }

    public void ResetHintTimer() => _timer = 0;

    public void ResetHintStrike() => _strikeInWrongGuess = 0;

    protected override void Build()
    {
        base.Build();
        _price = Object.Get<FaceButton>().Body.AddPill("Price", "coin");
        _glow = Object.AddHalo(Object.Width, Tokens.Color.GoldRing).Object;
        _glow.SiblingIndex = 0;
        _glow.Alpha = 0;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        _session.Register(this);
        ResetHintStrike();
        ResetHintTimer();
        UpdateFreeRewardHint();
    }

    protected override void Update()
    {
        // The time is added only when no panel is showing, because the first test ends the
        // condition. An open panel thus pauses the wait without resetting it.
        if (_uiManager.IsPanelShowing || (_timer += App.Current.Time.Delta) <= IdleSeconds)
            return;
        ResetHintTimer();
        ShowHint();
    }

    protected override void OnDisabled()
    {
        _session.Unregister(this);
        Tween.KillAll(this, complete: true);
    }

    private void ShowHint()
    {
        Sound.Instance.Play(Sound.Others.Help);
        // Must come before the position is read. Completing a running nudge puts the button back
        // at rest; otherwise a position in mid-move would be taken for home, and the button would
        // drift by up to 52 units.
        Tween.KillAll(this, complete: true);
        float restingY = Object.Position.Y;
        // The steps take 0.2 + 0.26 + 0.08 + 0.22 = 0.76 seconds. The last one restores height,
        // scale and glow, which the next nudge relies on, and the target set at the end is what
        // lets KillAll find the sequence.
        Tween.Sequence()
            .Append(Object.MoveYTo(restingY - 52, 0.2f, Ease.OutSine)).Join(Object.ScaleTo(1.16f, 0.2f, Ease.OutBackBy(1.2f)))
            .Join(_glow.FadeTo(1, 0.18f))
            .Append(Object.ShakeRotation(10, 0.26f, vibrato: 10, randomness: 45))
            .Join(Object.PunchScale(0.14f, 0.26f, vibrato: 4, elasticity: 0.35f))
            .AppendInterval(0.08f)
            .Append(Object.MoveYTo(restingY, 0.22f, Ease.InOutSine)).Join(Object.ScaleTo(1, 0.22f, Ease.InOutSine))
            .Join(_glow.FadeTo(0, 0.22f))
            .WithTarget(this);
    }
}
