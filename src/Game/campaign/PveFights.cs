namespace VelkGame;

/// <summary>The fights that the campaign and the daily trials offer.</summary>
public static class PveFights
{
    /// <summary>The fight at a node of the campaign.</summary>
    /// <param name="isJump">The player came to it from elsewhere and not from the map.</param>
    public static FightSetup ForNode(NewSceneNodeListConfig node, bool isJump = false)
    {
        FightSetup place = Create(EMFightSource.WorldMap, node) with { IsJump = isJump };
        return place with { Report = outcome => PVEMessage.Instance.SendGetPveBattleReward(place, outcome) };
    }

    /// <summary>A fight of the tutorial at a node: it brings what lies there, and the map stays as it is.</summary>
    /// <param name="heroes">Lent heroes; without them, the player's own team.</param>
    public static FightSetup ForTutorial(NewSceneNodeListConfig node, IReadOnlyList<FighterData>? heroes)
    {
        FightSetup place = Create(EMFightSource.Guide, node) with { Heroes = heroes };
        return place with { Report = outcome => PVEMessage.Instance.SendGetPveBattleRewardForNew(place, outcome) };
    }

    /// <summary>The fight at a node of a daily trial.</summary>
    public static FightSetup ForTrial(DailyRaidConfig raid) => Create(EMFightSource.DailyCopy, FightEntry.ToNode(raid)) with
    {
        Title = StringUtil.Concate(raid.DungeonName, '|'),
        Report = outcome => PlayerContext.Instance.GetDailyBattleReward(raid.DungeonType, outcome),
    };

    /// <summary>Goes into a fight behind closed clouds, which its screen opens.</summary>
    public static void Enter(FightSetup target)
    {
        GameSceneMgr.CloudHold();
        UIManager.ShowResourceLab(false);
        FightUtil.EnterFight(target);
        if (!FightUtil.Session.isInFight) ShowMapAgain();
    }

    /// <summary>The fight didn't come about: shows again what the clouds hide.</summary>
    internal static void ShowMapAgain()
    {
        UIManager.ShowResourceLab(true);
        GameSceneMgr.CloudOut(null);
    }

    private static FightSetup Create(EMFightSource source, NewSceneNodeListConfig node)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        NewSceneDungeonListConfig? dungeon = CampaignRules.FindDungeon(config, node.DungeonID);
        NewSceneChapterListConfig? chapter = config.NewSceneChapterListConfigs.Value?[dungeon?.ChapterID ?? 0];
        return new(source)
        {
            ChapterId = dungeon?.ChapterID ?? 0,
            DungeonId = node.DungeonID,
            NodeId = node.Node,
            Title = $"{StringUtil.Concate(chapter?.Name, '|')} {dungeon?.Sort}-{node.Node}",
            Node = node,
        };
    }
}
