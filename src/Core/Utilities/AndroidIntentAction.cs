/*
 * Passed to AndroidIntentLauncher.TryStart, which opens the address alike for either value.
 */
namespace Quorvanta.Core.Utilities;

public enum AndroidIntentAction
{
    View,
    Edit,
}
