namespace VelkGame;

/// <summary>Creates the data for a fight: the enemies, board and scene of a node, and a difficulty that suits the team.</summary>
public static class FightEntry
{
    /// <summary>Key of the rows in the difficulty table that depend on the team's power.</summary>
    private const int DifficultyByPower = 4;

    /// <summary>Highest difficulty. The lowest one is -5.</summary>
    public const int MaxDifficulty = 5;

    /// <summary>Creates the data for a fight at a node.</summary>
    /// <param name="power">
    /// The team's power. The difficulty depends on its ratio to the power that's suggested for the node.
    /// </param>
    /// <param name="difficulty">Additional difficulty set by the server.</param>
    /// <param name="enemies">An arena opponent's heroes or a Titan; null for the node's own monsters.</param>
    public static FightEnterData Create(
        ConfigDataMgr config, NewSceneNodeListConfig node, IReadOnlyList<FighterData> heroes, int power, int difficulty = 0,
        IReadOnlyList<FighterData>? enemies = null, int? maxBout = null)
    {
        int clientDifficulty = GetClientDifficulty(config, node.SuggestFighting, power);
        difficulty = Math.Clamp(difficulty + clientDifficulty, -MaxDifficulty, MaxDifficulty);
        SceneDifficultyLevelConfig? level = config.GetSceneDifficultyLevelConfig4ID(difficulty);
        return new FightEnterData
        {
            mapid = node.ChessboardInitialize,
            heroList = heroes,
            tempMonsterList = enemies ?? CreateMonsters(config, node.MonsterGroupID),
            maxBout = maxBout ?? node.BoutRestrict,
            Difficulty = difficulty,
            ModPro_1 = level?.ModPro_1 ?? "0",
            ModPro_2 = level?.ModPro_2 ?? "0",
            SceneDistantView = node.SceneDistantView,
            SceneCloseShot = node.SceneCloseShot,
            SceneTransition = node.SceneTransition,
            IsSlide = node.IsSlide != 0,
            fightBgSound = node.SceneBGM,
        };
    }

    /// <summary>Converts a daily trial to a node, so that it can be fought like one.</summary>
    public static NewSceneNodeListConfig ToNode(DailyRaidConfig raid) => new()
    {
        DungeonID = raid.DungeonID,
        Node = raid.Node,
        BoutRestrict = raid.BoutRestrict,
        MonsterGroupID = raid.MonsterGroupID,
        SuggestFighting = raid.SuggestFighting,
        ChessboardInitialize = raid.ChessboardInitialize,
        SceneDistantView = raid.SceneDistantView,
        SceneCloseShot = raid.SceneCloseShot,
        SceneTransition = raid.SceneTransition,
        IsSlide = raid.IsSlide,
        SceneBGM = raid.SceneBGM,
        InevitableDrop = raid.InevitableDrop,
        OutputGroupID = raid.OutputGroupID,
        Consume = raid.Consume,
    };

    /// <summary>Creates all monsters with the given group ID, such as those of a node.</summary>
    /// <param name="hitPoints">Current and maximum hit points of a Titan.</param>
    public static IReadOnlyList<FighterData> CreateMonsters(
        ConfigDataMgr config, int group, (float Current, float Max)? hitPoints = null)
    {
        IEnumerable<SceneDungeonMonsterConfig> rows = config.GetSceneDungeonMonstersConfig4GroupId(group);
        return [.. rows.Reverse().Select(row => config.Fighters.CreateFromMonster(row, hitPoints))];
    }

    /// <summary>Returns the difficulty for a team's power, compared to the power that's suggested for the node.</summary>
    public static int GetClientDifficulty(ConfigDataMgr config, int suggested, int power)
    {
        if (suggested < 1) return 0;

        Dictionary<int, SceneDifficultyControlConfig>? rows = config.SceneDifficultyControlConfigs.Value?[DifficultyByPower];
        if (rows is null) return 0;

        // Each row applies to teams that have at most a certain share of the suggested power.
        SceneDifficultyControlConfig? match = rows.Values.FirstOrDefault(row => row.Value / 10000f * suggested >= power);
        int difficulty = match?.Integral ?? 0;
        return difficulty;
    }
}
