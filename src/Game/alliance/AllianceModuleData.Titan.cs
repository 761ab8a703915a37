using Common;

namespace VelkGame;

// The Titan that the alliance fights together.
public sealed partial class AllianceModuleData
{
    /// <summary>The scene of the fight against the Titan; its first node holds him.</summary>
    public int dungeonId { get; set; }

    /// <summary>The Titan's level.</summary>
    public int star { get; set; } = 3;

    public int tiTanHp { get; set; }
    public int tiTanMaxHp { get; set; }

    /// <summary>Seconds left to fight the living Titan.</summary>
    public int lastTime { get; set; }

    /// <summary>The damage of the player's last fight against him.</summary>
    public int onceDamage { get; set; }

    /// <summary>What each member did to him, the most first.</summary>
    public List<AllianceTitanRank> AllianceTitanRanks { get; set; } = [];

    /// <summary>The player among them.</summary>
    public AllianceTitanRank? MyTitanRank { get; set; }

    /// <summary>Leads the default team against the Titan, or tells what is missing.</summary>
    public void ChallengeTitan()
    {
        if (PlayerContext.UserBase.TaiTanStrength < 1)
        {
            PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR, false);
        }
        else if (PlayerContext.Instance.formationModel.GetDefaultFormationData().HeroIsNull)
        {
            PopUpUtil.OpenPopUp(false, "", "PrefabText261", MessageBoxStyleType.OK, "PrefabText3");
        }
        else
        {
            UIManager.ShowResourceLab(false);
            FightUtil.EnterFight(new FightTarget(EMFightSource.WorldBoss)
            {
                DungeonId = dungeonId,
                NodeId = 1,
                Node = ConfigDataMgr.Instance.NewSceneNodeListConfigs.Value?[dungeonId]?[1] ?? new(),
            });
        }
    }
}
