namespace Quorvanta.Shell;

/// <summary>A question that a phone's system would ask: two equal buttons, "Yes" and "No". <see cref="HomeQuestions"/> opens it.</summary>
public abstract class QuestionPanel : Component
{
    private UiPanel _view = null!;

    internal Action<bool>? OnAnswered { get; set; }

    protected void BuildQuestion(Icon icon, LocalizeKey title, LocalizeKey question, LocalizeKey yes, LocalizeKey no, bool escapeMeansNo)
    {
        _view = Object.Get<UiPanel>();
        Panel panel = Object.AddPanel(title);
        panel.CloseButton.Object.SetActive(false);
        panel.Content.Get<VerticalLayout>().Spacing = Tokens.Space.Xl;
        panel.Content.AddMedallion(icon, size: 168);
        panel.Content.AddParagraph("Question", question);

        SceneObject answers = panel.Content.AddAnswerRow();
        answers.AddAnswer("Yes", yes, ButtonLook.Quiet, () => Answer(true));
        Button refusal = answers.AddAnswer("No", no, ButtonLook.Quiet, () => Answer(false)).Button;
        _view.BackButton = escapeMeansNo ? refusal : null;
    }

    // The question comes unasked: a click in its first moment was meant for the screen behind it.
    protected override void OnEnabled() => _view.IgnoreDoubleClick();

    private void Answer(bool answer)
    {
        OnAnswered?.Invoke(answer);
        _view.Hide();
    }
}
