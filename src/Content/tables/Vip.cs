/*
 * Builds the VIP tables: one row per level with its privileges and chests, the texts that describe
 * the privileges, the daily login experience, and the coins that give VIP experience. Write runs
 * the four steps, which all add to the same TableSet. The Privileges array links the first two:
 * its order numbers both the entries in each level's ShowList and the description rows, and its
 * delegates read the displayed values from a finished level row.
 */
using Common;

namespace VelkGame.Content;

/// <summary>The privileges of each VIP level.</summary>
static class VipTables
{
    private const int MaxLevel = 15;
    /// <summary>
    /// Ways to display a privilege. The numbers themselves are written to ShowList and DisplayMode,
    /// so changing one changes the data and not just this code.
    /// </summary>
    private const int Number = 0, Rate = 1, Switch = 2;

    /// <summary>
    /// VIP privileges in the order in which players see them, and how their values are displayed. The texts are numbered in the
    /// same order.
    /// </summary>
    private static readonly (int Kind, Func<VipPrivilegeConfig, int> Value)[] Privileges =
    [
        (Number, row => row.CityBuildingFreeTime / 60), (Switch, row => row.PrivilegeCityBuildingSwitch),
        (Number, row => row.PVEStaminaExtraTop), (Number, row => row.PVEStaminaBuyTime),
        (Number, row => row.DungeonResetTime),
        (Number, row => row.SkillPointsExtraTop), (Number, row => row.SkillPointsCDTimeReduce),
        (Rate, row => row.TechStudySpeedAdd), (Rate, row => row.HeroDrillSpeedAdd), (Rate, row => row.SoldierDrillSpeedAdd),
        (Rate, row => row.CroplandOutputAdd), (Rate, row => row.MineOutputAdd),
        (Number, row => row.PVPStaminaExtraTop), (Number, row => row.PVPStaminaBuyTime),
        (Number, row => row.TitanStaminaExtraTop), (Number, row => row.TitanStaminaBuyTime),
        (Switch, row => row.AllianceTaskAutoFinishSwitch), (Number, row => row.AllianceTaskShowNumber),
    ];

    public static void Write(TableSet tables)
    {
        WriteLevels(tables);
        WriteDescriptions(tables);
        WriteDailyExp(tables);
        WriteVipCoins(tables);
    }

    private static void WriteLevels(TableSet tables)
    {
        // Running total of the experience needed to reach the current level. It's stored in the
        // row before the level's own UpExp is added, so level 0 starts at 0.
        int exp = 0;
        for (int level = 0; level <= MaxLevel; level++)
        {
            // The step to the next level grows with the square of that level's number: 100 from
            // level 0, then 400, then 900, which makes the totals 0, 100, 500 and 1400 for levels
            // 0 to 3. The last level has no next one, so its step is 0.
            int upExp = level == MaxLevel ? 0 : 100 * (level + 1) * (level + 1);
            var row = new VipPrivilegeConfig
            {
                VipLevel = level,
                TotalExp = exp,
                UpExp = upExp,
                Name = $"VIP {level}",
                Icon = "icon-vip",
                PVEStaminaExtraTop = 10 * level,
                TitanStaminaExtraTop = level / 5,
                PVPStaminaExtraTop = level / 3,
                PVEStaminaBuyTime = 2 + level,
                TitanStaminaBuyTime = 1 + level / 3,
                PVPStaminaBuyTime = 2 + level / 2,
                SkillPointsExtraTop = level,
                SkillPointsCDTimeReduce = 10 * level,
                PrivilegeCityBuildingSwitch = level >= 3 ? 1 : 0,
                CityBuildingFreeTime = 300 + 60 * level,
                TechStudySpeedAdd = 200 * level,
                HeroDrillSpeedAdd = 200 * level,
                SoldierDrillSpeedAdd = 200 * level,
                CroplandOutputAdd = 200 * level,
                MineOutputAdd = 200 * level,
                AllianceTaskShowNumber = 4 + level / 4,
                AllianceTaskAutoFinishSwitch = level >= 6 ? 1 : 0,
                DungeonResetTime = 1 + level / 3,
                DungeonAutoCombatSwitch = 1,
                DungeonCombatResSwitch = 1,
            };
            // Must come after the initializer, because the delegates read the row's other fields.
            // Each entry holds the position, the kind and the value. At level 2, the free building
            // time is 300 + 120 = 420, which is divided by 60, so the list starts with the entry
            // "1;0;7".
            row.ShowList = Cell.List(Privileges.Select((privilege, i) => $"{i + 1};{privilege.Kind};{privilege.Value(row)}"));

            // Level 0 gets no chests, so its three chest fields keep their default values.
            bool hasChests = level > 0;
            if (hasChests)
            {
                row.EverydayBox = ChestTables.WriteDailyChest(tables, level);
                (row.PayBox, row.PayBoxPrice) = ChestTables.WritePremiumChest(tables, level);
            }
            tables.Add(row, level);
            exp += upExp;
        }
    }

    private static void WriteDescriptions(TableSet tables)
    {
        // Counts from 1 to match the numbers in ShowList, hence the i - 1 for the array. Moving a
        // privilege also means moving its text, since the text keys follow the position.
        for (int i = 1; i <= Privileges.Length; i++)
        {
            tables.Add(new VipPrivilegeDescribeConfig
            {
                ID = i,
                Sort = i,
                DisplayMode = Privileges[i - 1].Kind,
                Name = $"VipPrivilege{i}",
                Describe = $"VipPrivilege{i}",
            }, i);
        }
    }

    /// <summary>
    /// Writes the VIP experience for logging in on consecutive days. The amount increases until the 31st day and then stays the
    /// same.
    /// </summary>
    private static void WriteDailyExp(TableSet tables)
    {
        for (int day = 1; day <= 31; day++)
        {
            // The arms are tested from top to bottom, so each needs only an upper bound. Day 1
            // gives 60 and day 7 gives 120, which stays until day 14; days 15 to 30 give 170, and
            // day 31 gives 185.
            int award = day switch { <= 7 => 50 + 10 * day, < 15 => 120, < 31 => 170, _ => 185 };
            tables.Add(new VipExpAwardConfig { Day = day, VipExp = award }, day);
        }
    }

    /// <summary>Writes the VIP coins, which give VIP experience. Each point costs a diamond.</summary>
    private static void WriteVipCoins(TableSet tables)
    {
        (int Item, int Points)[] coins = [(Goods.VipCoin, 50), (Goods.VipMedal, 500)];
        // The position in the array also determines the picture, the stars and the key of the
        // purchase row: the first coin has coin-vip-1, 3 stars and key 1.
        for (int i = 0; i < coins.Length; i++)
        {
            (int item, int points) = coins[i];
            new Item(item, ItemBase.ItemType.ItemMaterial, $"coin-vip-{i + 1}")
            {
                Star = 3 + i,
                Value = $"{points}",
                Describe = "VipCoinDescribe",
                IsUsable = true,
                Sources = [Item.Shop],
            }.AddTo(tables);
            // The points serve as the price too, so the coin worth 500 points costs 500 diamonds.
            string price = Cell.Amount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, points);
            tables.Add(new VipExpBuyListConfig { ItemID = item, Consume = price }, i + 1);
        }
    }
}
