using Common;

namespace VelkGame;

/// <summary>Opens the page of a node, and checks whether its fight can start.</summary>
public static class NodeDetails
{
    /// <summary>Opens the page of a fight.</summary>
    public static void Open(FightSetup target)
    {
        FightUtil.Session.Setup = target;
        UIManager.Instance.Open(ComDef.NodeDetailPanel, push: true, ("target", target));
    }

    /// <summary>Whether the player has the vigor and an attempt for a node; he is told what lacks.</summary>
    public static bool CanFight(WorldMap.Node node)
    {
        int vigor = PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR);
        if (vigor < CampaignRules.GetVigorCost(node.config))
        {
            PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, false);
            return false;
        }
        if (node.IsUsedUp) TipsUtil.OpenTips(Texts.NoAttemptsLeftToday, true);
        return !node.IsUsedUp;
    }

    /// <summary>Asks whether to buy new attempts for today.</summary>
    public static void ConfirmReset(WorldMap.Node node)
    {
        IntInt price = CampaignRules.GetResetPrice(ConfigDataMgr.Instance);
        string question = Localize(Texts.AskBuyAttempts)
            + $"\n<img src='{PathUtil.GetIconURLById(price.m_Key)}' width='40' height='40'/> {price.m_Value}";
        PopUpUtil.Confirm(question, () =>
        {
            if (PlayerContext.Instance.GetCurrencyNumById(price.m_Key) >= price.m_Value) PVEMessage.Instance.SendResetNode(node);
            else PopUpUtil.OpenPopUp_RechargeTip(false, (int)EMShopTagType.Diamond);
        }, dependsOn: () => node.IsUsedUp);
    }
}
