namespace Quorvanta.Headless;

/// <summary>A push channel whose messages and token come from the test, on whichever thread that calls from.</summary>
public sealed class FakePush : IPushMessaging
{
    private string? _token;

    public event Action<IReadOnlyDictionary<string, string>>? MessageReceived;

    public event Action<string>? TokenReceived;

    public void Send(IReadOnlyDictionary<string, string> data) => MessageReceived?.Invoke(data);

    public void IssueToken(string token)
    {
        _token = token;
        TokenReceived?.Invoke(token);
    }

    public Task<string> GetTokenAsync() =>
        _token is null ? Task.FromException<string>(new InvalidOperationException("No token has been issued.")) : Task.FromResult(_token);
}
