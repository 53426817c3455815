namespace Quorvanta.Core.Localization;

/// <summary>Writes a text anew after every language switch, also while it is hidden. Added by <see cref="TextLocalization"/>.</summary>
internal sealed class LocalizedText(Text text) : Component
{
    private Func<string>? _compose;

    public void Bind(Func<string> compose)
    {
        _compose = compose;
        Refresh();
    }

    protected override void Build()
    {
        LanguageHandler.OnChangeLanguage += Refresh;
        WhileAlive.Register(() => LanguageHandler.OnChangeLanguage -= Refresh);
    }

    private void Refresh() => text.Value = _compose?.Invoke() ?? text.Value;
}
