namespace Quorvanta.Shell;

/// <summary>
/// How a panel is placed while another one is open. With none open, every order shows it at once. A toast counts only for the queue.
/// </summary>
public enum ShowOrder
{
    DONT_SHOW_IF_OTHER_SHOWING = 1,

    /// <summary>The current panel closes.</summary>
    REPLACE_CURRENT,

    /// <summary>The current panel stays open underneath.</summary>
    OVERRIDE_CURRENT,

    /// <summary>The new panel waits until no other is open.</summary>
    QUEUE,

    /// <summary>The current panel steps aside and comes back when no other is open.</summary>
    STACK,
}
