namespace Quorvanta.Game.Account;

/// <summary>
/// The player's name or avatar on its way to the account. It outlives the panel in which it was entered, as a change of language destroys
/// that, and what corrects it is sent after its answer.
/// </summary>
internal sealed class ProfileEdit(AccountSession session, Func<string> stored, Action<string> store)
{
    private string _account = "";
    private string _entered = "";
    private Task<bool> _saved = Task.FromResult(true);

    public bool IsUnderWay => !_saved.IsCompleted && !HasLeft(_account);

    /// <summary>As the player has entered it last.</summary>
    public string Value => IsUnderWay ? _entered : stored();

    public Task<bool> SaveAsync(string value, Func<string, Task<ErrorType>> send, Action<ErrorType> onFailure)
    {
        if (IsUnderWay && value == _entered)
            return _saved;

        Task earlier = IsUnderWay ? _saved : Task.CompletedTask;
        (_account, _entered) = (session.ActiveId, value);
        return _saved = SendAsync(_account);

        async Task<bool> SendAsync(string account)
        {
            await earlier;
            if (HasLeft(account))
                return false;
            if (value == stored())
                return true;

            ErrorType error = await send(value);
            if (error == ErrorType.None)
                store(value);
            else if (!HasLeft(account))
                onFailure(error);
            return error == ErrorType.None;
        }
    }

    /// <summary>
    /// Then the answer was dropped, and says nothing about the account that the player sees now. That is still the same one while the device
    /// account stands in for it.
    /// </summary>
    private bool HasLeft(string account) => account.Length > 0 && !session.IsActive(account) && !session.IsStandIn;
}
