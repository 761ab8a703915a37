namespace VelkGame;

/// <summary>Types of links in tables. The comments list the arguments of each type.</summary>
public enum JumpType
{
    Node = 1, // dungeon, node
    Campaign = 2,
    Arena = 3,
    Shop = 4, // tab
    Heroes = 8,
    Soldiers = 9,
    Vip = 10,
    LuckyDraw = 11,
    Ranking = 12,
    Alliance = 14,
    Events = 15,
    Event = 16, // tab
    Chapter = 17, // chapter
    Dungeon = 18, // dungeon
    Missions = 19, // tab
    Building = 20, // building type, function
    Upgrade = 21, // building type
    Build = 22, // building type
    BuyVigor = 23, // currency
    BuyVipPoints = 24,
    MissionsOnTop = 25, // tab
    Trials = 26,
}

/// <summary>Follows a link. Returns whether to close the screen that contains the link.</summary>
/// <param name="arguments">The numbers after the link's type. Missing ones are 0.</param>
/// <param name="closeUI">Name of the screen that contains the link, or null to keep that screen open.</param>
public delegate bool Jump(JumpArguments arguments, string? closeUI);

/// <summary>The arguments of a link: all numbers except for the first one, which is the link's type.</summary>
public readonly struct JumpArguments(int[] fields)
{
    public int this[int index] => index + 1 < fields.Length ? fields[index + 1] : 0;
}

/// <summary>
/// Follows links in tables, such as "20;3", which open a screen, move a map or point at a building. Features register the types
/// of their links when the session begins.
/// </summary>
public sealed class JumpTable : Singleton<JumpTable>
{
    private readonly Dictionary<JumpType, Jump> _jumps = [];

    public JumpTable() => ScreenJumps.RegisterAll(this);

    public void Register(JumpType type, Jump jump) => _jumps[type] = jump;

    /// <summary>Follows a link such as "20;3", which consists of the link's type and its arguments.</summary>
    /// <param name="closeUI">Name of the screen to close afterward; null for none.</param>
    internal void FollowLink(string param, string? closeUI)
    {
        int[] fields = [.. param.Split(';').Select(ParseField)];
        var type = (JumpType)fields[0];
        if (!_jumps.TryGetValue(type, out Jump? jump))
        {
            Debug.LogError("未知的跳转参数===========" + param);
            TipsUtil.OpenNotAvailable();
            return;
        }

        bool mustClose = jump(new JumpArguments(fields), closeUI);
        if (mustClose && closeUI != null) UIManager.Instance.CloseUI(closeUI);

        static int ParseField(string field) => int.TryParse(field, out int number) ? number : -1;
    }
}
