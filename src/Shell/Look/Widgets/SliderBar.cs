/*
 * Builds a track and knob inside the pressable body, and redraws both from the slider's value
 * whenever it reports a move.
 */
namespace Quorvanta.Shell.Look;

/// <summary>The look of a slider: a thin progress bar with a knob.</summary>
public sealed class SliderBar : Pressable<Slider>
{
    public Slider Slider => Control;

    protected override Outline Outline => Outline.Pill;

    protected override bool Swells => false;

    protected override void Build()
    {
        base.Build();
        // The knob's centre stops half a track height inside the track, so this margin puts it
        // half a knob from the body's edge, matching EndInset.
        float margin = (Tokens.Size.SliderThumb - Tokens.Size.SliderTrack) / 2;
        ProgressBar track =
            Body.AddChild("Track").Sized(0, Tokens.Size.SliderTrack).StretchWidth(margin, margin).Add(new ProgressBar { Inset = 0 });
        track.Tip.AddPainted("Knob", new Knob()).Sized(Tokens.Size.SliderThumb).At(Anchor.Centre, 0, -2);
        Slider.EndInset = Tokens.Size.SliderThumb / 2;
        Slider.Moved += () => track.Value = Slider.Value;
    }
}
