using System.Diagnostics.CodeAnalysis;

namespace VelkGame;

public sealed partial class DevelopDataMgr
{
    private readonly OrderedDictionary<int, SoldierDevelopData> _soldiers = [];

    /// <summary>Adds or updates a soldier. If the soldier isn't new, raises an event for each change.</summary>
    public void AddOrUpdateSoldier(Common.Warrior soldier)
    {
        if (!GetSoldier(soldier.warriorId, out SoldierDevelopData? existing))
        {
            var added = new SoldierDevelopData(soldier, Config);
            _soldiers[soldier.warriorId] = added;
            added.InitFormationList();
            return;
        }

        int oldStars = existing.m_Stars;
        int oldLevel = existing.m_Level;
        int oldExp = existing.m_Exp;
        existing.UpdateSoldier(soldier);

        if (existing.m_Stars != oldStars)
        {
            bool isNewStar = existing.m_Stars > oldStars;
            EventManager.BrocastT(EMDevelopEventType.OnUpdateSoldier_Star, (existing, isNewStar));
        }
        if (existing.m_Level != oldLevel) EventManager.BrocastT(EMDevelopEventType.OnUpdateSoldier_Level, existing);
        if (existing.m_Exp != oldExp) EventManager.BrocastT(EMDevelopEventType.OnUpdateSoldier_Exp, existing);
    }

    public bool RemoveSoldier(int uid)
    {
        if (_soldiers.Remove(uid)) return true;
        Debug.LogError($"RemoveSoldier 未包含该UID的Data : {uid}");
        return false;
    }

    public bool GetSoldier(int uid, [NotNullWhen(true)] out SoldierDevelopData? soldier) =>
        _soldiers.TryGetValue(uid, out soldier);

    public IReadOnlyDictionary<int, SoldierDevelopData> GetSoldierData() => _soldiers;

    public int GetSameSoldierNum(int uid, int soldierId) => GetSameSoldierList(uid, soldierId).Count;

    /// <summary>Returns the player's soldiers of one kind, except for the soldier with the given instance ID.</summary>
    public List<SoldierDevelopData> GetSameSoldierList(int uid, int soldierId) =>
        [.. _soldiers.Values.Where(soldier => soldier.m_SoldierID == soldierId && soldier.m_Uid != uid)];

    /// <summary>Returns the soldiers that aren't in any team, except for the soldier with the given instance ID.</summary>
    public List<SoldierDevelopData> GetOtherSoldierListWithoutInTeam(int uid) =>
        [.. _soldiers.Values.Where(soldier => soldier.m_Uid != uid && soldier.m_FormationList.Count == 0)];

    /// <summary>
    /// Returns the soldiers that can be used up to level up the given soldier, starting with the least valuable.
    /// </summary>
    public List<SoldierDevelopData> GetSoldiersToConsume(int uid) =>
    [
        .. GetOtherSoldierListWithoutInTeam(uid)
            .OrderBy(soldier => soldier.m_Level > 1)
            .ThenBy(soldier => soldier.m_Rating)
            .ThenBy(soldier => soldier.m_Stars)
            .ThenBy(soldier => soldier.m_Level)
            .ThenByDescending(soldier => soldier.m_SoldierID),
    ];

    public void InitSoldierFormation()
    {
        foreach (SoldierDevelopData soldier in _soldiers.Values) soldier.InitFormationList();
    }

    public List<int> GetSoldierFormationList(int uid) => GetTeamNumbers(team => team.soldierIsToTeam(uid));
}
