/*
 * Fills the tables that concern the player's account: levels, feature unlocks, rising prices,
 * portraits with their frames, and the clan and language options. Write runs one method per topic,
 * and each adds its rows to the TableSet it is given. Levels and feature unlocks are both built
 * from the Functions list, which keeps the two tables in agreement. Portraits are partly derived
 * from role rows that are already in the TableSet, so the heroes must have been added before Write
 * is called.
 */
using Common;
using static Common.CURRENCY_TYPE;

namespace VelkGame.Content;

static class PlayerTables
{
    /// <summary>
    /// The row for this level gets 0 as the experience for the next one. A feature with a higher
    /// unlock level would appear in no level row.
    /// </summary>
    private const int MaxLevel = 60;

    /// <summary>Features that are unlocked by the player's level.</summary>
    private static readonly (int Id, int Level, string Name, string Picture)[] Functions =
    [
        (108, 3, "FunctionSkills", "icon-scroll"),
        (201, 4, Texts.FiveDayChallenge, "icon-activities"),
        (ProgressionRules.HeroStarsFunction, 5, "FunctionHeroStars", "icon-star"),
        (ProgressionRules.SoldierStarsFunction, 8, "FunctionSoldierStars", "icon-soldiers"),
        (106, 10, "FunctionDraugs", "icon-skull"),
        (ProgressionRules.InheritanceFunction, 15, "FunctionInheritance", "rune-inherit"),
    ];

    public static void Write(TableSet tables)
    {
        WriteLevels(tables);
        WriteUnlockableFeatures(tables);
        WritePrices(tables);
        WritePortraits(tables);
        WriteFrames(tables);
        WriteClanAndLanguageOptions(tables);
    }

    /// <summary>Writes the player levels. The first ones take a few fights each, and the last ones several days.</summary>
    private static void WriteLevels(TableSet tables)
    {
        // Experience needed to reach the current level from level 1: 0 for level 1, 12 for level
        // 2, and 12 + 19 = 31 for level 3.
        int total = 0;
        for (int level = 1; level <= MaxLevel; level++)
        {
            // Features that share a level all end up in that level's row. Most levels unlock
            // nothing, and their rows get "0" instead of an empty list.
            int[] unlockedFunctions = [.. Functions.Where(function => function.Level == level).Select(function => function.Id)];
            // Experience for the next level: 12 at level 1, 138 at level 10, and 3376 at level 59.
            int experience = level == MaxLevel ? 0 : (int)(8 + 4 * level + 0.9 * level * level);
            // 5 below level 10, 10 below level 20, 15 below level 30, and so on.
            int diamonds = 5 + level / 10 * 5;
            tables.Add(
                new PlayerLevelUpConfig
                {
                    Level = level,
                    UpExp = experience,
                    TotalExp = total,
                    StaminaTop = 60 + 2 * level,
                    StaminaSaveTop = 999,
                    SoldierTop = 100 + 5 * level,
                    UpAward = Cell.List(Cell.Amount(CURRENCY_TYPE_VIGOR, 30), Cell.Amount(CURRENCY_TYPE_DIAMOND, diamonds)),
                    UnlockFunction = unlockedFunctions.Length == 0 ? "0" : Cell.Numbers(unlockedFunctions),
                    TalkAmountTop = 50 + level,
                    RoleLevelCeiling = level + 10,
                },
                level);
            // Added after the row is written, so that TotalExp excludes the level's own UpExp. The
            // sum uses the truncated values, so it matches the UpExp column exactly.
            total += experience;
        }
    }

    private static void WriteUnlockableFeatures(TableSet tables)
    {
        foreach ((int id, int level, string name, string picture) in Functions)
            tables.Add(new FunctionUnlockListConfig { FunctionID = id, PlayerLevel = level, Name = name, Icon = picture }, id);
    }

    /// <summary>
    /// Writes the prices of things that players can buy or refresh several times a day. Each purchase raises the price, up to a
    /// maximum. For example, skill points cost 20 diamonds the first time, 40 the second time, and never more than 200.
    /// </summary>
    private static void WritePrices(TableSet tables)
    {
        // There is one row per purchase number, and no row beyond the 20th.
        for (int time = 1; time <= 20; time++)
        {
            // Unlike the other prices, this one rises in steps: purchases 1 to 3 cost 20, 4 to 6
            // cost 40, and later ones 60.
            int vigorPrice = time switch { <= 3 => 20, <= 6 => 40, _ => 60 };
            tables.Add(
                new CommonTimeConsumeConfig
                {
                    Time = time,
                    SkillPointsBuy = FormatPrice(CURRENCY_TYPE_DIAMOND, 20, 200),
                    ResurgenceBuy = FormatPrice(CURRENCY_TYPE_DIAMOND, 20, 200),
                    CommonShopRefresh = FormatPrice(CURRENCY_TYPE_DIAMOND, 10, 100),
                    ArenaShopRefresh = FormatPrice(CURRENCY_TYPE_PVP_MONEY, 20, 200),
                    AllianceShopRefresh = FormatPrice(CURRENCY_TYPE_UNION_MONEY, 20, 200),
                    AllianceTaskRefresh = FormatPrice(CURRENCY_TYPE_DIAMOND, 10, 50),
                    VipShopRefresh = FormatPrice(CURRENCY_TYPE_DIAMOND, 20, 200),
                    PVEStaminaBuy = Cell.Amount(CURRENCY_TYPE_DIAMOND, vigorPrice),
                    PVPStaminaBuy = FormatPrice(CURRENCY_TYPE_DIAMOND, 20, 200),
                    TitanStaminaBuy = FormatPrice(CURRENCY_TYPE_DIAMOND, 50, 200),
                    DungeonResetBuy = FormatPrice(CURRENCY_TYPE_DIAMOND, 20, 100),
                    DraugRinseCon = Math.Min(10 + 5 * time, 60),
                },
                time);

            // Declared inside the loop because it uses the current time. With a first price of 50
            // and a maximum of 200, the prices are 50, 100, 150, and then 200 from the fourth
            // purchase on.
            string FormatPrice(CURRENCY_TYPE currency, int first, int max) => Cell.Amount(currency, Math.Min(first * time, max));
        }
    }

    /// <summary>Writes the portraits that players can choose from. Each hero unlocks one.</summary>
    private static void WritePortraits(TableSet tables)
    {
        const int portrait = 1, basicGroup = 1, heroGroup = 2;
        // These get the IDs 101 to 108. They share a table with the frames, which start at 201,
        // and with the hero portraits, which use role IDs, so the ranges must not overlap.
        for (int i = 1; i <= 8; i++) AddPortraitOrFrame(tables, 100 + i, portrait, basicGroup, $"portrait-{i}", HeadUnlock.Free);

        // Monsters are in the same role table, but WriteMonster sets no FragmentID, and the filter
        // keeps only roles that have one. The query runs lazily during the loop below, which adds
        // rows of a different type.
        IEnumerable<RoleListConfig> heroes = tables.GetRows<RoleListConfig>().Where(role => role.FragmentID != 0);
        foreach (RoleListConfig hero in heroes)
            AddPortraitOrFrame(tables, hero.RoleID, portrait, heroGroup, hero.Head, HeadUnlock.Hero);
    }

    /// <summary>Writes the portrait frames. Most of them require an arena grade or a VIP level.</summary>
    private static void WriteFrames(TableSet tables)
    {
        const int frame = 2, basicGroup = 1, arenaGroup = 2, vipGroup = 3;
        // Shared by the calls to AddFrame, so their order decides IDs and pictures: 201 to 204 are
        // free, 205 to 208 need an arena grade, and 209 to 212 a VIP level. A frame inserted in
        // the middle would renumber those after it.
        int frameCount = 0;
        for (int i = 0; i < 4; i++) AddFrame(basicGroup, HeadUnlock.Free, requiredLevel: 0);
        foreach (int grade in (int[])[2, 4, 6, 8]) AddFrame(arenaGroup, HeadUnlock.ArenaGrade, grade);
        foreach (int level in (int[])[3, 6, 9, 12]) AddFrame(vipGroup, HeadUnlock.VipLevel, level);

        void AddFrame(int group, HeadUnlock condition, int requiredLevel)
        {
            // Counted up first, so the first frame is 201 with the picture "frame-1".
            frameCount++;
            AddPortraitOrFrame(tables, 200 + frameCount, frame, group, $"frame-{frameCount}", condition, requiredLevel);
        }
    }

    /// <summary>
    /// Unlock combines the condition with its level, so arena grade 2 and VIP level 3 differ by the
    /// first number. Conditions without a level leave it at 0.
    /// </summary>
    private static void AddPortraitOrFrame(
        TableSet tables, int id, int type, int group, string picture, HeadUnlock condition, int requiredLevel = 0) => tables.Add(
        new PlayerHeadConfig
        {
            HeadID = id,
            Type = type,
            classify = group,
            Icon = picture,
            Unlock = Cell.Numbers((int)condition, requiredLevel),
        },
        id);

    private static void WriteClanAndLanguageOptions(TableSet tables)
    {
        const int nation = 1, language = 2;
        // The position determines Sort, which is part of the row's key, so reordering the flags
        // gives them different keys. Each entry also needs a matching name text and picture, such
        // as "Flag_wolf" and "flag-wolf".
        string[] flags = ["wolf", "bear", "stag", "owl", "ship", "oak", "peak", "whale"];

        for (int i = 0; i < flags.Length; i++) Add(nation, i + 1, $"Flag_{flags[i]}", "flag-" + flags[i], "");
        // Sort starts at 1 again, which is possible because the key consists of both type and
        // sort. The pictures are borrowed from the clan flags.
        Add(language, 1, "Language_en-US", "flag-ship", "en-US");
        Add(language, 2, "Language_de-DE", "flag-oak", "de-DE");

        // The type selects the texts of the confirmation prompt. Choosing a language is confirmed
        // with the restart text, and choosing a clan with a plain OK.
        void Add(int type, int sort, string name, string picture, string value) => tables.Add(
            new NationalityLanguageSettingConfig
            {
                Type = type,
                Sort = sort,
                IsShow = 1,
                Acronym = value,
                Name = name,
                Icon = picture,
                Value = value,
                SwitchPrompt = type == nation ? "ClanSwitchPrompt" : "LanguageSwitchPrompt",
                SwitchTitle = type == nation ? "ClanSwitchTitle" : "LanguageSwitchTitle",
                SwitchConfirm = type == nation ? Texts.Ok : Texts.Restart,
                SwitchCancel = Texts.Cancel,
            },
            type, sort);
    }
}
