/*
 * Keeps the extra words of main levels in Prefs and shows the running counter on the star. The
 * words are stored per language and level, while the counter runs on across levels until
 * ExtraWordPanel takes a target off it. Storing happens as soon as a word is found, but the count
 * on the star changes only when the word lands. ShowState sets the look at once, and UpdateUi
 * animates it.
 */
namespace Quorvanta.Game.Play.Extras;

/// <summary>The extra words of main levels. They fill a counter across levels, and the star turns golden when it pays.</summary>
public sealed class MainExtraWord(FaceButton star) : BaseExtraWord(star)
{
    private SceneObject _icon = null!;
    private Text _count = null!;
    private Particles _sparks = null!;

    private static bool IsFull => Prefs.ExtraProgress >= Prefs.ExtraTarget;

    public override void OnClaimed() => ShowState();

    protected override IEnumerable<string> LoadExtraWords() => Prefs.GetExtraWords(LanguageHandler.CurrentLanguage, GameState.CurrentLevel);

    protected override void StoreNewExtraWord()
    {
        Prefs.SetExtraWords(ExtraWords, LanguageHandler.CurrentLanguage, GameState.CurrentLevel);
        Prefs.ExtraProgress++;
        Prefs.TotalExtraAdded++;
    }

    protected override void UpdateUi()
    {
        ShowCount();
        _sparks.Play();
        // Two words may land close together. The earlier motion is finished first, so that the new
        // one doesn't start from a half-turned icon or a half-grown button.
        Tween.KillAll(this, complete: true);
        SceneObject button = Star.Object;
        Sequence motion = Tween.Sequence();
        // The larger bounce is for the moment the star turns golden; words landing on a golden
        // star get the small one.
        if (IsFull && Star.Look != ButtonLook.Primary)
        {
            motion.Append(button.ScaleTo(1.28f, 0.16f, Ease.OutBackBy(1.3f))).Join(_icon.RotateBy(360, 0.4f, Ease.OutCubic))
                .AppendCallback(() => Star.Look = ButtonLook.Primary).Append(button.ScaleTo(1.08f, 0.12f));
        }
        else
        {
            motion.Append(_icon.RotateBy(360, 0.42f, Ease.OutCubic)).Join(button.ScaleTo(1.08f, 0.2f));
        }

        motion.Append(button.ScaleTo(1, 0.18f, Ease.InOutSine)).WithTarget(this).OnComplete(() => _icon.Rotation = 0);
    }

    protected override void Build()
    {
        base.Build();
        _icon = Star.Body.Children.First(child => child.Name == "Icon");
        _count = Star.Body.AddPill("Count").Label;
        // Keeps the count before the target, as in "3/5", in right-to-left languages too.
        _count.Direction = TextDirection.LeftToRight;
        _sparks = Star.Object.AddChild("Sparks").Add(new Particles(Sparks.Twinkle));
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowState();
    }

    private void ShowState()
    {
        // A landing motion still running could change the star after this, so it is finished
        // first.
        Tween.KillAll(this, complete: true);
        Star.Look = IsFull ? ButtonLook.Primary : ButtonLook.White;
        ShowCount();
    }

    private void ShowCount() => _count.Value = $"{LocalizationUtils.AddDividerToNumber(Prefs.ExtraProgress)}/{Prefs.ExtraTarget}";
}
