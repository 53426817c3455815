/*
 * Checks which rights PrivateFolder.Prepare leaves on a data folder outside Windows. Each case
 * builds a folder inside a temporary parent, prepares it with the name beginnings that belong to
 * the game, and reads the mode back.
 */
using Quorvanta.Engine.Storage;

namespace Quorvanta.Engine.Tests.Storage;

public sealed class PrivateFolderTests
{
    [Theory]
    [InlineData(null, "700")]
    [InlineData("", "700")]
    [InlineData("player.db player.db-wal settings.json", "700")]
    [InlineData("player.db holidays.jpg", "755")]
    public void A_folder_is_closed_to_other_users_unless_it_holds_things_of_the_player(string? files, string rights)
    {
        if (OperatingSystem.IsWindows())
        {
            Assert.Skip("There, a player's folders are private by themselves.");
            return;
        }

        string parent = Directory.CreateTempSubdirectory("quorvanta-").FullName, folder = Path.Combine(parent, "data");
        // The mode is set explicitly after creation, because the process's umask could otherwise
        // take rights away from the start value.
        if (files is not null)
            File.SetUnixFileMode(Directory.CreateDirectory(folder).FullName, (UnixFileMode)Convert.ToInt32("755", fromBase: 8));
        foreach (string file in (files ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries))
            File.WriteAllText(Path.Combine(folder, file), "");

        PrivateFolder.Prepare(folder, ["player.", "settings.json"]);

        Assert.Equal(rights, Convert.ToString((int)File.GetUnixFileMode(folder), toBase: 8));
        Directory.Delete(parent, recursive: true);
    }
}
