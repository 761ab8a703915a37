/*
 * Turns two lists of named numbers into rows of a single table, with the name as the key. Write
 * joins the lists and treats them alike, so the split only tells maintainers which values matter
 * and leaves no trace in the table. Because both lists share one set of keys, a name should occur
 * just once across the two. A few values come from constants of the chest and arena classes, so
 * they follow when those change.
 */
namespace VelkGame.Content;

/// <summary>Constants that code looks up by name, such as prices, limits and cooldowns.</summary>
static class CoefficientTables
{
    /// <summary>
    /// The names are plain strings, so the compiler doesn't notice when one no longer matches the
    /// code that looks it up. Some values are tied to other tables: AllianceMemberTop is 25, and
    /// the alliance hall's effect in CityLevelTables caps helpers at 24, which is one less, with a
    /// number of its own. Change both together. Values are floats, so whole numbers are exact only
    /// up to 16,777,216.
    /// </summary>
    private static readonly (string Name, float Value)[] Coefficients =
    [
        ("AllianceHeadRandomTop", 10), ("PlayerStaminaBuyPackNum", 50), ("PlayerStaminaCD", 600), ("SkillPointsLimit", 20),
        ("SkillPointsBuyPackNum", 20), ("SkillPointsCD", 300), ("ArenaStaminaTop", 6), ("ArenaStaminaBuyPackNum", 1),
        ("ArenaStaminaCD", 5400), ("PlayerRenameConsume", 50), ("BazaarExchangeRate", 2), ("BazaarExchangeUnit", 100),
        ("EverydayTaskRefreshTime", 0), ("AllianceCreateConsume", 50), ("AllianceBossStaminaTop", 3),
        ("AllianceBossStaminaBuyPackNum", 1), ("AllianceBossStaminaCD", 14400), ("AllianceMemberTop", 25),
        ("AllianceHelpGetAllianceCurrency", 30), ("AllianceHelpGetAllianceCurrencyTop", 200), ("AllianceTaskRefreshTime", 0),
        ("AllianceTaskRefreshCount", 5), ("FirstPayChest", ChestTables.FirstPurchaseChest), ("PhysicalGetTime1", 32400),
        ("PhysicalGetTime2", 75600), ("PhysicalGetValue", 30), ("InheritQualityTop", 5), ("InheritConsume", 500),
        ("InheritingItemConsume", 1), ("InheritQualityTop1", 4), ("FBReward", 100), ("SurveyReward", 100),
    ];

    /// <summary>Constants that code doesn't look up, because it has its own copies. Changing these has no effect.</summary>
    private static readonly (string Name, float Value)[] Unused =
    [
        ("comboTime", 0.69f), ("brightnessTime", 0.2f), ("brightnessWaitTime", 0.2f), ("fuseShowTime", 0.3f),
        ("createSoldierTime", 0.3f), ("scaleSoldierTime", 0.2f), ("soldierMoveSpeed", 1200), ("eneryMoveTimes", 0.75f),
        ("createItemTime", 0.25f), ("BgRollSpeed", 900), ("Bomb_BombTime", 1.4f), ("Bomb_RocketTime", 1),
        ("Rocket_RocketTime", 0.5f), ("ElementsBall_ElementsBallTime", 2), ("ElementsBall_BombTime", 2),
        ("ElementsBall_RocketTime", 2), ("Map_PropulsionTime", 0.75f), ("WaitForCreateNewItemsTime", 0.2f),
        ("ElementEnergy", 621), ("EnergyCeiling", 10000), ("ElementsBall_ConnectTime", 0.1f),
        ("ElementsBall_ConnectedTime", 0.5f), ("BaseAttackTime", 0.8f), ("DeathDeleteUITime", 0.5f), ("DeathSomkeTime", 0.35f),
        ("MinHurtRatio", 0.3f), ("SoldierHurtRatio", 0.1511f), ("SoldierHurtRatio_2", 0.1736f), ("MaxCritRatio", 1),
        ("MinCritStrength", 1.5f), ("MaxCritStrength", 2), ("MaxBlockRatio", 1), ("MinBlockStrength", 0.25f),
        ("MaxBlockStrength", 0.5f), ("MinFloatRandom", 0.95f), ("MaxFloatRandom", 1.05f), ("MaxToAllHarmStrength", 2),
        ("MaxToElementHarmStrength", 2), ("MaxToSexHarmStrength", 2), ("MaxToProfessionHarmStrength", 2),
        ("MaxBearAllHarmStrength", 2), ("MaxBearElementHarmStrength", 2), ("MaxBearSexHarmStrength", 2),
        ("MaxBearProfessionHarmStrength", 2), ("MaxDrainsRatio", 1), ("MaxReboundRatio", 1), ("ElementEnergy_2", 714),
        ("MaxNormalEnergyGatherStrength", 2), ("MaxMissrEnergyGatherStrength", 3), ("MaxEnergyRoundRecover", 10000),
        ("ArenaEnemyEnergyRoundRecover", 1000), ("MonsterByHarmEnergyRecover", 500), ("MonsterRoundEnergyRecover", 1500),
        ("LifeAndEnergyTransition", 1.25f), ("MaxTreatAddition", 1.8f), ("MinControlProbabilityAdjust", -0.5f),
        ("MaxControlProbabilityAdjust", 0.5f), ("MinEffectProbabilityAdjust", -0.5f), ("MaxEffectProbabilityAdjust", 0.5f),
        ("DraugRinseConsume", 200), ("ArenaRankingFloor", ArenaRanks.MinPlayerCups), ("ArenaGamePeriod", 86400),
        ("HelpFight1UnlockLv", 15), ("HelpFight2UnlockLv", 20), ("HelpFight3UnlockLv", 25), ("HelpFight4UnlockLv", 30),
        ("HelpFight5UnlockLv", 40), ("AllianceFreeSignBox", ChestTables.FreeAllianceChest),
        ("AlliancePaySignBox", ChestTables.PaidAllianceChest), ("AlliancePaySignConsume", 50), ("SoldierTop", 200),
        ("DungeonResetConsume0", 20), ("DungeonResetConsume1", 30), ("DungeonResetConsume2", 50), ("BaseCivilianTop", 30),
        ("ResetReturnRate", 0.8f),
    ];

    /// <summary>
    /// Takes no input besides the table set, and adds one row per entry. To add a constant, it's
    /// enough to extend one of the lists.
    /// </summary>
    public static void Write(TableSet tables)
    {
        // Concat keeps the order, so the rows of Coefficients come before those of Unused. The
        // name is passed twice: once as a field of the row, and once as the key under which the
        // row is added.
        foreach ((string name, float value) in Coefficients.Concat(Unused))
            tables.Add(new CoefficientFunctionConfig { Name = name, Value = value }, name);
    }
}
