using Common;

namespace VelkGame;

/// <summary>A team of the player or an opponent, with its heroes, their soldiers, the helpers and the stance.</summary>
public sealed class FormationData
{
    public const int TeamCount = 5;
    public const int SlotCount = 5;
    private const int ItemSlotCount = 3;

    /// <summary>Player levels that unlock the helper slots.</summary>
    public static readonly int[] HelperUnlockLevels = [15, 20, 25, 30, 40];

    private readonly Dictionary<int, int> _soldiersByHero = [];
    private Team _serverTeam = new();

    private FormationData()
    {
    }

    /// <summary>The team's number, from 1.</summary>
    public int teamId { get; private set; }
    public bool isDefend { get; set; }
    public bool isFightTeam { get; set; }

    /// <summary>Whether the team has unsaved changes.</summary>
    public bool isOperation { get; set; }

    /// <summary>ID of the stance.</summary>
    public int EmbattleID { get; set; }

    /// <summary>
    /// Instance IDs of the heroes by slot, with 0 for an empty slot. The soldier with the same index in <see cref="soldierList"/>
    /// fights next to the hero.
    /// </summary>
    public List<int> heroList { get; } = CreateEmptySlots(SlotCount);
    public List<int> soldierList { get; } = CreateEmptySlots(SlotCount);
    public List<int> helpHeroList { get; } = CreateEmptySlots(SlotCount);
    public List<int> itemList { get; } = CreateEmptySlots(ItemSlotCount);

    /// <summary>The team as it's sent to the server, including unsaved changes.</summary>
    public Team Team
    {
        get
        {
            _serverTeam.formation = $"{FormatSlots(heroList)}|{FormatSlots(soldierList)}|{FormatSlots(helpHeroList)}";
            _serverTeam.itemStr = FormatSlots(itemList);
            _serverTeam.isDefend = isDefend ? IS_DEFEND.DEFEND : IS_DEFEND.UNDEFENDED;
            _serverTeam.isFightTeam = isFightTeam ? Team.IS_FIGHT_TEAM.FIGHT_TEAM : Team.IS_FIGHT_TEAM.FIGHT_TEAM_NONE;
            _serverTeam.fid = EmbattleID;
            return _serverTeam;
        }
    }

    /// <summary>Power of an opponent's team in the arena.</summary>
    public int arenaTargetPower { get; set; }

    public bool HeroIsNull => heroList.TrueForAll(uid => uid < 1);

    public static FormationData Create(Team team)
    {
        var formation = new FormationData();
        formation.Init(team);
        return formation;
    }

    /// <summary>Creates an empty team. At first, team 1 is used for both attack and defense.</summary>
    public static FormationData Create(int id) => Create(new Team
    {
        orderId = id,
        fid = 1,
        isDefend = id == 1 ? IS_DEFEND.DEFEND : IS_DEFEND.UNDEFENDED,
        isFightTeam = id == 1 ? Team.IS_FIGHT_TEAM.FIGHT_TEAM : Team.IS_FIGHT_TEAM.FIGHT_TEAM_NONE,
    });

    /// <summary>Replaces the team with the server's data, but remembers which soldier was last assigned to each hero.</summary>
    public void Init(Team team)
    {
        _serverTeam = team;
        teamId = team.orderId;
        EmbattleID = Math.Max(1, team.fid);
        isDefend = team.isDefend == IS_DEFEND.DEFEND;
        isFightTeam = team.isFightTeam == Team.IS_FIGHT_TEAM.FIGHT_TEAM;

        // The text contains the IDs of the heroes, soldiers and helpers, such as "1;2;3;0;0|4;5;0;0;0|6;0;0;0;0".
        string[] parts = team.formation.Split('|');
        ParseSlots(parts[0], heroList);
        ParseSlots(parts.ElementAtOrDefault(1), soldierList);
        ParseSlots(parts.ElementAtOrDefault(2), helpHeroList);
        ParseSlots(team.itemStr, itemList);

        for (int i = 0; i < SlotCount; i++) SetBindSoldier(heroList[i], soldierList[i]);
    }

    public int GetHeroByIndex(int index) => heroList[index];
    public int GetSoldierByIndex(int index) => soldierList[index];
    public int GetHelpHeroByIndex(int index) => helpHeroList[index];
    public int GetItemByIndex(int index) => itemList[index];

    /// <summary>
    /// Puts a hero into a slot, along with the soldier that was last assigned to the hero. If that soldier is already in a
    /// different slot of the team, the hero gets no soldier.
    /// </summary>
    public void UpdateHeroByIndex(int index, int id)
    {
        heroList[index] = id;
        // Remove the previous hero's soldier first, because it may be the one that was last assigned to the new hero.
        soldierList[index] = 0;
        int lastSoldier = GetBindSoldierByHeroId(id);
        if (!soldierIsToTeam(lastSoldier)) soldierList[index] = lastSoldier;

        // A hero can't fight and help at the same time.
        int helperIndex = id > 0 ? helpHeroList.IndexOf(id) : -1;
        if (helperIndex >= 0) helpHeroList[helperIndex] = 0;
    }

    /// <summary>Swaps two heroes, along with their soldiers.</summary>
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
        if (heroId > 0) _soldiersByHero[heroId] = soldierId;
    }

    public int GetBindSoldierByHeroId(int heroId) => _soldiersByHero.GetValueOrDefault(heroId);

    public int GetIndexByHeroId(int id) => heroList.IndexOf(id);

    public bool heroIsToTeam(int id) => heroList.Contains(id) || helpHeroList.Contains(id);

    public bool soldierIsToTeam(int id) => soldierList.Contains(id);

    /// <summary>Returns how much the helpers add to an attribute of each hero in the team, multiplied by 10,000.</summary>
    public static long GetHelperBonus(IEnumerable<HeroDevelopData> helpers, FightPropertyType type)
    {
        long total = 0;
        foreach (HeroDevelopData helper in helpers)
        {
            float value = helper.GetPorp(type)?.m_TrueValue ?? 0;
            int ratio = helper.m_QualityUpConfig?.InheritRatio ?? 0;
            total += (long)(value * ratio);
        }
        return total;
    }

    /// <summary>Returns the soldiers of the given element. Soldiers can only fight next to heroes of the same element.</summary>
    public static List<SoldierDevelopData> GetSoldierListFiltrate(IEnumerable<SoldierDevelopData> list, int color) =>
        [.. list.Where(soldier => soldier.m_Element == color)];

    private static List<int> CreateEmptySlots(int count) => [.. new int[count]];

    private static string FormatSlots(List<int> slots) => string.Join(';', slots);

    /// <summary>Fills the slots from a list of IDs. Slots with missing or invalid IDs stay empty.</summary>
    private static void ParseSlots(string? text, List<int> slots)
    {
        string[] ids = text?.Split(';') ?? [];
        for (int i = 0; i < slots.Count; i++)
        {
            bool isValid = int.TryParse(ids.ElementAtOrDefault(i), out int id);
            slots[i] = isValid ? id : 0;
        }
    }
}
