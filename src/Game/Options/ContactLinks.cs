/*
 * Builds the row of contact buttons and keeps each entry together with a test that tells whether
 * it is on offer. Build makes all the entries once. Refresh has to run afterwards, and again at
 * each showing, to apply the tests and share the width among the entries that remain.
 */
namespace Quorvanta.Game.Options;

/// <summary>The ways to reach us. A link shows only while the configuration enables it and gives it an address.</summary>
internal sealed class ContactLinks : Component
{
    private const float Height = 212;

    private readonly List<(SceneObject Entry, Func<bool> IsOffered)> _entries = [];

    public void Refresh()
    {
        foreach ((SceneObject entry, Func<bool> isOffered) in _entries)
            entry.SetActive(isOffered());

        // Dividing by at least three keeps one or two links from spreading over the whole row: two
        // get a third each, five a fifth each. The count reads the active state, so it must follow
        // the loop above.
        float width = (Object.Width - 2 * Tokens.Space.S) / Math.Max(3, _entries.Count(link => link.Entry.ActiveSelf));
        _entries.ForEach(link => link.Entry.Width = width);
    }

    protected override void Build()
    {
        Object.Sized(SettingRows.Width, Height).Add<Painted>().Painting =
            Face.Flat(Tokens.Color.PaperInset, Outline.Rounded(Tokens.Radius.Card));
        Object.Add(new HorizontalLayout { Alignment = Anchor.Centre });
        AddEntry("Feedback", Icons.Chat, "SETTINGS/FEEDBACK", () => true).Object.Add(new ButtonOpenPanel(ViewNames.Criticism));
        AddLink("Email", Icons.Mail, "SETTINGS/EMAIL", links => links.EmailBtn);
        AddLink("Instagram", Icons.Heart, "SETTINGS/FOLLOW", links => links.InstagramBtn);
        AddLink("Website", Icons.Link, "SETTINGS/WEBSITE", links => links.WebsiteBtn);
        AddLink("PrivacyPolicy", Icons.Shield, "SETTINGS/PRIVACY", links => links.PrivacyPolicyBtn, hasHaptic: false);
    }

    private void AddLink(
        string name, Icon icon, LocalizeKey title, Func<SettingDialogConfig, SettingButtonConfig?> choose, bool hasHaptic = true)
    {
        FaceButton button = AddEntry(name, icon, title, () => !string.IsNullOrWhiteSpace(Url()));
        ButtonOpenURL link = button.Object.Add<ButtonOpenURL>();
        button.Button.Clicked += () =>
        {
            if (hasHaptic)
                HapticController.Button();
            // Read again at the tap, so that a configuration changed since the last Refresh
            // counts.
            link.Url = Url();
            link.OpenURL();
        };

        // Null when the dialog's configuration or the button's is missing, or the button is not
        // enabled.
        string? Url() =>
            RemoteConfigController.Instance.Dialogs.Setting is { } links && choose(links) is { Enable: true } entry ? entry.Url : null;
    }

    private FaceButton AddEntry(string name, Icon icon, LocalizeKey title, Func<bool> isOffered)
    {
        SceneObject entry = Object.AddChild("Entry").Sized(Height);
        _entries.Add((entry, isOffered));
        entry.AddLabel("Name", title, Tokens.Type.Small, Tokens.Color.InkSoft).Stretch(top: 138, bottom: 10);
        return entry.AddIconButton(name, icon, size: 104).At(Anchor.Top, 0, 78);
    }
}
