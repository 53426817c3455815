namespace Quorvanta.Game.Ads.Networks;

/// <summary>One call to an SDK, and all who wait for its answer.</summary>
public sealed class PendingCall
{
    private Action? _onSuccess;
    private Action? _onFailure;

    public bool IsRunning { get; set; }

    public void Add(Action? onSuccess, Action? onFailure) => (_onSuccess, _onFailure) = (_onSuccess + onSuccess, _onFailure + onFailure);

    /// <summary>Hands over the callbacks of that outcome, and forgets all.</summary>
    public Action? End(bool success)
    {
        Action? waiting = success ? _onSuccess : _onFailure;
        (IsRunning, _onSuccess, _onFailure) = (false, null, null);
        return waiting;
    }
}
