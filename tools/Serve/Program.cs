/*
 * Serves the account and test sign-in endpoints over HTTP until SIGINT or SIGTERM arrives.
 * Settings are gathered and their slips printed, then the store and services are built, and the
 * server passes its requests to Answer. The main flow waits on one task, which the signal handlers
 * complete. The exit code is 0 after a signal, 1 if the address or folder fails, and 2 for wrong
 * arguments.
 */
using System.Net;
using System.Runtime.InteropServices;
using Microsoft.Data.Sqlite;
using Quorvanta.Engine;
using Quorvanta.Engine.Storage;
using Quorvanta.Services;
using Quorvanta.Services.Accounts;

// The account service and its sign-in page for several players. Plain HTTP: for a network whose members trust each other.
if (args is not [string where, string folder] || !Uri.TryCreate(where, UriKind.Absolute, out Uri? address) || address.Scheme != "http")
{
    Console.Error.WriteLine("Usage: Serve <address> <data folder>, for example: http://0.0.0.0:8470 accounts. Port 0: a free local one.");
    return 2;
}

Settings settings = new Settings()
    .WithFile(Path.Combine(AppOptions.ShippedContent, Settings.FileName), Console.Error.WriteLine)
    .WithFile(Path.Combine(folder, Settings.FileName), Console.Error.WriteLine)
    .WithVariables(Environment.GetEnvironmentVariables());
// Read alone for FindSlips to compare with. Messages are dropped here because the same file has
// reported them above.
Settings shipped = new Settings().WithFile(Path.Combine(AppOptions.ShippedContent, Settings.FileName), _ => { });
foreach (string slip in settings.FindSlips(shipped))
    Console.Error.WriteLine(slip);

using var store = new ServiceStore(Path.Combine(folder, ServiceStore.FileName), isDurable: true);
var services = new LocalServices(new ServiceContext(store, TimeProvider.System, settings.Get, AppOptions.ShippedContent));
Route[] served = [services.Endpoint<AccountEndpoint>().Route, services.Endpoint<TestSignInEndpoint>().Route];

// Without this option, the shutdown after the await could run inside the signal handler.
var stopped = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
using PosixSignalRegistration interrupt = StopOn(PosixSignal.SIGINT), terminate = StopOn(PosixSignal.SIGTERM);
try
{
    PrivateFolder.Prepare(folder, [ServiceStore.FileName, Settings.FileName]);

    // Only a write tells whether the folder can be written.
    store.Set("serve", "started", "");
    store.Delete("serve", "started");
    // Leaving the try block disposes the server before the store.
    await using var server = new LoopbackServer(Answer, address.Port == 0 ? null : address, Console.Error.WriteLine);
    Console.WriteLine($"Serving accounts on {server.Address}");
    if (address.Host != IPAddress.Any.ToString())
        Console.WriteLine("Games must use exactly this address. To serve every name and address of this machine, give 0.0.0.0.");
    await stopped.Task;
    return 0;
}
catch (HttpListenerException e)
{
    Console.Error.WriteLine($"Cannot listen on {address}: {e.Message}");
    return 1;
}
catch (Exception e) when (e is IOException or UnauthorizedAccessException or SqliteException)
{
    Console.Error.WriteLine($"Cannot use the folder {folder}: {e.Message}");
    return 1;
}

ServiceResponse Answer(ServiceRequest request) =>
    served.Any(route => route.Matches(request.Address)) ? services.Answer(request) : ServiceResponse.Empty(HttpStatusCode.NotFound);

PosixSignalRegistration StopOn(PosixSignal signal) => PosixSignalRegistration.Create(signal, received =>
{
    // Stops the default handling from ending the process, so that the await can finish and the
    // disposals run.
    received.Cancel = true;
    // A second signal is harmless here, where SetResult would throw.
    stopped.TrySetResult();
});
