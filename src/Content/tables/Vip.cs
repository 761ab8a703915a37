namespace VelkGame.Content;

/// <summary>What each VIP level grants.</summary>
static class VipTables
{
    private const int TopLevel = 15;

    public static void Write(TableSet t)
    {
        int exp = 0;
        for (int level = 0; level <= TopLevel; level++)
        {
            int upExp = level == TopLevel ? 0 : 100 * (level + 1) * (level + 1);
            t.Add(
                new VipPrivilegeConfig
                {
                    VipLevel = level, TotalExp = exp, UpExp = upExp, Name = $"VIP {level}", Icon = "icon-vip",
                    PVEStaminaExtraTop = 10 * level, TitanStaminaExtraTop = level / 5, PVPStaminaExtraTop = level / 3,
                    PVEStaminaBuyTime = 2 + level, TitanStaminaBuyTime = 1 + level / 3, PVPStaminaBuyTime = 2 + level / 2,
                    SkillPointsExtraTop = level, SkillPointsCDTimeReduce = 10 * level,
                    PrivilegeCityBuildingSwitch = level >= 3 ? 1 : 0, CityBuildingFreeTime = 300 + 60 * level,
                    TechStudySpeedAdd = 200 * level, HeroDrillSpeedAdd = 200 * level, SoldierDrillSpeedAdd = 200 * level,
                    CroplandOutputAdd = 200 * level, MineOutputAdd = 200 * level,
                    AllianceTaskShowNumber = 4 + level / 4, AllianceTaskAutoFinishSwitch = level >= 6 ? 1 : 0,
                    DungeonResetTime = 1 + level / 3, DungeonAutoCombatSwitch = 1, DungeonCombatResSwitch = 1,
                },
                level);
            exp += upExp;
        }
        // Every day with the game counts, and more so after two weeks and after a month.
        for (int day = 1; day <= 31; day++)
        {
            int award = day switch { < 15 => Math.Min(50 + 10 * day, 120), < 31 => 170, _ => 185 };
            t.Add(new VipExpAwardConfig { Day = day, VipExp = award }, day);
        }
    }
}
