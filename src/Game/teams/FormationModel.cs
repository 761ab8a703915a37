namespace VelkGame;

/// <summary>The player's five teams, their stances, and the current state of the team screen.</summary>
/// <param name="getResearchLevel">
/// Returns the level to which the player has researched a technology. Technologies unlock the levels of the stances.
/// </param>
public sealed class FormationModel(ConfigDataMgr config, Func<int, int> getResearchLevel)
{
    /// <summary>Can be passed as a slot's index to refer to the slot that's being edited.</summary>
    public const int CurrentSlot = -1;

    /// <summary>The teams as they're saved on the server, by team number.</summary>
    private readonly Dictionary<int, Common.Team> _savedTeams = [];

    /// <summary>Number of the team on the screen, from 1.</summary>
    public int currPageIndex { get; set; } = 1;
    public EmFormationOpeation currOperation { get; set; }

    /// <summary>Index of the slot that's being edited.</summary>
    public int currIdnex { get; set; }
    public EmSortType currSortType { get; set; } = EmSortType.rating;

    public Dictionary<int, FormationData> formationList { get; } =
        Enumerable.Range(1, FormationData.TeamCount).ToDictionary(id => id, FormationData.Create);

    /// <summary>All levels of each stance, lowest first.</summary>
    public Dictionary<int, List<FormationPreData>> preFormationList =>
        field ??= FormationPreData.GetLevelsByStance(config, getResearchLevel);

    public FormationData GetFormationData(int id) => formationList[id];

    public FormationData GetCurrFormationData() => formationList[currPageIndex];

    public List<FormationData> GetFormationList() => [.. formationList.Values];

    public FormationData? GetDefFormationData() => GetFormationList().Find(team => team.isDefend);

    /// <summary>Returns the team that the player fights with, or the first one if none is selected.</summary>
    public FormationData GetDefaultFormationData() => GetFormationList().Find(team => team.isFightTeam) ?? formationList[1];

    /// <summary>Selects the team that the player fights with. Marks both the old and the new team as unsaved.</summary>
    public void SetFightTeam(int id)
    {
        foreach (FormationData team in formationList.Values)
        {
            bool fights = team.teamId == id;
            if (team.isFightTeam == fights) continue;

            team.isFightTeam = fights;
            team.isOperation = true;
        }
    }

    /// <summary>Selects the defense team. Marks both the old and the new team as unsaved.</summary>
    public void SetDefend(int id)
    {
        foreach (FormationData team in formationList.Values)
        {
            bool defends = team.teamId == id;
            if (team.isDefend == defends) continue;

            team.isDefend = defends;
            team.isOperation = true;
        }
    }

    /// <summary>
    /// Puts a hero, soldier or item into a slot of the current team, depending on what the player is selecting. Marks the team as
    /// unsaved.
    /// </summary>
    public void UpdateFormation(int id, int position = CurrentSlot)
    {
        FormationData team = GetCurrFormationData();
        int index = GetIndexOrCurrent(position);
        team.isOperation = true;
        switch (currOperation)
        {
            case EmFormationOpeation.SelectHero:
                team.UpdateHeroByIndex(index, id);
                break;
            case EmFormationOpeation.SelectSoldier:
                team.UpdateSoldierByIndex(index, id);
                break;
            case EmFormationOpeation.SelectHelpHero:
                team.UpdateHelpHeroByIndex(index, id);
                break;
            case EmFormationOpeation.SelectItem:
                team.UpdateItemByIndex(index, id);
                break;
        }
    }

    public void UpdateFormationNum(int stance)
    {
        FormationData team = GetCurrFormationData();
        if (team.EmbattleID == stance) return;

        team.EmbattleID = stance;
        team.isOperation = true;
    }

    /// <summary>Swaps two heroes of the current team, along with their soldiers.</summary>
    public void ChangeHeroIndex(int index, int toIndex)
    {
        FormationData team = GetCurrFormationData();
        team.ChangeHeroIndex(index, toIndex);
        team.isOperation = true;
    }

    /// <summary>Returns the element of the hero in the slot that's being edited, or 0 if there's none.</summary>
    public int GetCurrHeroColor()
    {
        int uid = GetHeroIdByIndex(CurrentSlot);
        return PlayerContext.Instance.m_DevelopData.GetHero(uid, out HeroDevelopData? hero) ? hero.m_Element : 0;
    }

    /// <summary>Returns the teams with unsaved changes.</summary>
    public List<FormationData> GetOperationList() => GetFormationList().FindAll(team => team.isOperation);

    public void RestOperation()
    {
        foreach (FormationData team in formationList.Values) team.isOperation = false;
    }

    /// <summary>Updates the teams with the server's data, except for those with unsaved changes.</summary>
    public void SetTeamListReply(List<Common.Team> teams)
    {
        foreach (Common.Team team in teams)
        {
            // Store the server's version even if the team has unsaved changes, because the player may discard those changes.
            if (formationList.ContainsKey(team.orderId)) _savedTeams[team.orderId] = ProtocolSerializer.Clone(team);
        }

        IEnumerable<int> changedTeams = GetOperationList().Select(team => team.teamId);
        RestoreSavedTeams(teams.Select(team => team.orderId).Except(changedTeams));
    }

    /// <summary>Discards all unsaved changes.</summary>
    public void RestTeamList()
    {
        RestoreSavedTeams(_savedTeams.Keys);
        RestOperation();
    }

    private void RestoreSavedTeams(IEnumerable<int> numbers)
    {
        foreach (int number in numbers)
        {
            if (_savedTeams.TryGetValue(number, out Common.Team? saved))
                formationList[number].Init(ProtocolSerializer.Clone(saved));
        }
    }

    /// <summary>
    /// Returns the highest level of a stance that the player has unlocked, or the lowest level if none is unlocked. Returns null
    /// if the stance doesn't exist.
    /// </summary>
    public FormationPreData? GetFormationPreData(int stance) =>
        FormationPreData.FindHighestUnlockedLevel(preFormationList, stance);

    public List<FormationPreData> GetPreFormationList() =>
        [.. preFormationList.Keys.Select(GetFormationPreData).OfType<FormationPreData>()];

    /// <summary>Returns the numbers of the teams that a hero is in, such as "1 3 ".</summary>
    public string GetHeroStrForTeams(int heroId) => JoinTeamNumbers(team => team.heroIsToTeam(heroId));

    public string GetSoldierStrForTeams(int soldierId) => JoinTeamNumbers(team => team.soldierIsToTeam(soldierId));

    public int GetHeroIdByIndexAndTeamId(int index, int teamId) => formationList[teamId].GetHeroByIndex(GetIndexOrCurrent(index));
    public int GetHeroIdByIndex(int index) => GetCurrFormationData().GetHeroByIndex(GetIndexOrCurrent(index));
    public int GetHelpHeroIdByIndex(int index) => GetCurrFormationData().GetHelpHeroByIndex(GetIndexOrCurrent(index));
    public int GetSoldierIdByIndex(int index) => GetCurrFormationData().GetSoldierByIndex(GetIndexOrCurrent(index));

    private int GetIndexOrCurrent(int index) => index < 0 ? currIdnex : index;

    private string JoinTeamNumbers(Func<FormationData, bool> isMatch) =>
        string.Concat(formationList.Values.Where(isMatch).Select(team => $"{team.teamId} "));
}
