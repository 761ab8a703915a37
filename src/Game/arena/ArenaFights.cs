namespace VelkGame;

/// <summary>Sets up fights against arena opponents.</summary>
public static class ArenaFights
{
    private const int MaxBouts = 99;

    public static FightSetup CreateFight(ArenaOpponent opponent)
    {
        PlayerContext player = PlayerContext.Instance;
        ConfigDataMgr config = ConfigDataMgr.Instance;

        // Each grade has its own dungeon. The fight takes place in the dungeon's first node.
        int gradeId = Math.Max(player.arenaData.Grade, 1);
        int dungeonId = config.ArenaDanGradingConfigs.Value?[gradeId]?.Dungeon ?? 0;
        NewSceneNodeListConfig node = CampaignRules.GetNodes(config, dungeonId).Values.FirstOrDefault() ?? new();

        return new FightSetup(EMFightSource.Arena)
        {
            DungeonId = node.DungeonID,
            NodeId = node.Node,
            Node = node,
            MaxBout = MaxBouts,
            Team = player.formationModel.GetCurrFormationData(),
            Enemies = opponent.Fighters,
            EntryBuffs = player.cityData.m_ArenaData?.m_CurrLvBuff ?? [],
            Report = outcome => player.GetPvpReward(outcome.Won),
        };
    }
}
