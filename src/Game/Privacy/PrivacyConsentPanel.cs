namespace Quorvanta.Game.Privacy;

/// <summary>The view "PrivacyConsent". Only an answer closes it.</summary>
public sealed class PrivacyConsentPanel : QuestionPanel
{
    protected override void Build() =>
        BuildQuestion(Icons.Shield, "PRIVACY/TITLE", "PRIVACY/QUESTION", "PRIVACY/ACCEPT", "PRIVACY/REFUSE", escapeMeansNo: false);
}
