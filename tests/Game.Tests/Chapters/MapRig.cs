using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Chapters;

/// <summary>Takes a test to the map. The first chapter has seasons of 5, 10, 15 and 20 levels, every later one four of 20.</summary>
internal static class MapRig
{
    public static TestMachine English() => new() { Prepare = _ => Prefs.Language = "English" };

    public static void OpenMap(this HeadlessGame game, int unlockedLevel, bool hasReward = false)
    {
        (Prefs.UnlockedLevel, Prefs.ShouldHaveSeasonReward) = (unlockedLevel, hasReward);
        game.Await(game.Get<IUiManager>().ShowMain("Chapter"));
        game.Advance(1);
    }

    public static void TapWhenReady(this HeadlessGame game, string what)
    {
        game.AdvanceUntil(() => game.CanTap(what) && game.Find(what).IsInteractableInHierarchy, awaited: $"\"{what}\" can be tapped");
        game.Tap(what);
    }

    /// <summary>From the home screen, through the settings and the splash, to the home screen.</summary>
    public static void SwitchLanguage(this HeadlessGame game, string language)
    {
        foreach (string button in (string[])["OpenSettings", "Settings/Language", $"SelectLanguage/{language}"])
        {
            game.Advance(1);
            game.Tap(button);
        }

        game.WaitFor("SplashScreen");
        game.WaitFor("Home/Play");
    }

    /// <summary>Opens the box and takes its coins.</summary>
    public static void ClaimPrize(this HeadlessGame game)
    {
        game.TapWhenReady("Prize/Open");
        game.TapWhenReady("Prize/Claim");
    }
}
