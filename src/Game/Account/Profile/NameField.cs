/*
 * Switches a text input between reading and editing, and shows one of three signs at its end:
 * pencil, grey check mark or accept button. StartEditing notes the text and unlocks the input;
 * Accept locks it again and raises Accepted. The field saves nothing itself: its owner reads
 * Value, which is trimmed.
 */
namespace Quorvanta.Game.Account;

/// <summary>The player's name: to be read, until a click on it or on its pencil; then a check mark, or Enter, accepts a change.</summary>
public sealed class NameField : Component
{
    private const float ButtonRoom = 96;

    private TextInput _input = null!;
    private SceneObject _edit = null!;
    private SceneObject _unchanged = null!;
    private SceneObject _accept = null!;
    private string _beforeEditing = "";

    public event Action? Accepted;

    public string Value => _input.Value.Trim();

    public void Show(string name)
    {
        _input.Value = name;
        StopEditing();
    }

    public void StopEditing()
    {
        _input.IsReadOnly = true;
        if (_input.IsFocused)
            App.Current.Input.Focus = null;
        ShowOnly(_edit);
    }

    protected override void Build()
    {
        _input = Object.AddField("Input", "ACCOUNT/PROFILE/NAME", Tokens.Type.BodyStrong, new Padding(30, 16, ButtonRoom, 16)).Stretch();
        _input.MaxLength = 40;
        // Compares with the text as editing began. Going back to that, or emptying the field,
        // replaces the accept button by the grey check mark.
        _input.Changed += name => ShowOnly(name == _beforeEditing || name.Length == 0 ? _unchanged : _accept);
        _input.Submitted += _ => Accept();
        _input.StateChanged += () =>
        {
            // Focus on the locked input is what starts editing. StartEditing unlocks it before
            // asking for focus, so this does not start it a second time.
            if (_input is { IsFocused: true, IsReadOnly: true })
                StartEditing();
        };

        SceneObject end = Object.AddChild("End").Sized(ButtonRoom).Pivoted(Anchor.End).At(Anchor.End);
        TapArea pencil = end.AddTapArea("Edit", Outline.Pill, StartEditing).Sized(ButtonRoom);
        pencil.Body.AddIcon(Icons.Edit, 48);
        _edit = pencil.Object;
        _unchanged = end.AddIcon(Icons.Check, 44, Tokens.Color.DisabledLip).Object;
        _accept = end.AddIconButton("AcceptName", Icons.Check, ButtonLook.Positive, 72, Accept).At(Anchor.Centre, 0, -3).Object;
    }

    private void StartEditing()
    {
        (_beforeEditing, _input.IsReadOnly) = (_input.Value, false);
        // A name that is already there can be accepted at once; the comparison begins with the
        // first change.
        ShowOnly(_beforeEditing.Length == 0 ? _unchanged : _accept);
        _input.Focus();
    }

    private void Accept()
    {
        StopEditing();
        Accepted?.Invoke();
    }

    private void ShowOnly(SceneObject shown)
    {
        foreach (SceneObject sign in (ReadOnlySpan<SceneObject>)[_edit, _unchanged, _accept])
            sign.SetActive(sign == shown);
    }
}
