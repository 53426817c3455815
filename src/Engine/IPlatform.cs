namespace Quorvanta.Engine;

/// <summary>What the game asks of the system around it.</summary>
public interface IPlatform
{
    string ClipboardText { get; set; }

    /// <summary>Where the player keeps pictures. It may not exist yet.</summary>
    string PicturesFolder { get; }

    INotificationCentre Notifications { get; }

    /// <summary>Ends the loop's wait between two frames. Called from any thread.</summary>
    void Wake();

    /// <summary>Answers whether the system took the link.</summary>
    Task<bool> OpenUrlAsync(string url);

    bool CopyPicture(byte[] png);
}
