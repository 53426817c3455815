/*
 * Tells viewing from editing with two plain enum values, View being 0.
 */
namespace Quorvanta.Game.Utilities;

public enum AndroidIntentAction
{
    View,
    Edit,
}
