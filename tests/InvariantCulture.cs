using System.Globalization;
using System.Runtime.CompilerServices;

namespace Quorvanta;

/// <summary>The program takes the invariant culture when it starts; so does every process that tests it, whatever the machine's.</summary>
file static class InvariantCulture
{
    [ModuleInitializer]
    internal static void Take() =>
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
}
