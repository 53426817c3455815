namespace Quorvanta.Core.PlayerData;

// The values that belong to an account, and what becomes of them when its player returns to an earlier service.
public static partial class Prefs
{
    /// <summary>
    /// Whether a value moves from the account that the player leaves to the one shown. It may first add what lies <paramref name="here"/>.
    /// <paramref name="name"/> and either place together are a stored key.
    /// </summary>
    private delegate bool Uniting(string name, string there, string here);

    // Without an initial value, for the keys in the other files may be declared before it.
    private static List<OwnKey> OwnKeys => field ??= [];

    /// <summary>Unites what another account has here with the progress shown, as each <see cref="OwnKey"/> says.</summary>
    public static void TakeAlongFrom(string accountId)
    {
        string drawer = DrawerOf(accountId);

        // All are asked before the first one moves, for some come only together.
        (string From, string To)[] moving = [.. OwnKeys.SelectMany(key => key.ComingFrom(drawer))];
        Array.ForEach(moving, keys => Encrypted.Move(keys.From, keys.To));
        Shared.WeeklyChallengeReward.Value = Encrypted.GetInt(WeeklyChallengeRewardKey);
    }

    /// <summary>Each account keeps its own. Levels, total score and coins are united by who shows the account's progress.</summary>
    private static bool Stays(string name, string there, string here) => false;

    private static bool MovesIfTrue(string name, string there, string here) => Encrypted.GetBool(name + there);

    /// <summary>For what could be claimed twice if it also stayed behind. Less than 0 stands for nothing.</summary>
    private static bool Sum(string name, string there, string here)
    {
        if (Encrypted.GetInt(name + there, -1) is not (>= 0 and int number))
            return false;

        Encrypted.SetInt(name + there, number + Math.Max(0, Encrypted.GetInt(name + here)));
        return true;
    }

    /// <summary>The account left keeps its own as well.</summary>
    private static bool Higher(string name, string there, string here)
    {
        if (Encrypted.GetInt(name + there) is int number && number > Encrypted.GetInt(name + here))
            Encrypted.SetInt(name + here, number);
        return false;
    }

    /// <summary>A list, of which <paramref name="join"/> gets the texts here and there.</summary>
    private static Uniting Joined(Func<string, string, string> join) => (name, there, here) =>
    {
        if (Encrypted.GetString(name + there) is not { Length: > 0 } list)
            return false;

        Encrypted.SetString(name + there, join(Encrypted.GetString(name + here), list));
        return true;
    };

    /// <summary>
    /// The key of a value that belongs to an account: each account has its own, and only those of <see cref="ProgressOwner"/> are seen.
    /// </summary>
    private sealed class OwnKey
    {
        private readonly Uniting _unite;

        /// <param name="name">If it ends in an underscore, a language follows.</param>
        /// <param name="unite">What becomes of the value in <see cref="TakeAlongFrom"/>.</param>
        public OwnKey(string name, Uniting unite)
        {
            (Name, _unite) = (name, unite);
            OwnKeys.Add(this);
        }

        public string Name { get; }

        private bool IsPerLanguage => Name.EndsWith('_');

        public static implicit operator string(OwnKey key) => key.Of(key.IsPerLanguage ? CurrentLanguage : "");

        public string Of(string ending) => Name + In(Shared.Drawer, ending);

        public IEnumerable<(string From, string To)> ComingFrom(string drawer) =>
            from ending in IsPerLanguage ? Languages : [""]
            let places = (There: In(drawer, ending), Here: In(Shared.Drawer, ending))
            where _unite(Name, places.There, places.Here)
            select (Name + places.There, Name + places.Here);

        private static string In(string drawer, string ending) => drawer.Length > 0 ? $"{ending}@{drawer}" : ending;
    }
}
