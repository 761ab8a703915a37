namespace VelkGame;

/// <summary>Where a jump leads. Tables hold the numbers, and behind them what a comment names.</summary>
public enum JumpType
{
    Node = 1, // dungeon, node
    Campaign = 2,
    Arena = 3,
    Shop = 4, // shelf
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
    Building = 20, // kind, what is wanted there
    Upgrade = 21, // kind
    Build = 22, // kind
    BuyVigor = 23, // currency
    BuyVipPoints = 24,
    MissionsOverThis = 25, // tab
    Trials = 26,
}

/// <summary>Follows a jump and tells whether the screen that it came from may close.</summary>
/// <param name="arguments">The numbers behind the jump's type; a missing one is 0.</param>
/// <param name="closeUI">The screen it came from, for jumps that close it themselves.</param>
public delegate bool Jump(JumpArguments arguments, string? closeUI);

/// <summary>The numbers of a jump text.</summary>
public readonly struct JumpArguments(int[] fields)
{
    public int this[int index] => index + 1 < fields.Length ? fields[index + 1] : 0;
}

/// <summary>
/// The ways that data can name: "type;argument;argument" opens a screen, moves a map or points at a building.
/// Features register their types when the session begins; those that only open a screen are there from the start.
/// </summary>
public sealed class JumpTable : Singleton<JumpTable>
{
    private readonly Dictionary<JumpType, Jump> _jumps = [];

    public JumpTable() => ScreenJumps.AddTo(this);

    public void Register(JumpType type, Jump jump) => _jumps[type] = jump;

    internal void Follow(string param, string? closeUI)
    {
        int[] fields = [.. param.Split(';').Select(field => int.TryParse(field, out int value) ? value : -1)];
        if (!_jumps.TryGetValue((JumpType)fields[0], out Jump? jump))
        {
            Debug.LogError("未知的跳转参数===========" + param);
            TipsUtil.OpenNotAvailable();
        }
        else if (jump(new JumpArguments(fields), closeUI) && closeUI != null)
        {
            UIManager.Instance.CloseUI(closeUI);
        }
    }
}
