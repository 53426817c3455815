/*
 * Draws one round avatar as a button and reports a tap by the avatar's name. A tap marks nothing
 * here: it raises OnClick, then plays a pop. The owner answers with SetThisAvatarSelect, which
 * shows or hides ring and check mark together.
 */
namespace Quorvanta.Game.Account;

/// <summary>One avatar to choose. The chosen one wears a ring and a check mark.</summary>
public sealed class AvatarItem(ItemImage avatar) : Component
{
    public const float Size = 172;

    private SceneObject _ring = null!;
    private SceneObject _check = null!;

    public event Action<string>? OnClick;

    public string AvatarName => avatar.Name;

    public bool IsSelected => _check.ActiveSelf;

    public void SetThisAvatarSelect(bool isSelected)
    {
        _ring.SetActive(isSelected);
        _check.SetActive(isSelected);
    }

    protected override void Build()
    {
        SceneObject body = Object.Add(new TapArea(Outline.Pill)).Body;
        Object.Get<Button>().OnTapped(Choose);
        // Reaches 15 beyond the avatar. The white disc inside is inset by 8, which leaves a ring 8
        // wide and a white gap of 7.
        _ring = body.AddPainted("Ring", Face.Flat(ThemeHandler.Season.AccentText, Outline.Pill)).Stretch(-15, -15, -15, -15).Object;
        _ring.AddPainted("Gap", Face.Flat(Tokens.Color.White, Outline.Pill)).Stretch(8, 8, 8, 8);
        body.AddPainted("Lip", Face.Flat(Tokens.Color.PaperLip, Outline.Pill)).Stretch(0, 6, 0, -6).Object.SiblingIndex = 0;
        body.AddPicture(avatar.Picture, Size);
        _check = body.AddPainted("Chosen", Face.Flat(Tokens.Color.White, Outline.Pill)).Sized(62).At(Anchor.BottomEnd, -20, -20).Object;
        _check.AddCheckMark("Check", 52);
    }

    private void Choose()
    {
        OnClick?.Invoke(AvatarName);
        // OnClick has run by now, so its handler can show the check mark before this pop starts.
        _check.Scale = Vector2.One * 0.4f;
        _check.ScaleTo(1, Tokens.Motion.CellPop.Seconds, Tokens.Motion.CellPop.Ease).BoundTo(WhileAlive);
    }
}
