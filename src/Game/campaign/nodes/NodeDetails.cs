using Common;

namespace VelkGame;

/// <summary>Opens the details of a fight, and checks whether the player can fight at a node.</summary>
public static class NodeDetails
{
    public static void Open(FightSetup fight)
    {
        FightUtil.Session.Setup = fight;
        UIManager.Instance.Open(ComDef.NodeDetailPanel, push: true, ("target", fight));
    }

    /// <summary>
    /// Returns whether the player has enough vigor and an attempt left to fight at a node. If not, tells the player what's
    /// missing.
    /// </summary>
    public static bool CheckFight(WorldMap.Node node)
    {
        int vigor = PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR);
        if (vigor < CampaignRules.GetVigorCost(node.config))
        {
            PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, fromPackage: false);
            return false;
        }

        if (node.IsUsedUp)
        {
            TipsUtil.OpenTips(Texts.NoAttemptsLeftToday);
            return false;
        }

        return true;
    }

    /// <summary>Asks whether the player wants to buy new attempts at a node for today.</summary>
    public static void ConfirmReset(WorldMap.Node node)
    {
        IntInt price = CampaignRules.GetResetPrice(ConfigDataMgr.Instance);
        int currencyId = price.m_Key;
        int amount = price.m_Value;
        string icon = $"<img src='{PathUtil.GetIconURLById(currencyId)}' width='40' height='40'/>";
        string question = $"{Localize(Texts.AskBuyAttempts)}\n{icon} {amount}";
        // If a new day begins before the player confirms, the node already has new attempts, so nothing is bought.
        PopUpUtil.Confirm(question, BuyAttempts, dependsOn: () => node.IsUsedUp);

        void BuyAttempts()
        {
            if (PlayerContext.Instance.GetCurrencyNumById(currencyId) >= amount)
                PVEMessage.Instance.SendResetNode(node);
            else
                PopUpUtil.OpenPopUp_RechargeTip(fromPackage: false, (int)EMShopTagType.Diamond);
        }
    }
}
