namespace VelkGame;

/// <summary>The fights that the campaign and the daily copies offer.</summary>
public static class PveFights
{
    /// <summary>The fight at a node of the campaign.</summary>
    public static FightTarget AtNode(NewSceneNodeListConfig node)
    {
        FightTarget place = At(EMFightSource.WorldMap, node);
        return place with { Report = outcome => PVEMessage.Instance.SendGetPveBattleReward(place, outcome) };
    }

    /// <summary>A fight of the tutorial at a node of the campaign: it brings what lies there, and the map stays as it is.</summary>
    /// <param name="heroes">Lent heroes; without them, the player's own team.</param>
    public static FightTarget AtLesson(NewSceneNodeListConfig node, IReadOnlyList<FighterData>? heroes)
    {
        FightTarget place = At(EMFightSource.Guide, node) with { Heroes = heroes };
        return place with { Report = outcome => PVEMessage.Instance.SendGetPveBattleRewardForNew(place, outcome) };
    }

    /// <summary>The fight at a node of a daily copy.</summary>
    public static FightTarget AtCopy(DailyRaidConfig raid) => At(EMFightSource.DailyCopy, FightEntry.AsNode(raid)) with
    {
        Report = outcome => PlayerContext.Instance.GetDailyBattleReward(raid.DungeonType, outcome),
    };

    /// <summary>Goes into a fight behind closed clouds, which its screen opens.</summary>
    public static void Enter(FightTarget target)
    {
        GameSceneMgr.CloudHold();
        UIManager.ShowResourceLab(false);
        FightUtil.EnterFight(target);
        if (!FightUtil.Session.isInFight) StayOut();
    }

    /// <summary>The fight didn't come about: shows again what the clouds hide.</summary>
    internal static void StayOut()
    {
        UIManager.ShowResourceLab(true);
        GameSceneMgr.CloudOut(null);
    }

    private static FightTarget At(EMFightSource source, NewSceneNodeListConfig node) => new(source)
    {
        ChapterId = CampaignPath.Dungeon(ConfigDataMgr.Instance, node.DungeonID)?.ChapterID ?? 0,
        DungeonId = node.DungeonID,
        NodeId = node.Node,
        Node = node,
    };
}
