/*
 * Numbers three modes from 0 to 2, so Standard is the default.
 */
namespace Quorvanta.Core.PlayerData;

public enum ProgressRecoveryMode
{
    Standard,
    AccountSwitch,
    MandatoryStartup,
}
