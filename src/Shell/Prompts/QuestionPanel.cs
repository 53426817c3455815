namespace Quorvanta.Shell;

/// <summary>A question that a phone's system would ask: two equal buttons, "Yes" and "No". <see cref="HomeQuestions"/> opens it.</summary>
public abstract class QuestionPanel : Component
{
    private const float AnswerWidth = 396;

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

        SceneObject answers = panel.Content.AddRow("Answers", Tokens.Size.ButtonHeight, spacing: 28);
        AddAnswer(answers, "Yes", yes, answer: true);
        Button refusal = AddAnswer(answers, "No", no, answer: false);
        _view.BackButton = escapeMeansNo ? refusal : null;
    }

    // The question comes unasked: a click in its first moment was meant for the screen behind it.
    protected override void OnEnabled() => _view.IgnoreDoubleClick();

    private Button AddAnswer(SceneObject row, string name, LocalizeKey label, bool answer)
    {
        FaceButton button = row.AddButton(name, label, ButtonLook.Quiet, onTapped: () => Answer(answer))
            .Sized(AnswerWidth, Tokens.Size.ButtonHeight);
        button.Style = Tokens.Type.Button with { Size = Tokens.Type.Heading.Size };
        return button.Button;
    }

    private void Answer(bool answer)
    {
        OnAnswered?.Invoke(answer);
        _view.Hide();
    }
}
