namespace Quorvanta.Game.Account;

/// <summary>The running game's account: one object for each concern, and how they hang together.</summary>
internal sealed class PlayerAccount
{
    public PlayerAccount()
    {
        Policy = new WritePolicy(Session);
        Coins = new CoinLedger(Session, Policy);
        var reconciliation = new Reconciliation(Session, Policy, Coins, Prompts);
        var restore = new ProgressRestore(Session, Policy, Coins, reconciliation, Prompts);
        Login = new AccountLogin(Session, Policy, reconciliation, restore);
        Profile = new PlayerProfile(Session, Policy, Login, Prompts);
        Levels = new LevelSync(Session, Policy, Coins, reconciliation);
        AdRemoval = new AdRemoval(Session, Policy, Prompts);
        ExtraWords = new ExtraWordSync(Session, Policy, Login);
        Inventory = new Inventory(Session, Policy, Prompts);
        InviteCodes = new InviteCodes(Session, Policy);
        Referrals = new Referrals(Session, Policy, Login, InviteCodes, Inventory);
        Switch = new AccountSwitch(Session, Policy, Coins, restore, reconciliation, Profile, InviteCodes, Prompts);
        Google = new GoogleSignIn(Session, Policy, Login, Levels, Switch, InviteCodes);

        Login.Completed += () =>
        {
            Profile.RegisterForPush();
            Complete();

            // Whoever has uploaded anything until now has uploaded nothing. During the splash, the first home visit follows anyway.
            if (Prompts.HasLeftSplash)
                CatchUpAsync().Forget();
        };
    }

    public AccountSession Session { get; } = new();
    public AccountPrompts Prompts { get; } = new();
    public WritePolicy Policy { get; }
    public CoinLedger Coins { get; }
    public AccountLogin Login { get; }
    public PlayerProfile Profile { get; }
    public LevelSync Levels { get; }
    public AdRemoval AdRemoval { get; }
    public ExtraWordSync ExtraWords { get; }
    public Inventory Inventory { get; }
    public InviteCodes InviteCodes { get; }
    public Referrals Referrals { get; }
    public AccountSwitch Switch { get; }
    public GoogleSignIn Google { get; }

    /// <summary>Makes up for what a missing network or a lost answer has prevented: the login, and what belongs to it.</summary>
    public void MakeUp()
    {
        Login.MakeUp();
        ValidateCoinsAsync().Forget();
        if (!Login.IsRunning)
            Complete();
    }

    /// <summary>Asks only for what is still missing.</summary>
    private void Complete()
    {
        Google.FinishAsync().Forget();
        Profile.SettleAsync().Forget();
        InviteCodes.EnsureAsync().Forget();
        AdRemoval.UploadAsync().Forget();
        AdRemoval.DownloadAsync().Forget();
    }

    private Task ValidateCoinsAsync() => Prefs.RequiresProgressRecoveryConsent || Coins.IsReady
        ? Task.CompletedTask
        : Levels.SyncAsync(shouldSyncCoins: true, isFirstTime: true);

    private async Task CatchUpAsync()
    {
        await ValidateCoinsAsync();
        await Levels.SyncAsync(shouldSyncCoins: false, isFirstTime: false);
    }
}
