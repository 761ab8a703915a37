using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>The shop's current offers, and requests for buying or replacing them.</summary>
public sealed class ShopModel
{
    private readonly Dictionary<EMShopTagType, List<ShopGroupList>> _groups = [];

    /// <summary>Diamonds for real money. This client can't buy them, but some servers offer them.</summary>
    public List<DiamondShopItemList> DiamondPacks { get; private set; } = [];

    public IReadOnlyList<ShopGroupList> GetGroups(EMShopTagType tab) => _groups.GetValueOrDefault(tab) ?? [];

    /// <summary>Requests the current offers on a tab.</summary>
    public void LoadOffers(EMShopTagType tab, Action? onFailure = null)
    {
        if (tab == EMShopTagType.Diamond) NetworkManager.Instance.Send<GetDiamondShopInfoReply>(
            new ClientMessage { getDiamondShopInfo = new() }, reply => DiamondPacks = reply.shopItemList, HandleFailure);
        else NetworkManager.Instance.Send<GetShopGroupInfoReply>(
            new ClientMessage { getShopGroupInfo = new() { groupId = (int)tab } },
            reply => _groups[tab] = reply.shopGroupList, HandleFailure);

        void HandleFailure(RESULT result)
        {
            onFailure?.Invoke();
            ServerMessages.ShowError(result);
        }
    }

    /// <summary>Asks the player to confirm the price for new offers, and then replaces those on a tab.</summary>
    public void ConfirmRestock(EMShopTagType tab)
    {
        if (GetRestockPrice(tab) is not { } price) return;
        LocalizationManager texts = LocalizationManager.Instance;
        string money = texts.GetString(ConfigDataMgr.Instance.GetItemListConfig(price.m_Key)?.Name ?? "");
        string question = texts.Format(Texts.AskRefreshGoods, price.m_Value, money);
        PopUpUtil.Confirm(question, () => Restock(tab), dependsOn: () => GetGroups(tab).FirstOrDefault()?.refreshTime);
    }

    private void Restock(EMShopTagType tab)
    {
        // Remove the old offers, because they and the price of the next restock are outdated as soon as the server has replied.
        _groups.Remove(tab, out List<ShopGroupList>? goods);
        NetworkManager.Instance.Send<ResetShopGroupInfoReply>(
            new ClientMessage { resetShopGroupInfo = new() { groupId = (int)tab } },
            reply => _groups[tab] = reply.shopGroupList,
            result =>
            {
                _groups.TryAdd(tab, goods!);
                ServerMessages.ShowError(result);
            });
    }

    /// <summary>Returns the price for replacing the offers on a tab, or null if that isn't possible.</summary>
    public IntInt? GetRestockPrice(EMShopTagType tab) =>
        GetGroups(tab) is [var first, ..] ? ConfigDataMgr.Instance.GetRestockPrice(tab, first.refreshCount) : null;

    /// <summary>Buys an offer, unless it has changed since the player saw it.</summary>
    /// <param name="offer">The offer that the player saw.</param>
    public void Buy(EMShopTagType tab, int shopId, ShopItemList offer, int count)
    {
        if (FindCurrentOffer() is not { } present
            || (present.itemId, present.itemNum, present.PayId, present.PayNum)
                != (offer.itemId, offer.itemNum, offer.PayId, offer.PayNum))
        {
            ServerMessages.ShowError(RESULT.SHOP_FAIL_BUYITEM_TIMEOUT);
            return;
        }
        NetworkManager.Instance.Send<BuyItemReply>(
            new ClientMessage
            {
                buyItem = new() { shopId = shopId, itemSort = offer.itemSort, itemNum = count, costType = offer.PayId },
            },
            _ =>
            {
                TipsUtil.OpenTips(Localize(
                    Texts.RewardEntry, ConfigDataMgr.Instance.GetItemIconByID(offer.itemId), offer.itemNum * count));
                if (FindCurrentOffer() is { maxBuyNum: > 0 } bought) bought.maxBuyNum = Math.Max(bought.maxBuyNum - count, 0);
            },
            result => TipsUtil.OpenTips(
                result == RESULT.RESOURCE_FAIL_MAX ? Texts.StorageFullForPurchase : ServerMessages.GetErrorKey(result)));

        ShopItemList? FindCurrentOffer() =>
            GetGroups(tab).FirstOrDefault(shop => shop.shopId == shopId)?.ShopItemList
                .Find(held => held.itemSort == offer.itemSort);
    }

    /// <summary>Returns why an offer is locked, or RESULT_SUCCESS if it isn't.</summary>
    public static RESULT GetLockReason(ShopItemList offer) => ShopLock.GetLockReason(
        offer, PlayerContext.Instance.vipData.m_VIPLevel, PlayerContext.Instance.arenaData.Grade,
        PlayerContext.Instance.cityData.GetBuildingLevelByType);
}
