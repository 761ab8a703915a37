using Common;

namespace VelkGame;

/// <summary>One of the player's five teams, or an opponent's: who stands where, with which soldier, in which stance.</summary>
public sealed class FormationData
{
    public const int TeamCount = 5;
    public const int Positions = 5;
    private const int ItemPositions = 3;

    /// <summary>Player levels that unlock the helpers' slots.</summary>
    public static readonly int[] HelperUnlockLevels = [15, 20, 25, 30, 40];

    private readonly Dictionary<int, int> _soldierOfHero = [];
    private Team _serverTeam = new();

    private FormationData()
    {
    }

    /// <summary>The team's number, from 1.</summary>
    public int teamId { get; private set; }
    public bool isDefend { get; set; }
    public bool isFightTeam { get; set; }

    /// <summary>Changed since it was last saved.</summary>
    public bool isOperation { get; set; }

    /// <summary>The stance.</summary>
    public int EmbattleID { get; set; }

    /// <summary>Instance ids by position; 0 is an empty place. The soldier at a position fights beside the hero there.</summary>
    public List<int> heroList { get; } = Places(Positions);
    public List<int> soldierList { get; } = Places(Positions);
    public List<int> helpHeroList { get; } = Places(Positions);
    public List<int> itemList { get; } = Places(ItemPositions);

    /// <summary>The team as it travels, brought up to date.</summary>
    public Team Team
    {
        get
        {
            _serverTeam.formation = $"{Write(heroList)}|{Write(soldierList)}|{Write(helpHeroList)}";
            _serverTeam.itemStr = Write(itemList);
            _serverTeam.isDefend = isDefend ? IS_DEFEND.DEFEND : IS_DEFEND.UNDEFENDED;
            _serverTeam.isFightTeam = isFightTeam ? Team.IS_FIGHT_TEAM.FIGHT_TEAM : Team.IS_FIGHT_TEAM.FIGHT_TEAM_NONE;
            _serverTeam.fid = EmbattleID;
            return _serverTeam;
        }
    }

    /// <summary>An opponent's worth, as the arena shows it.</summary>
    public int arenaTargetPower { get; set; }

    public bool HeroIsNull => heroList.TrueForAll(uid => uid < 1);

    public static FormationData Create(Team team)
    {
        var formation = new FormationData();
        formation.Init(team);
        return formation;
    }

    /// <summary>An empty team. The first one fights and defends.</summary>
    public static FormationData Create(int id) => Create(new Team
    {
        orderId = id,
        fid = 1,
        isDefend = id == 1 ? IS_DEFEND.DEFEND : IS_DEFEND.UNDEFENDED,
        isFightTeam = id == 1 ? Team.IS_FIGHT_TEAM.FIGHT_TEAM : Team.IS_FIGHT_TEAM.FIGHT_TEAM_NONE,
    });

    /// <summary>Reads the team anew. Heroes keep the soldiers that they were bound to.</summary>
    public void Init(Team team)
    {
        _serverTeam = team;
        teamId = team.orderId;
        EmbattleID = Math.Max(1, team.fid);
        isDefend = team.isDefend == IS_DEFEND.DEFEND;
        isFightTeam = team.isFightTeam == Team.IS_FIGHT_TEAM.FIGHT_TEAM;

        string[] parts = team.formation.Split('|');
        Read(parts[0], heroList);
        Read(parts.ElementAtOrDefault(1), soldierList);
        Read(parts.ElementAtOrDefault(2), helpHeroList);
        Read(team.itemStr, itemList);
        for (int i = 0; i < Positions; i++) SetBindSoldier(heroList[i], soldierList[i]);
    }

    public int GetHeroByIndex(int index) => heroList[index];
    public int GetSoldierByIndex(int index) => soldierList[index];
    public int GetHelpHeroByIndex(int index) => helpHeroList[index];
    public int GetItemByIndex(int index) => itemList[index];

    /// <summary>
    /// Puts a hero at a position; it brings the soldier that it was last bound to, unless another hero has that one now.
    /// </summary>
    public void UpdateHeroByIndex(int index, int id)
    {
        heroList[index] = id;
        soldierList[index] = 0;
        int soldier = GetBindSoldierByHeroId(id);
        if (!soldierIsToTeam(soldier)) soldierList[index] = soldier;
        // Who fights himself can't help.
        if (id > 0 && helpHeroList.IndexOf(id) is >= 0 and var help) helpHeroList[help] = 0;
    }

    /// <summary>Two heroes change places, with their soldiers.</summary>
    public void ChangeHeroIndex(int index, int toIndex)
    {
        (heroList[index], heroList[toIndex]) = (heroList[toIndex], heroList[index]);
        (soldierList[index], soldierList[toIndex]) = (soldierList[toIndex], soldierList[index]);
    }

    public void UpdateSoldierByIndex(int index, int id)
    {
        soldierList[index] = id;
        if (id > 0) SetBindSoldier(heroList[index], id);
    }

    public void UpdateHelpHeroByIndex(int index, int id) => helpHeroList[index] = id;
    public void UpdateItemByIndex(int index, int id) => itemList[index] = id;

    public void SetBindSoldier(int heroId, int soldierId)
    {
        if (heroId > 0) _soldierOfHero[heroId] = soldierId;
    }

    public int GetBindSoldierByHeroId(int heroId) => _soldierOfHero.GetValueOrDefault(heroId);

    public int GetIndexByHeroId(int id) => heroList.IndexOf(id);

    public bool heroIsToTeam(int id) => heroList.Contains(id) || helpHeroList.Contains(id);

    public bool soldierIsToTeam(int id) => soldierList.Contains(id);

    /// <summary>Returns the bonus that helpers give each hero in the team, in units of 0.01%.</summary>
    public static long GetHelperBonus(IEnumerable<HeroDevelopData> helpers, FightPropertyType type) => helpers.Sum(helper =>
        (long)((helper.GetPorp(type)?.m_TrueValue ?? 0) * (helper.m_QualityUpConfig?.InheritRatio ?? 0)));

    /// <summary>The soldiers that can fight beside heroes of an element.</summary>
    public static List<SoldierDevelopData> GetSoldierListFiltrate(IEnumerable<SoldierDevelopData> list, int color) =>
        [.. list.Where(soldier => soldier.m_Element == color)];

    private static List<int> Places(int count) => [.. new int[count]];

    private static string Write(List<int> places) => string.Join(';', places);

    /// <summary>Fills the positions from a text of ids; what is missing or no number leaves its place empty.</summary>
    private static void Read(string? text, List<int> places)
    {
        string[] ids = text?.Split(';') ?? [];
        for (int i = 0; i < places.Count; i++) places[i] = i < ids.Length && int.TryParse(ids[i], out int id) ? id : 0;
    }
}
