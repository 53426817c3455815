/*
 * Restarts the given game, waits until the player has an id, and then runs one of two endless
 * loops. One keeps returning to the home screen and taps the message's action when it can; the
 * other signs in with Google, accepts the level question and idles.
 */
namespace Quorvanta.Headless;

/// <summary>Plays against the account service that the data folder's settings name, until the process is killed.</summary>
public static class AccountErrands
{
    public const string Collect = "collect-rewards";
    public const string Switch = "switch-account";

    public static void CollectRewards(HeadlessGame empty)
    {
        HeadlessGame game = Start(empty);
        while (true)
        {
            game.Await(game.Get<IUiManager>().ShowMain(ViewNames.Home));
            // At 5 milliseconds of sleep each, these frames leave a message at least 0.75 real
            // seconds to come.
            for (int frame = 0; frame < 150; frame++)
                Idle(game);
            if (game.CanTap("Message/Action"))
                game.Tap("Message/Action");
        }
    }

    public static void SwitchAccount(HeadlessGame empty)
    {
        HeadlessGame game = Start(empty);
        game.SignInWithGoogle();
        game.TapThrough("LoadLevel/Yes");
        while (true)
            Idle(game);
    }

    private static HeadlessGame Start(HeadlessGame game)
    {
        game.Restart();
        // The id depends on the service's answer, hence real time.
        game.AdvanceUntil(() => Game.Account.PlayFabController.UniquePlayfabId.Length > 0, realTime: true);
        return game;
    }

    private static void Idle(HeadlessGame game)
    {
        game.Frame();
        Thread.Sleep(5);
    }
}
