using System.Net;
using System.Text.RegularExpressions;
using Quorvanta.Game.Account;

namespace Quorvanta.Headless;

public sealed partial class HeadlessGame
{
    /// <summary>From the home screen or a level to the Google button. Answers the page that the browser was asked to open.</summary>
    public Uri BeginSignIn()
    {
        TapThrough(Shows("Button-Settings") ? "Button-Settings" : "OpenSettings", "SaveGame", "LoginPanel/Google");
        return WaitForBrowser();
    }

    /// <summary>Takes the page that the game opens off the platform's list.</summary>
    public Uri WaitForBrowser()
    {
        List<string> opened = Machine.Platform.OpenedUrls;
        AdvanceUntil(() => opened.Count > 0, realTime: true, awaited: "the browser opens");
        var page = new Uri(opened[^1]);
        opened.Clear();
        return page;
    }

    /// <summary>Does what a browser does, over real sockets: loads the page, follows the link with this text, and its redirect.</summary>
    public static async Task<string> ChooseInBrowserAsync(Uri page, string link)
    {
        using var browser = new HttpClient(new SocketsHttpHandler { UseProxy = false });
        string target = Regex.Match(await browser.GetStringAsync(page), $"href=\"([^\"]*)\">{link}<").Groups[1].Value;
        return await browser.GetStringAsync(new Uri(page, WebUtility.HtmlDecode(target)));
    }

    /// <summary>
    /// Ends when the game has its answer. The clock stands still until then: sockets are not as quick every time, and a run must go the
    /// same way when its seed is played again.
    /// </summary>
    public string ChooseInBrowser(Uri page, string link)
    {
        string farewell = Task.Run(() => ChooseInBrowserAsync(page, link)).GetAwaiter().GetResult();
        var signIn = Get<AuthenticateController>();
        if (!SpinWait.SpinUntil(HasAnswer, LongestOutsideWork))
            throw new TimeoutException("The game does not notice that the player has come back from the browser.");
        return farewell;

        bool HasAnswer()
        {
            RunFrame(TimeSpan.Zero);
            return !signIn.IsSigningIn;
        }
    }

    /// <summary>Ends when the sign-in panel has closed: the identity is linked, or "LoadLevel" asks about its account.</summary>
    public void SignInWithGoogle(string identity = "Rose")
    {
        ChooseInBrowser(BeginSignIn(), identity);
        AdvanceUntil(() => !Shows("LoginPanel"), mostSeconds: 60, realTime: true);
    }

    /// <summary>Taps one thing after the other, each once it has arrived and listens.</summary>
    public void TapThrough(params string[] things)
    {
        foreach (string thing in things)
        {
            AdvanceUntil(() => CanTap(thing), awaited: $"\"{thing}\" can be tapped");
            Advance(0.6);
            Tap(thing);
        }
    }
}
