using Quorvanta.Engine.Storage;
using Quorvanta.Headless;
using Quorvanta.Services;

if (args is ["player", ..])
{
    if (MadePlayer.TryMake(args))
        return 0;
    Console.Error.WriteLine($"Usage: {MadePlayer.Usage}");
    return 2;
}

// Runs the game on a real store, for tests that kill it: <command> <data folder>.
Action<HeadlessGame>? command = args.FirstOrDefault() switch
{
    EndlessRewards.Command => EndlessRewards.Run,
    EventBurst.Command => EventBurst.Run,
    AccountErrands.Collect => AccountErrands.CollectRewards,
    AccountErrands.Switch => AccountErrands.SwitchAccount,
    EndlessPurchases.Command => EndlessPurchases.Run,
    StoreLock.Command => StoreLock.Run,
    _ => null,
};
if (command is null || args.Length != 2)
{
    Console.Error.WriteLine("Usage: <command> <data folder>");
    return 2;
}

// The input closes when the test dies, and this process must not outlive it.
new Thread(() =>
{
    Console.In.ReadToEnd();
    Environment.Exit(1);
})
{ IsBackground = true }.Start();

var machine = new TestMachine { DataFolder = args[1], Medium = new SqliteMedium(args[1], Console.Error.WriteLine) };
machine.Settings.WithFile(Path.Combine(machine.DataFolder, Settings.FileName), Console.Error.WriteLine);
machine.Adjust = options => options with { HttpHandler = new InProcessHandler(machine.Services, () => new SocketsHttpHandler()) };
using var game = HeadlessGame.StartEmpty(machine);
command(game);
game.Quit();
return 0;
