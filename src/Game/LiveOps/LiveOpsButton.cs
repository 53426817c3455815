/*
 * Shows one LiveOpsModel as a tappable tile and opens the panel it names. Build creates the parts;
 * Initialize fills them from the model and ends in FitPlate, which sizes the plate and the whole
 * object to the text. OnEnabled pops the tile in. A tap runs Open, which reads the model that
 * Initialize stored, so Construct and Initialize must both have run before the first tap.
 */
namespace Quorvanta.Game.LiveOps;

/// <summary>A live offer on the home screen: its picture on a tile, and under it its name and the time it has left.</summary>
public sealed class LiveOpsButton : Component
{
    public const float Width = 208;

    private const float TileSize = 132;
    private const float PlateTop = TileSize - 10;
    private const float LineHeight = 36;
    private const float PlatePadding = 8;

    private IUiManager _uiManager = null!;
    private LiveOpsModel _liveOpsModel = null!;
    private SceneObject _entrance = null!;
    private SceneObject _plate = null!;
    private Image _icon = null!;
    private Text _title = null!;
    private CountdownTimer _timer = null!;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    /// <summary>
    /// Can be called again with another model: it switches the object back on, which the timer
    /// switches off when it runs out.
    /// </summary>
    public void Initialize(LiveOpsModel liveOpsModel)
    {
        _liveOpsModel = liveOpsModel;
        Object.SetActive(true);
        _title.LocalizeConfigured(liveOpsModel.IconTitleKey, liveOpsModel.GeneralTitleKey);
        _icon.Picture = LocalizationUtils.GetLocalizedSprite(liveOpsModel.IconImageKey ?? "") ?? App.Current.Assets.Picture("coin");

        // A model that is no bundle gives null here, which hides the timer. FitPlate reads that
        // state, so it has to run last.
        DateTime? expireAt = (liveOpsModel as BundleLiveOpsModel)?.ExpireAt;
        _timer.Object.SetActive(expireAt is not null);
        if (expireAt is { } end)
            _timer.StartCountdownWithDayFormat(end);
        FitPlate();
    }

    protected override void Build()
    {
        // The column's layout places this object in every frame, so the entrance animates a child instead.
        _entrance = Object.Sized(Width).AddChild("Entrance").Stretch();
        SceneObject body = _entrance.AddTapArea("Open", Outline.Rounded(Tokens.Radius.Field), Open).Stretch().Body;
        body.AddPainted("Tile", new Face(ButtonLook.White.ToGlaze(), Outline.Scalloped) { Shadow = Tokens.Shadow.Cell })
            .Sized(TileSize).Docked(Anchor.Top);
        _icon = body.AddChild("Icon").Sized(TileSize * 0.82f).At(Anchor.Top, 0, TileSize * 0.46f).Add(new Image { BakesAhead = true });

        _plate = body.AddPainted("Plate", Face.Card(radius: 24) with { Lip = 4, Shadow = Tokens.Shadow.Cell }).Object
            .Pivoted(Anchor.Top).At(Anchor.Top, 0, PlateTop);
        TypeStyle style = Tokens.Type.Small with { LineHeight = 1.15f };
        _title = _plate.AddLabel("Title", null, style).Docked(Anchor.Top, 0, PlatePadding);
        _title.Wrap = true;
        Text time = _plate.AddLabel("Timer", null, style, Tokens.Color.TimerCritical)
            .Sized(Width - Tokens.Space.S, LineHeight).Docked(Anchor.Bottom, 0, -PlatePadding);
        _timer = time.Object.Add(new CountdownTimer { TimerText = time, OnTimerFinished = () => Object.SetActive(false) });
    }

    protected override void OnEnabled()
    {
        // Zero scale keeps the tile out of sight during the delay, which grows with its place in
        // the row: sibling 3 waits 0.25 s plus six stagger steps.
        _entrance.Scale = Vector2.Zero;
        _entrance.ScaleTo(1, Tokens.Motion.PanelIn.Seconds, Tokens.Motion.CellPop.Ease)
            .Delayed(0.25f + 2 * Object.SiblingIndex * Tokens.Motion.StaggerSeconds).BoundTo(WhileEnabled);
    }

    private void FitPlate()
    {
        // The width comes first, because the height of wrapped text depends on it.
        _title.Object.Width = Width - Tokens.Space.S;
        _title.Object.Height = MathF.Max(LineHeight, _title.PreferredHeight);
        bool hasTimer = _timer.Object.ActiveSelf;
        // With a one-line title and a timer the plate is 36 + 36 + 2 * 8 = 88 high, and the object
        // 122 + 88 = 210. Without a timer the plate is 52 high and as wide as its title needs,
        // from 132 to 208.
        _plate.Sized(
            hasTimer ? Width : Math.Clamp(_title.PreferredWidth + Tokens.Space.L, TileSize, Width),
            _title.Object.Height + (hasTimer ? LineHeight : 0) + 2 * PlatePadding);
        Object.Height = PlateTop + _plate.Height;
    }

    private void Open() => RunWhileEnabled(async disabled =>
    {
        // Kept in a local, so that an Initialize during the awaits cannot mix two models.
        LiveOpsModel liveOps = _liveOpsModel;
        if (liveOps.LiveOpsType == LiveOpsType.Bundle)
        {
            if ((await _uiManager.GetView(liveOps.PanelName))?.Object.Find<LiveOpsBundlePopup>() is not { } popup)
            {
                MyDebug.LogError($"LiveOps popup '{liveOps.PanelName}' could not be loaded.");
                return;
            }

            await popup.Initialize(liveOps);
            // Filling the popup takes time; if the button was disabled meanwhile, nothing may open
            // any more.
            disabled.ThrowIfCancellationRequested();
        }

        await _uiManager.ShowPanel(liveOps.PanelName, ShowOrder.OVERRIDE_CURRENT);
    });
}
