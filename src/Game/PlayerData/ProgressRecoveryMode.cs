/*
 * Standard is the zero value, so a field never set reads as Standard.
 */
namespace Quorvanta.Game.PlayerData;

public enum ProgressRecoveryMode
{
    Standard,
    AccountSwitch,
    MandatoryStartup,
}
