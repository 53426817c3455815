namespace Quorvanta.Core.Configuration;

/// <summary>Title and message name localized texts: table, slash, key.</summary>
public record BaseNotificationConfig
{
    public bool IsEnable { get; set; } = true;
    public string Title { get; set; } = "";
    public string Message { get; set; } = "";
}
