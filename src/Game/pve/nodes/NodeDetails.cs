using Common;

namespace VelkGame;

/// <summary>The way to a node's page, and what stands in the way of its fight.</summary>
public static class NodeDetails
{
    /// <summary>Opens the page of a fight.</summary>
    public static void Open(FightTarget target)
    {
        FightUtil.Session.Target = target;
        UIManager.Instance.Open(ComDef.NodeDetailPanel, push: true, ("target", target));
    }

    /// <summary>Whether the player has the vigor and an attempt for a node; he is told what lacks.</summary>
    public static bool CanFight(WorldMap.Node node)
    {
        if (PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR) < CampaignPath.VigorOf(node.config))
        {
            PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, false);
            return false;
        }
        if (node.IsUsedUp) TipsUtil.OpenTips("PrefabText769", true);
        return !node.IsUsedUp;
    }

    /// <summary>Offers new attempts for today.</summary>
    public static void AskForReset(WorldMap.Node node) => PopUpUtil.OpenPopUp(false, "", "PrefabText807", MessageBoxStyleType.OK_CANCLE,
        "PrefabText3", () => PVEMessage.Instance.SendResetNode(node), "PrefabText2");
}
