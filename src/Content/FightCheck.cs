using System.Globalization;

namespace VelkGame.Content;

/// <summary>
/// Reports rows that would break a fight or keep it from ending: references to missing fighters, skills, buffs or boards, and
/// waves that soldiers can't reach from every column.
/// </summary>
public sealed class FightCheck(TableSet tables)
{
    /// <summary>
    /// Minimum time that cleared items must take to disappear, in seconds. If they took less, the clear would end while players
    /// can still continue their combo.
    /// </summary>
    private const float MinClearTime = 0.29f;

    public void Run()
    {
        CheckRoles();
        CheckBuffs();
        CheckBoards();
        CheckDifficulties();
        CheckClearTimes();
        CheckWaves();
    }

    private void CheckRoles()
    {
        HashSet<int> skills = [.. tables.GetRows<RoleSkillListConfig>().Select(skill => skill.ID)];
        foreach (RoleListConfig role in tables.GetRows<RoleListConfig>())
        {
            // Characters that never fight don't have skills.
            if (role.NormalAttack == 0) continue;

            IEnumerable<int> passiveSkills = CityUtil.GetIntInt(role.AutoSkillList).Select(skill => skill.m_Value);
            int[] roleSkills = [role.NormalAttack, role.ProactiveSkill, .. passiveSkills];
            ReportMissing($"RoleListConfig[{role.RoleID}]", "skill", roleSkills, skills);
        }
    }

    private void CheckBuffs()
    {
        HashSet<int> buffs = [.. tables.GetRows<NewBuffListConfig>().Select(buff => buff.ID)];
        foreach (RoleSkillListConfig skill in tables.GetRows<RoleSkillListConfig>())
            ReportMissing($"RoleSkillListConfig[{skill.ID}]", "buff", GetFields(skill.BuffList, field: 0), buffs);

        // Buffs with this function trigger other buffs. For example, "16|0;21|8;23" triggers the buffs 21 and 23.
        string triggerPrefix = $"{(int)Buff_Fuction.BuffFucHatch}|";
        foreach (NewBuffListConfig buff in tables.GetRows<NewBuffListConfig>())
        {
            if (buff.Fuction.StartsWith(triggerPrefix, StringComparison.Ordinal))
                ReportMissing($"NewBuffListConfig[{buff.ID}]", "buff", GetFields(buff.Fuction, field: 1), buffs);

            // The duration includes the round in which the effect is cast, so a hero who's stunned for only one round wouldn't
            // miss a turn.
            if (buff is { IsControl: 1, MouBout: 1 })
                tables.Problems.Add($"NewBuffListConfig[{buff.ID}].MouBout: a control effect must last two rounds");
        }
    }

    private void CheckBoards()
    {
        HashSet<int> boards = [.. tables.GetRows<SceneDungeonChessboardConfig>().Select(board => board.ID)];
        foreach (NewSceneNodeListConfig node in tables.GetRows<NewSceneNodeListConfig>())
            ReportMissing($"NewSceneNodeListConfig[{node.DungeonID}, {node.Node}]", "board", [node.ChessboardInitialize], boards);
        foreach (DailyRaidConfig trial in tables.GetRows<DailyRaidConfig>())
            ReportMissing($"DailyRaidConfig[{trial.DungeonID}, {trial.Node}]", "board", [trial.ChessboardInitialize], boards);
    }

    private void CheckDifficulties()
    {
        HashSet<int> levels = [.. tables.GetRows<SceneDifficultyLevelConfig>().Select(level => level.Integral)];
        IEnumerable<int> neededLevels = Enumerable.Range(-FightEntry.MaxDifficulty, 2 * FightEntry.MaxDifficulty + 1);
        ReportMissing("SceneDifficultyLevelConfig", "level", neededLevels, levels);
    }

    private void CheckClearTimes()
    {
        foreach (ElementListConfig item in tables.GetRows<ElementListConfig>().Where(item => item.DelTime <= MinClearTime))
            tables.Problems.Add($"ElementListConfig[{item.ElementID}].DelTime: it must be above {MinClearTime}");
    }

    /// <summary>
    /// Reports monsters that don't exist, and waves that leave a column of the board without a monster above it, because soldiers
    /// from that column couldn't attack.
    /// </summary>
    private void CheckWaves()
    {
        HashSet<int> roles = [.. tables.GetRows<RoleListConfig>().Select(role => role.RoleID)];
        ILookup<(int, int), string> columnsByPosition = tables.GetRows<FormationCoordinateConfig>()
            .ToLookup(position => (position.FormationID, position.PositionSort), position => position.SufferAttackRange);
        var waves = tables.GetRows<SceneDungeonMonsterConfig>().GroupBy(monster => (monster.MonsterGroupID, monster.Wave));
        foreach (var wave in waves)
        {
            (int group, int number) = wave.Key;
            string name = $"SceneDungeonMonsterConfig: wave {number} of group {group}";
            ReportMissing(name, "role", wave.Select(monster => monster.MonsterID), roles);

            IEnumerable<int> allColumns = Enumerable.Range(0, FightBoard.Columns);
            IEnumerable<int> reachableColumns =
                from monster in wave
                from columns in columnsByPosition[(monster.FormationID, monster.PositionSort)]
                from column in GetFields(columns, field: 0)
                select column;
            ReportMissing(name, "monster above column", allColumns, [.. reachableColumns]);
        }
    }

    private void ReportMissing(string row, string kind, IEnumerable<int> references, HashSet<int> existing) => tables.Problems
        .AddRange(references.Where(id => !existing.Contains(id)).Select(id => $"{row}: there is no {kind} {id}"));

    /// <summary>
    /// Returns one field of each item in a list such as "21;1|22;0". Fields are numbered from 0. Items without the field are
    /// skipped.
    /// </summary>
    private static IEnumerable<int> GetFields(string cell, int field) =>
        from item in cell.Split('|')
        let fields = item.Split(';')
        where fields.Length > field && fields[field] != ""
        select int.Parse(fields[field], CultureInfo.InvariantCulture);
}
