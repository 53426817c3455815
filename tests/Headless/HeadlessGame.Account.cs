using System.Net;
using System.Text.RegularExpressions;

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

    public string ChooseInBrowser(Uri page, string link) =>
        Await(Task.Run(() => ChooseInBrowserAsync(page, link)), mostSeconds: 60, realTime: true);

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
