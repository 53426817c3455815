using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;

namespace Quorvanta.Services.Accounts;

/// <summary>
/// The accounts by their score in one statistic, without those that have none. SQLite keeps their order in an index over their JSON, so
/// the top costs the same however many accounts there are. Finding one account's place goes through them all.
/// </summary>
internal sealed class Standings(ServiceStore store, string statistic)
{
    private readonly string _score = $"json_extract(value, '$.Statistics.\"{statistic}\"')";

    /// <summary>Of equal scores, the earlier leads.</summary>
    private string Order => $"{_score} DESC, json_extract(value, '$.ReachedAs.\"{statistic}\"'), key";

    private string Ranked => $"WHERE shelf = '{AccountBook.Accounts}' AND {_score} > 0";

    /// <summary>From 0; negative for an account without a score.</summary>
    public int PositionOf(StoredAccount account) => Select("key", "", row => row.GetString(0)).IndexOf(account.Id);

    public List<JsonObject> Read(int start, int count)
    {
        int position = start;
        return Select(
            $"key, {_score}, json_extract(value, '$.DisplayName'), json_extract(value, '$.AvatarUrl')",
            $"LIMIT {count} OFFSET {start}",
            row =>
            {
                (string id, string? name, string? avatar) = (row.GetString(0), row.GetValue(2) as string, row.GetValue(3) as string);
                return new JsonObject
                {
                    ["PlayFabId"] = id,
                    ["DisplayName"] = name,
                    ["Position"] = position++,
                    ["StatValue"] = row.GetInt32(1),
                    ["Profile"] = StoredAccount.ToProfile(id, name, avatar),
                };
            });
    }

    private List<T> Select<T>(string columns, string part, Func<SqliteDataReader, T> read) => store.Select($"""
        CREATE INDEX IF NOT EXISTS "{statistic}" ON entries ({Order}) {Ranked};
        SELECT {columns} FROM entries INDEXED BY "{statistic}" {Ranked} ORDER BY {Order} {part}
        """, read);
}
