/*
 * Asks for a rating from one to five stars and sends the player on according to the answer.
 * Enabling presets four stars, and each tap goes through Choose, which updates Rate and then tells
 * every Star whether it is lit. Submit reads Rate, starts either the store page or the feedback
 * form, reports the answer and hides the popup. The close button reports "later" instead.
 */
namespace Quorvanta.Game.Feedback;

/// <summary>The view "RateGame". Five stars lead to the store; whoever gives fewer is asked what could be better.</summary>
public sealed class RateUsPanel : Component
{
    private const int StarCount = 5;
    private const int DefaultRate = 4;
    private const float IntroHintStepDelay = 0.08f;

    private readonly List<Star> _stars = [];
    private IUiManager _uiManager = null!;
    private Text _verdict = null!;

    /// <summary>
    /// Setting it also rewrites the verdict, so 4 shows "FEEDBACK/RATE/VERDICT_4"; Build must have
    /// created the label by then. The stars do not follow by themselves: OnEnabled and Choose
    /// update them separately.
    /// </summary>
    public int Rate
    {
        get;
        private set
        {
            field = value;
            _verdict.Localize($"FEEDBACK/RATE/VERDICT_{value}");
        }
    }

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    protected override void Build()
    {
        Object.Get<UiPanel>().IgnoreDoubleClickWhenShowing();
        Panel panel = Object.AddPanel("FEEDBACK/RATE/TITLE");
        panel.CloseButton.Button.Clicked += () => Report("later", stars: 0);
        SceneObject column = panel.Content;
        column.Get<VerticalLayout>().Spacing = Tokens.Space.M;
        SceneObject picture = column.AddChild("Picture").Sized(520, 400);
        picture.AddHalo(280, Tokens.Color.Saffron);
        picture.AddLargePicture("rose-and-nightingale", 520, 400);
        column.AddParagraph("Request", "FEEDBACK/RATE/REQUEST");

        SceneObject row = column.AddRow("Stars", Star.Size, spacing: Tokens.Space.S);
        foreach (int rate in Enumerable.Range(1, StarCount))
            _stars.Add(row.AddTapArea($"Star {rate}", Outline.Pill, () => Choose(rate)).Sized(Star.Size).Body.Add<Star>());

        _verdict = column.AddLabel("Verdict", null, Tokens.Type.ButtonSmall, ThemeHandler.Season.AccentText);
        column.AddButton("Submit", "FEEDBACK/RATE/SUBMIT", ButtonLook.Primary, onTapped: Submit);
        Object.Add<UnloadViewOnDisable>();

        // The stars bounce only once the panel is shown: while it rises, nobody would see that.
        Object.Get<UiView>().When(DisplayableLayoutStateEnum.Shown, () =>
        {
            // The hints run from left to right: the first star starts at once, the fifth after 4 *
            // 0.08 = 0.32 seconds.
            foreach ((int index, Star star) in _stars.Index())
                star.PlayHint(index * IntroHintStepDelay);
        });
    }

    protected override void OnEnabled()
    {
        Rate = DefaultRate;
        // Indexes count from 0 and ratings from 1, so a rate of 4 lights indexes 0 to 3.
        foreach ((int index, Star star) in _stars.Index())
            star.Initialize(isOn: index < Rate);
    }

    private static void Report(string response, int stars)
    {
        ProductAnalytics.TrackRateUsResponded(response, stars);
        ProductAnalytics.TrackPopupResponded("home", "rateus", response);
    }

    // Not bound to this popup, which may be destroyed before the form has opened.
    private static async Task OpenFormAsync(IUiManager uiManager, int rate) =>
        (await uiManager.ShowPanel(ViewNames.Criticism, ShowOrder.OVERRIDE_CURRENT))?.Object.Find<FeedbackPanel>()?.SetRate(rate);

    private void Choose(int rate)
    {
        // One chime, however many stars light up at once.
        if (rate > Rate)
            Sound.Instance.Play(Sound.Others.Star);
        // Must follow the chime's comparison, which needs the previous rating.
        Rate = rate;
        foreach ((int index, Star star) in _stars.Index())
            star.Change(isOn: index < rate);
    }

    private void Submit()
    {
        // Neither task is awaited, so the report and the hiding below do not wait for the store or
        // the form to open.
        if (Rate >= StarCount)
            StorePage.OpenAsync(_uiManager, Utils.GetBuildType()).Forget();
        else
            OpenFormAsync(_uiManager, Rate).Forget();
        Report("rate", Rate);
        Object.Get<UiView>().Hide();
    }
}
