namespace VelkGame;

/// <summary>Creates the fights of the campaign and the daily trials.</summary>
public static class PveFights
{
    /// <summary>Creates a fight at a node of the campaign.</summary>
    /// <param name="isJump">Whether the player followed a link to the node, instead of coming from the map.</param>
    public static FightSetup ForNode(NewSceneNodeListConfig node, bool isJump = false)
    {
        FightSetup fight = Create(EMFightSource.WorldMap, node) with { IsJump = isJump };
        return fight with { Report = outcome => PVEMessage.Instance.SendGetPveBattleReward(fight, outcome) };
    }

    /// <summary>Creates a tutorial fight at a node. A victory doesn't change the map.</summary>
    /// <param name="heroes">Heroes that replace the player's own team; null to use the player's team.</param>
    public static FightSetup ForTutorial(NewSceneNodeListConfig node, IReadOnlyList<FighterData>? heroes)
    {
        FightSetup fight = Create(EMFightSource.Guide, node) with { Heroes = heroes };
        return fight with { Report = outcome => PVEMessage.Instance.SendGetPveBattleRewardForNew(fight, outcome) };
    }

    /// <summary>Creates a fight in a daily trial.</summary>
    public static FightSetup ForTrial(DailyRaidConfig raid) => Create(EMFightSource.DailyCopy, FightEntry.ToNode(raid)) with
    {
        Title = StringUtil.Concate(raid.DungeonName, '|'),
        Report = outcome => PlayerContext.Instance.GetDailyBattleReward(raid.DungeonType, outcome),
    };

    /// <summary>Covers the screen with clouds and enters a fight. The clouds disappear when the fight screen is ready.</summary>
    public static void Enter(FightSetup fight)
    {
        GameSceneMgr.CloudHold();
        UIManager.ShowResourceLab(false);
        FightUtil.EnterFight(fight);
        if (!FightUtil.Session.isInFight) ShowMapAgain();
    }

    /// <summary>Removes the clouds if a fight couldn't be started.</summary>
    internal static void ShowMapAgain()
    {
        UIManager.ShowResourceLab(true);
        GameSceneMgr.CloudOut(null);
    }

    private static FightSetup Create(EMFightSource source, NewSceneNodeListConfig node)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        NewSceneDungeonListConfig? dungeon = CampaignRules.FindDungeon(config, node.DungeonID);
        int chapterId = dungeon?.ChapterID ?? 0;
        NewSceneChapterListConfig? chapter = config.NewSceneChapterListConfigs.Value?[chapterId];
        string chapterName = StringUtil.Concate(chapter?.Name, '|');
        return new(source)
        {
            ChapterId = chapterId,
            DungeonId = node.DungeonID,
            NodeId = node.Node,
            Title = $"{chapterName} {dungeon?.Sort}-{node.Node}",
            Node = node,
        };
    }
}
