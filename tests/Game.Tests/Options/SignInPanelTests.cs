using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Game.Tests.LiveOps;
using Quorvanta.Headless;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Tests.Options;

public sealed class SignInPanelTests
{
    [Theory]
    [InlineData("probe.example")]
    [InlineData("international.probe.example")]
    public void Where_Google_is_out_of_reach_the_login_panel_says_so_and_stays(string refusedHosts)
    {
        using TestMachine machine = HomeRig.AtLevel(3);
        machine.Network.Refuse(refusedHosts);
        using var game = HeadlessGame.Start(machine);
        OpenLogin(game);

        game.TapWhenReady("LoginPanel/Google");
        Assert.False(game.Shows("Section-Waiting"));
        game.Advance(1);

        Assert.True(game.Toasts(Alert.UnavailableNetworkAlert) && game.CanTap("LoginPanel/Google"));
        Assert.Empty(machine.Platform.OpenedUrls);
    }

    private static void OpenLogin(HeadlessGame game)
    {
        game.Advance(2);
        game.Tap("OpenSettings");
        game.Advance(1);
        game.Tap("SaveGame");
    }
}
