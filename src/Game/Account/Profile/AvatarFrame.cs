namespace Quorvanta.Game.Account;

internal static class AvatarFrame
{
    /// <summary>Fills the object, which has its size already. The picture is the caller's to set.</summary>
    public static Image AddFramedAvatar(this SceneObject parent)
    {
        float rim = MathF.Max(4, parent.Width * 0.022f), margin = MathF.Max(9, parent.Width * 0.06f);
        parent.AddPainted("Rim", Face.Flat(Tokens.Color.GoldRing, Outline.Pill) with { Shadow = Tokens.Shadow.Cell }).Stretch();
        parent.AddPainted("Mount", Face.Flat(Tokens.Color.White, Outline.Pill)).Stretch(rim, rim, rim, rim);
        return parent.AddChild("Picture").Add<Image>().Stretch(margin, margin, margin, margin);
    }
}
