namespace Quorvanta.Headless;

public sealed partial class HeadlessGame
{
    /// <summary>After a click on the Google button: follows a link of the test sign-in's page, as the player's browser would.</summary>
    /// <param name="choice">"test-rose", "test-nightingale" or "cancel".</param>
    public void ChooseInBrowser(string choice)
    {
        List<string> opened = Machine.Platform.OpenedUrls;
        AdvanceUntil(() => opened.Count > 0, realTime: true, awaited: "the browser opens");
        string page = opened[^1];
        opened.Clear();

        using var browser = new HttpClient(new SocketsHttpHandler { UseProxy = false });
        Await(Task.Run(() => browser.GetStringAsync($"{page}&choice={choice}")), mostSeconds: 90, realTime: true);
    }
}
