/*
 * Builds a grid of avatar buttons and keeps one name as Selected. Opening the section and tapping
 * an item both go through Select. That marks the matching item first and then raises OnSelect, so
 * a preview follows in both cases.
 */
namespace Quorvanta.Game.Account;

/// <summary>The avatars to choose from. Choosing stores nothing; every opening starts from the one saved last.</summary>
public sealed class AvatarsSection : Component
{
    private const int Columns = 4;

    private static readonly Vector2 Spacing = new(46, 40);

    private readonly List<AvatarItem> _items = [];

    public event Action<string>? OnSelect;

    public string Selected { get; private set; } = "";

    protected override void Build()
    {
        // The default avatar gets no item, so nothing is marked while it is the selected one.
        foreach (ItemImage avatar in ImageKeeper.Instance.GetAllAvatars().Where(avatar => avatar.Name != ImageKeeper.DefaultAvatar))
        {
            AvatarItem item = Object.AddChild(avatar.Name).Sized(AvatarItem.Size).Add(new AvatarItem(avatar));
            item.OnClick += Select;
            _items.Add(item);
        }

        // Rounds the rows up: 9 avatars give (9 + 3) / 4 = 3.
        var cells = new Vector2(Columns, (_items.Count + Columns - 1) / Columns);
        // Gaps lie only between cells, so one is taken off again: 4 * (172 + 46) - 46 = 826 wide.
        Object.Size = cells * (new Vector2(AvatarItem.Size) + Spacing) - Spacing;
        Object.Add(new GridLayout { Columns = Columns, CellSize = new Vector2(AvatarItem.Size), Spacing = Spacing });
    }

    protected override void OnEnabled() => Select(PlayFabController.Account.Profile.Avatar.Value);

    private void Select(string avatar)
    {
        Mark(avatar);
        OnSelect?.Invoke(avatar);
    }

    private void Mark(string avatar)
    {
        Selected = avatar;
        foreach (AvatarItem item in _items)
            item.SetThisAvatarSelect(item.AvatarName == avatar);
    }
}
