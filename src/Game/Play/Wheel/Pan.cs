/*
 * Lays the letters of the level's main word in a ring and keeps the order in which they stand.
 * _letterTexts stays in the order of the word, and _indexes maps each slot to an entry of it, so
 * Shuffle changes just _indexes and sends the letters to their new places. Load takes the saved
 * order or makes one, stores it and builds the letters. Disabling the wheel clears it, so Load is
 * needed again afterwards.
 */
namespace Quorvanta.Game.Play.Wheel;

/// <summary>The wheel of letters. Slot 0 is at the top, and the others follow counter-clockwise in every language.</summary>
public sealed class Pan : GameplayView
{
    private const float LetterFontSize = 65;
    private const float IntroSeconds = 0.35f;
    private const int MostShuffleTries = 8;

    /// <summary>Until this level is unlocked, a new wheel shows its letters unshuffled, in the order of the main word.</summary>
    private const int FirstShuffledLevel = 2;

    private readonly List<LetterText> _letterTexts = [];
    private SceneObject _body = null!;
    private SceneObject _letters = null!;
    private LargePicture _plate = null!;
    /// <summary>
    /// For the word CAT and [2, 0, 1], slot 0 shows T, slot 1 C and slot 2 A.
    /// </summary>
    private List<int> _indexes = [];
    /// <summary>
    /// Set by Load and used for saving, so a later shuffle is stored under the level that was
    /// loaded.
    /// </summary>
    private int _level;

    /// <summary>Between the plate and the letters: where the swipe's line is drawn.</summary>
    public SceneObject Trail { get; private set; } = null!;

    /// <summary>For each slot, the place of its letter in the level's main word.</summary>
    public IReadOnlyList<int> Indexes => _indexes;

    public int NumLetters => _indexes.Count;

    /// <summary>The letters in slot order.</summary>
    public string PanWord => string.Concat(_indexes.Select(index => _letterTexts[index].Character));

    public float LetterScale => 2 - 0.03f * NumLetters;

    public LetterText LetterAt(int slot) => _letterTexts[_indexes[slot]];

    /// <summary>
    /// The y axis points down. Of four letters, slot 1 has sin 1 and cos 0 and so lies straight to
    /// the left of the centre.
    /// </summary>
    public Vector2 LetterLocalPosition(int slot)
    {
        (float sin, float cos) = float.SinCosPi(2f * slot / NumLetters);
        return new Vector2(-sin, -cos) * Tokens.Wheel.LetterRadius;
    }

    /// <summary>Where a slot's letter rests, in world space. Worked out at every call, so it holds after a resize.</summary>
    public Vector2 LetterPosition(int slot) => Object.ToWorld(LetterLocalPosition(slot));

    /// <summary>The slots that spell a word, each used once; null if the wheel cannot spell it.</summary>
    public int[]? SlotsOf(string word)
    {
        // Places in the main word that are not yet used, not slots. A place is removed once taken,
        // so a doubled letter needs two of them on the wheel.
        List<int> free = [.. Enumerable.Range(0, NumLetters)];
        List<int> slots = [];
        foreach (char letter in LevelInPlay.Fold(word))
        {
            int found = free.FindIndex(index => LevelInPlay.Fold(_letterTexts[index].Character) == letter.ToString());
            if (found < 0)
                return null;
            slots.Add(_indexes.IndexOf(free[found]));
            free.RemoveAt(found);
        }

        return [.. slots];
    }

    public void Load(GameLevel gameLevel)
    {
        CleanupPanLetters();
        string word = LevelInPlay.ToUpper(gameLevel.MainWord.Trim());
        _level = GameState.CurrentLevel;
        // Comes before the letters are made, since their size and positions depend on NumLetters.
        _indexes = StoredOrder(word.Length) ?? FirstOrder(word.Length);
        StoreOrder();

        for (int index = 0; index < word.Length; index++)
        {
            SceneObject place = _letters.AddChild("WheelLetter");
            place.Position = LetterLocalPosition(_indexes.IndexOf(index));
            _letterTexts.Add(place.Add(new LetterText(word[index].ToString(), LetterFontSize * LetterScale)));
            _letterTexts[index].PopIn(index);
        }

        PlayIntro();
    }

    public void Shuffle()
    {
        // The swipe deselects its letters by slot, so this must happen while the slots still mean
        // the old letters.
        Session.LineDrawer?.CancelCurrentGesture();
        GetShuffeWord();
        StoreOrder();
        for (int slot = 0; slot < NumLetters; slot++)
            LetterAt(slot).HopTo(LetterLocalPosition(slot));
        Sound.Instance.Play(Sound.Others.Shuffle);
        ProductAnalytics.TrackShuffleUsed(LevelInPlay.AnalyticsType, LevelInPlay.AnalyticsId);
    }

    protected override void Build()
    {
        Object.Sized(Tokens.Wheel.Plate).KeepsDirection = true;
        _body = Object.AddChild("Body");
        _plate = _body.AddLargePicture(ThemeHandler.Season.PlatePicture, Tokens.Wheel.Plate);
        Trail = _body.AddChild("Trail");
        _letters = _body.AddChild("Letters");
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        _plate.Picture = ThemeHandler.Season.PlatePicture;
    }

    protected override void OnDisabled()
    {
        CleanupPanLetters();
        base.OnDisabled();
    }

    private void CleanupPanLetters()
    {
        // Ending the swipe looks its letters up through both lists, so they may be emptied only
        // after it.
        Session.LineDrawer?.CancelCurrentGesture();
        _letters.DestroyChildren();
        _letterTexts.Clear();
        _indexes = [];
    }

    private void PlayIntro()
    {
        _body.KillTweens();
        _body.Scale = Vector2.Zero;
        _body.ScaleTo(1, IntroSeconds, Ease.OutBack);
    }

    private List<int> FirstOrder(int letters)
    {
        List<int> order = [.. Enumerable.Range(0, letters)];
        if (GameState.UnlockedLevel >= FirstShuffledLevel)
            order.Shuffle(seed: _level);
        return order;
    }

    private void GetShuffeWord()
    {
        int[] before = [.. _indexes];
        // Up to eight draws look for a different order. If all fail, moving the first entry to the
        // end gives one, as [0, 1, 2] becomes [1, 2, 0]: the entries are distinct, so with two or
        // more the order always changes.
        for (int tries = 0; tries < MostShuffleTries && _indexes.SequenceEqual(before); tries++)
            _indexes.Shuffle();
        if (before.Length > 1 && _indexes.SequenceEqual(before))
            _indexes = [.. before[1..], before[0]];
    }

    private List<int>? StoredOrder(int letters)
    {
        try
        {
            IEnumerable<int> stored = LevelInPlay.IsChallenge ? Prefs.GetChallengePanWordIndexes() : Prefs.GetPanWordIndexes(_level);
            // The stored numbers come as an IEnumerable and may be parsed only while they are read
            // here, so this call has to stay inside the try.
            return GameplayDataValidator.TryValidatePanIndexes(stored, letters, out List<int> order) ? order : null;
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            MyDebug.LogError($"Pan.Load: Invalid saved pan indexes for level {_level}; regenerating them. {e}");
            return null;
        }
    }

    /// <summary>
    /// Challenges share one saved order, while other levels are saved by number.
    /// </summary>
    private void StoreOrder()
    {
        if (LevelInPlay.IsChallenge)
            Prefs.SetChallengePanWordIndexes(_indexes);
        else
            Prefs.SetPanWordIndexes(_level, _indexes);
    }
}
