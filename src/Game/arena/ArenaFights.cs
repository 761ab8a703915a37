namespace VelkGame;

/// <summary>Sets up fights against arena opponents.</summary>
public static class ArenaFights
{
    private const int Bouts = 99;

    public static FightTarget CreateTarget(ArenaOpponent opponent)
    {
        PlayerContext player = PlayerContext.Instance;
        ArenaDanGradingConfig? grade = ConfigDataMgr.Instance.ArenaDanGradingConfigs.Value?[Math.Max(player.arenaData.Grade, 1)];
        NewSceneNodeListConfig place =
            CampaignPath.Nodes(ConfigDataMgr.Instance, grade?.Dungeon ?? 0).Values.FirstOrDefault() ?? new();
        return new FightTarget(EMFightSource.Arena)
        {
            DungeonId = place.DungeonID,
            NodeId = place.Node,
            Node = place,
            MaxBout = Bouts,
            Team = player.formationModel.GetCurrFormationData(),
            Enemies = opponent.Fighters,
            EntryBuffs = player.cityData.m_ArenaData?.m_CurrLvBuff ?? [],
            Report = outcome => player.GetPvpReward(outcome.Won),
        };
    }
}
