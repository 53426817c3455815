namespace Quorvanta.Backend.Errors;

public static class ErrorListeners
{
    /// <summary>Tells each listener in turn. Never throws.</summary>
    public static void Emit(this Action<NorvekError>? listeners, NorvekError error)
    {
        foreach (Action<NorvekError> listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(error);
            }
            catch (Exception)
            {
                // This is the error path itself: there is nobody left to tell, and the reporting operation must go on.
            }
        }
    }
}
