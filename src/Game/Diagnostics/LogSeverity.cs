/*
 * Ranks log messages from Debug up to Critical; an unset value is Undefined.
 */
namespace Quorvanta.Game.Diagnostics;

public enum LogSeverity
{
    Undefined,
    Debug,
    Info,
    Warning,
    Error,
    Critical,
}
