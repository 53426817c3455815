using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A small panel without a band, whose tail points at what it talks about. It is as high as its texts need.</summary>
public sealed class SpeechCard : Component
{
    private const float TailLength = 60;
    private const float TailWidth = 84;
    private static readonly SpeechTail TailBelow = new(Tokens.Color.PaperLow, Tokens.Size.Lip);
    private static readonly SpeechTail TailAbove = new(Tokens.Color.Paper, 0);

    private Painted _tail = null!;

    /// <summary>Takes no room while it is empty.</summary>
    public Text Title { get; private set; } = null!;

    public Text Message { get; private set; } = null!;

    /// <summary>
    /// The card places itself above this object, or below it in the stage's upper half. Null leaves it where it is, without a tail.
    /// </summary>
    public SceneObject? Target { get; set; }

    protected override void Build()
    {
        Object.Add<Painted>().Painting = Paper.Card;
        Object.Add(new VerticalLayout
        {
            Padding = new Padding(Tokens.Space.Xl, Tokens.Space.L + Tokens.Space.Xs),
            Spacing = Tokens.Space.Xs,
            FitsHeight = true,
            FillsAcross = true,
            UsesPreferredSizes = true,
        });
        Title = Object.AddLabel("Title", null, Tokens.Type.Heading);
        Message = Object.AddParagraph("Message", null);
        _tail = Object.AddChild("Tail").Sized(TailWidth, TailLength).Add<Painted>();
        _tail.Object.IgnoresLayout = true;
        _tail.Painting = TailBelow;
    }

    protected override void LateUpdate()
    {
        Title.Object.SetActive(Title.Value.Length > 0);
        _tail.Object.SetActive(Target is { IsDestroyed: false });
        if (Target is { IsDestroyed: false })
            StandBeside(Target.WorldRect);
    }

    private void StandBeside(SKRect target)
    {
        bool isAbove = target.MidY > App.Current.Stage.Root.Height / 2;
        float reach = Object.Height / 2 + TailLength + Tokens.Space.Xl;
        float margin = Object.Width / 2 + Tokens.Space.SafeMargin;
        float x =
            Math.Clamp(target.MidX, MathF.Min(margin, Stage.DesignWidth / 2), MathF.Max(Stage.DesignWidth - margin, Stage.DesignWidth / 2));
        Object.WorldPosition = new Vector2(x, isAbove ? target.Top - reach : target.Bottom + reach);

        float farthest = Object.Width / 2 - Paper.Card.Radius - TailWidth / 2;
        float y = (Object.Height + TailLength) / 2 - 3;
        _tail.Object.LocalPosition = new Vector2(Math.Clamp(target.MidX - x, -farthest, farthest), isAbove ? y : -y);
        _tail.Object.Rotation = isAbove ? 0 : 180;
        _tail.Painting = isAbove ? TailBelow : TailAbove;
    }
}
