/*
 * Collects a written comment and posts it as JSON, together with the star rating another panel
 * hands over through SetRate. Enabling the panel empties text and rating, and a tap on the button
 * or a submit in the field starts SendAsync. That method locks the form, awaits the reply, and
 * then either closes the form with a thank-you toast or unlocks it with the text still in place.
 * Fail is the shared exit for an empty field and for an unsuccessful request.
 */
using System.Text;
using System.Text.Json.Nodes;
using Quorvanta.Engine.Net;
using static Quorvanta.Core.Localization.LocalizationUtils;

namespace Quorvanta.Game.Feedback;

/// <summary>The view "Criticism": a few words to the makers. They stay in the field until the service has them.</summary>
public sealed class FeedbackPanel : Component
{
    private const string ScreenName = "rateus";

    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(30);

    private IUiManager _uiManager = null!;
    private IInternetConnectivityService _connectivity = null!;
    private UiView _view = null!;
    private TextInput _input = null!;
    private FaceButton _confirm = null!;
    /// <summary>
    /// Stays 0 after enabling until SetRate runs, so a form opened without a rating sends "rate":
    /// 0.
    /// </summary>
    private int _rate;

    public void Construct(IUiManager uiManager, IInternetConnectivityService connectivity) =>
        (_uiManager, _connectivity) = (uiManager, connectivity);

    /// <summary>Call it once the panel is shown: showing forgets the stars.</summary>
    public void SetRate(int rate) => _rate = rate;

    protected override void Build()
    {
        Object.Get<UiPanel>().IgnoreDoubleClickWhenShowing();
        _view = Object.Get<UiView>();
        SceneObject column = Object.AddPanel("FEEDBACK/FORM/TITLE").Content;
        column.AddLabel("Question", "FEEDBACK/FORM/QUESTION", Tokens.Type.Heading);

        _input = column.AddField("Comment", "FEEDBACK/FORM/PLACEHOLDER", Tokens.Type.Body, new Padding(36, 26)).Sized(800, 460);
        _input.IsMultiline = true;
        // Goes through the button, so both ways of sending share one path. The lambda reads
        // _confirm only when the event fires, which is why it can be wired before the button
        // exists.
        _input.Submitted += _ => _confirm.Button.Click();

        _confirm = column.AddButton("Send", "FEEDBACK/FORM/SEND", ButtonLook.Primary, Icons.Send, () => RunWhileEnabled(SendAsync));
        _view.When(DisplayableLayoutStateEnum.Shown, _input.Focus);
    }

    protected override void OnEnabled()
    {
        (_rate, _input.Value) = (0, "");
        // A form that was closed during or after a send is still marked busy, because SendAsync
        // unlocks only after a failure. Without this it would open again with a locked field.
        SetBusy(false);
    }

    private void SetBusy(bool isBusy)
    {
        _confirm.IsWaiting = isBusy;

        // The field is locked while sending: words typed now would be lost when the form closes.
        _input.IsReadOnly = isBusy;
    }

    private async Task SendAsync(CancellationToken disabled)
    {
        // Only a field of length zero stops here. Nothing is locked yet, so there is nothing to
        // undo.
        if (_input.Value.Length == 0)
        {
            await Fail("ui", LocalizeStringKey.Alert.FeedbackFailedAlert);
            return;
        }

        SetBusy(true);
        using HttpRequestMessage request = CreateRequest();
        HttpResult result = await App.Current.Http.SendAsync(request, Timeout, disabled);
        // If the form was closed during the wait, the result is dropped, whether good or bad: no
        // toast and no analytics event.
        if (!_view.IsOpen)
            return;

        if (result.IsSuccess)
        {
            // The form closes itself below, because showing a toast closes no panel.
            ProductAnalytics.TrackFeedbackSubmitted(ScreenName, "success");
            _view.Hide();
            await _uiManager.ShowAlertToast(GetLocalizedString(LocalizeStringKey.Alert.FeedbackThanksAlert));
        }
        else
        {
            MyDebug.Info($"[Feedback] Not sent: {result.Error}");
            SetBusy(false);
            // The order decides which toast wins: a request that times out while the device is
            // offline reports the missing network, not a slow one. Whatever is neither offline nor
            // timed out counts as a server failure.
            await Fail("network",
                _connectivity.IsOffline ? LocalizeStringKey.Alert.UnavailableNetworkAlert
                : result.TimedOut ? LocalizeStringKey.Alert.SlowNetworkAlert
                : LocalizeStringKey.Alert.ServerUnAvailableAlert);
        }
    }

    /// <summary>
    /// Reads the text and rating at the moment of the call, when SetBusy has already locked the
    /// field. The caller owns the request, and disposing it disposes the content too.
    /// </summary>
    private HttpRequestMessage CreateRequest()
    {
        Settings settings = App.Current.Settings;
        var message = new JsonObject
        {
            ["language"] = LanguageHandler.CurrentLanguage,
            ["game_user"] = Prefs.FullPlayFabId,
            ["package_name"] = settings.Get("Signing.Issuer"),
            ["rate"] = _rate,
            ["comment"] = _input.Value,
        };
        // TryCreate does not throw on a malformed address but leaves it null, and the request is
        // then built without a URI.
        Uri.TryCreate(LevelDesignerController.Instance.CommentURL, UriKind.Absolute, out Uri? address);
        var request = new HttpRequestMessage(HttpMethod.Post, address)
        {
            Content = new ByteArrayContent(Encoding.UTF8.GetBytes(message.ToJsonString()))
            {
                // ByteArrayContent sets no content type of its own.
                Headers = { ContentType = new("application/json") },
            },
        };
        request.Headers.TryAddWithoutValidation("Authorization", $"Token {settings.Get("Feedback.Token")}");
        return request;
    }

    /// <summary>
    /// Records the failure twice, as a form result and as an error of the given type, before it
    /// shows the toast. It leaves the form alone, so unlocking is up to the caller.
    /// </summary>
    private Task Fail(string errorType, LocalizeKey toast)
    {
        ProductAnalytics.TrackFeedbackSubmitted(ScreenName, "fail");
        ProductAnalytics.TrackError("feedback_submit_fail", errorType, "warning", "feedback_submitted", userVisible: true, ScreenName);
        return _uiManager.ShowErrorToast(GetLocalizedString(toast));
    }
}
