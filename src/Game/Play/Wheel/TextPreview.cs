using SkiaSharp;

namespace Quorvanta.Game.Play.Wheel;

/// <summary>The bubble above the wheel: it shows the word as it grows, takes the verdict's colour, and fades.</summary>
public sealed class TextPreview : GameplayView
{
    private const float FontSize = 62;
    private const float FadeSeconds = 0.4f;

    /// <summary>The bubble's width grows in steps of this size, because every width needs a bitmap of its own.</summary>
    private const float WidthStep = 16;

    private Painted _bubble = null!;
    private Text _text = null!;
    private float _verdictSeconds;

    public string GetText() => _text.Value;

    /// <summary>The bubble is there exactly while it has a word.</summary>
    public void SetText(string word)
    {
        _text.Value = word;
        float width = MathF.Max(_text.PreferredWidth + 2 * Tokens.Wheel.PreviewPadding, 1.4f * Tokens.Wheel.PreviewHeight);
        _bubble.Object.Width = MathF.Ceiling(width / WidthStep) * WidthStep;
        Object.Alpha = word.Length > 0 ? 1 : 0;
    }

    public void SetDefaultColor() => SetGlaze(ThemeHandler.Season.Accent);

    /// <summary>For a swipe too short to be judged.</summary>
    public void SetValidColor() => SetGlaze(Glaze.From(Tokens.Color.InkSoft));

    public void SetAnswerColor() =>
        Judge(Tokens.Color.Correct, _bubble.Object.PunchPosition(new Vector2(0, -22), 0.24f, vibrato: 1), 0.24f);

    public void SetWrongColor() => Judge(Tokens.Color.Wrong, _bubble.Object.ShakePosition(new Vector2(12, 0), 0.4f, vibrato: 14), 0.4f);

    public void SetExistColor() => Judge(Tokens.Color.Already, _text.Object.PunchScale(0.25f, 0.35f, vibrato: 6, elasticity: 0.5f), 0.35f);

    /// <summary>Fades the bubble out after the verdict's motion has ended: the fade is so steep that it would hide that motion.</summary>
    public void FadeOut() => Object.FadeTo(0, FadeSeconds, Ease.OutExpo).Delayed(_verdictSeconds);

    public void ResetState()
    {
        Object.KillTweens();
        _verdictSeconds = 0;
        SetText("");
        SetDefaultColor();
    }

    /// <summary>The bubble's look, for words that leave it.</summary>
    internal static Face Pill(Glaze glaze) => new(glaze, Outline.Pill) { LineInset = 0 };

    protected override void Build()
    {
        _bubble = Object.AddChild("Bubble").Sized(Tokens.Wheel.PreviewHeight).Add<Painted>();
        _text = _bubble.Object.AddWord(FontSize, Tokens.Color.White);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ResetState();
    }

    private void Judge(SKColor colour, Tween motion, float seconds)
    {
        SetGlaze(Glaze.From(colour));
        motion.WithTarget(Object);
        _verdictSeconds = seconds;
    }

    private void SetGlaze(Glaze glaze) => _bubble.Painting = Pill(glaze);
}
