/*
 * Shows the counter's progress and the words of the level in play, and pays out a full counter.
 * Each enabling reads Prefs and the session afresh through ShowProgress and ShowWords. Claim moves
 * the counter on in Prefs, tells the star, and then either hides the panel or shows the next
 * claim.
 */
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Play.Extras;

/// <summary>The view "ExtraWord": how far the counter has come, this level's extra words, and the coins once it is full.</summary>
public sealed class ExtraWordPanel : Component
{
    /// <summary>
    /// Claim compares the finished target with this one to know when to raise it to LaterTarget.
    /// </summary>
    private const int FirstTarget = 5;
    private const int LaterTarget = 10;
    private const int MostRowsShown = 4;

    private static readonly Vector2 EntrySize = new(390, 92);
    private static readonly Vector2 EntryGap = new(20, 18);

    private ICoinGrantFlow _coinGrantFlow = null!;
    private GameplaySession _session = null!;
    private Text _rule = null!;
    private ProgressBar _progress = null!;
    private Text _progressText = null!;
    private ScrollView _list = null!;
    private FaceButton _claim = null!;

    public void Construct(ICoinGrantFlow coinGrantFlow, GameplaySession session) => (_coinGrantFlow, _session) = (coinGrantFlow, session);

    protected override void Build()
    {
        SceneObject column = Object.AddPanel("GAMEPLAY/EXTRA/TITLE").Content;
        SceneObject star = column.AddChild("Star").Sized(170);
        star.AddHalo(190, Tokens.Color.Saffron);
        star.AddPicture("star-full", 180);
        _rule = column.AddParagraph("Rule", null);
        _progress = column.AddProgressBar("Progress", 620, ButtonLook.Primary).Sized(620, 56);
        _progressText = _progress.Object.AddLabel("Count", null, Tokens.Type.Number with { Size = Tokens.Type.Body.Size }).Stretch();

        _list = column.AddChild("Words").Sized(2 * EntrySize.X + EntryGap.X).Add<ScrollView>();
        _list.Content.Add(new GridLayout { CellSize = EntrySize, Spacing = EntryGap, Columns = 2, FitsHeight = true });
        _claim = column.AddButton("Claim", null, ButtonLook.Primary, onTapped: Claim);
        _claim.Picture = "coin";
        CoinCounter.AddTo(Object).Object.Add<FadeUiAnimation>();
    }

    protected override void OnEnabled()
    {
        ShowProgress();
        ShowWords();
    }

    private void ShowProgress()
    {
        (int current, int target) = (Prefs.ExtraProgress, Prefs.ExtraTarget);
        _rule.Localize("GAMEPLAY/EXTRA/RULE", target);
        // Without the cast this would be a whole-number division, giving 0 until the counter is
        // full.
        _progress.Value = (float)current / target;
        _progressText.Localize(LocalizeStringKey.Common.ProgressFormat, current, target);
        _claim.Label.Localize("GAMEPLAY/EXTRA/CLAIM", target);
        _claim.Object.SetActive(current >= target);
    }

    private void ShowWords()
    {
        _list.Content.DestroyChildren();
        // Reversed, so the word found last comes first. With no extra-word view on the active
        // screen the list is empty.
        foreach (string word in (_session.ExtraWord?.ExtraWords ?? []).Reverse())
        {
            SceneObject entry = _list.Content.AddInset("Word", EntrySize.X, EntrySize.Y);
            entry.AddCheckMark("Found", 52).At(Anchor.Start, 52);
            Text text = entry.AddWord(Tokens.Type.Number.Size, Tokens.Color.Ink).Stretch(start: 100, end: Tokens.Space.S);
            text.Alignment = TextAlignment.Start;
            text.Value = _session.BaseWordRegion?.SpellingOf(word) ?? word;
        }

        // Half a row peeps out of a longer list, to say that it scrolls.
        int rows = (_list.Content.Children.Count + 1) / 2;
        // A row takes 92 + 18 = 110, and the last needs no gap. Three rows give 330 - 18 = 312;
        // four or more stop at 3.6 * 110 - 18 = 378. No rows would give -18, but then the list is
        // hidden.
        _list.Object.Height = MathF.Min(rows, MostRowsShown - 0.4f) * (EntrySize.Y + EntryGap.Y) - EntryGap.Y;
        _list.Object.SetActive(rows > 0);
        _list.NormalizedPosition = 0;
    }

    private void Claim()
    {
        // Kept in a local because it is both the coins paid and the amount taken off, and
        // Prefs.ExtraTarget may change below.
        int target = Prefs.ExtraTarget;
        _coinGrantFlow.Grant(target, _claim.Object.WorldCentre, "Reward", "ExtraWordDialog");
        // Subtracting, not clearing, carries surplus words over: 7 of 5 becomes 2 of 10.
        Prefs.ExtraProgress -= target;
        if (target == FirstTarget)
            Prefs.ExtraTarget = LaterTarget;
        // Comes after the changes to Prefs, because the star redraws itself from them.
        _session.ExtraWord?.OnClaimed();

        // A panel that closes is not refreshed: without its claim button it would shrink as it fades.
        if (Prefs.ExtraProgress < Prefs.ExtraTarget)
            Object.Get<UiView>().Hide();
        else
            ShowProgress();
    }
}
