namespace Quorvanta.Shell.Look;

/// <summary>A button without a face of its own: an avatar, a tab, a card. Put its content into its body.</summary>
public class TapArea(Outline outline) : Pressable<Button>
{
    public Button Button => Control;

    protected override Outline Outline => outline;
}
