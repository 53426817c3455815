using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy;
using static Quorvanta.Core.Localization.LocalizationUtils;

namespace Quorvanta.Game.Account;

/// <summary>What the account puts before the player by itself. Until the game has screens, it shows nothing.</summary>
internal sealed class AccountPrompts
{
    private bool _isRewardOnItsWay;

    /// <summary>The screen gives way to the map, because the player's levels are others than a moment ago.</summary>
    public event Action? ProgressEntered;

    public Screens? Game { get; set; }

    public bool HasLeftSplash => Game is { Ui.CurrentMain: not ("" or ViewNames.SplashScreen) };

    public bool IsInLevel => Game is { Ui.CurrentMain: ViewNames.Main or ViewNames.DailyChallenge };

    /// <summary>False when there is no flow director to show it.</summary>
    public bool QueueRestore(LevelToRetrieveModel offer)
    {
        Game?.Flows.SetLoadLevel(offer);
        return Game is not null;
    }

    public void ClearRestore() => Game?.Flows.ClearLoadLevel();

    /// <summary>For whenever the player's levels were replaced under the screen that shows them.</summary>
    public void EnterProgress()
    {
        Guard.RunEach(ProgressEntered);
        Game?.Data.SyncDataAfterLoadLevel();
        PlayfabUtility.SetUserExtraFromPlayFab();
        Game?.Ui.LeaveFor(ViewNames.Chapter).Forget();
    }

    public void ShowNetworkToast() => Game?.Ui.Complain(LocalizeStringKey.Alert.UnavailableNetworkAlert);

    /// <summary>Closing the dialog pays nothing, and keeps the reward for the next time.</summary>
    public async Task OfferReferralRewardAsync()
    {
        if (Game is not { } game || _isRewardOnItsWay || Prefs.PendingReferralReward <= 0)
            return;

        _isRewardOnItsWay = true;
        try
        {
            // There is only one "Message" view: shown right now, the reward could replace a message that the player is reading.
            await game.Home.WaitForQuietAsync(game.Home.WhileAlive);
            (int coins, string owner) = (Prefs.PendingReferralReward, Prefs.ProgressOwner);
            var message = new MessageModel(
                GetLocalizedString(LocalizeStringKey.Message.ReferralFriendRewardTitle),
                GetLocalizedStringWithParameters(LocalizeStringKey.Message.ReferralFriendRewardDescription, coins),
                GetLocalizedString(LocalizeStringKey.Common.ClaimReward));
            if (coins > 0 && await game.Ui.ShowPanel(ViewNames.Message, ShowOrder.STACK) is { } view)
                view.Object.Get<MessagePanel>().Initialize(message, () => Claim(game.Wallet, coins, owner), exitButtonExist: true);
        }
        finally
        {
            _isRewardOnItsWay = false;
        }
    }

    private static void Claim(ICoinGrantFlow wallet, int coins, string owner)
    {
        // The player may have changed the account while the message was open, and the reward waits in its own. Or a copy of this data folder
        // has claimed it meanwhile.
        if (owner != Prefs.ProgressOwner || coins > Prefs.PendingReferralReward)
            return;
        Prefs.PendingReferralReward -= coins;
        wallet.Grant(coins, origin: null, "Reward", "Invite Friends Reward", receipts: Inventory.TakeReceipts(Inventory.Referral, coins));
    }

    public sealed record Screens(IUiManager Ui, IFlowSetter Flows, ICoinGrantFlow Wallet, HomeQuestions Home, AdManager Ads, VersionDataSyncer Data);
}
