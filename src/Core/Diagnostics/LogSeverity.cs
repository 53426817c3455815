/*
 * Ordered from least to most severe, since MyDebug filters by comparing the values.
 */
namespace Quorvanta.Core.Diagnostics;

public enum LogSeverity
{
    Undefined,
    Debug,
    Info,
    Warning,
    Error,
    Critical,
}
