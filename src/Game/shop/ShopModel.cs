using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>The shop's offers, and the requests to buy them or to replace them with new ones.</summary>
public sealed class ShopModel
{
    /// <summary>Seconds by which a slow connection may delay a request for offers.</summary>
    private const int MaxDelay = 300;

    private readonly Dictionary<EMShopTagType, List<ShopGroupList>> _groups = [];

    /// <summary>
    /// Packs of diamonds for real money. Only some servers offer them, and players can't buy them in this version.
    /// </summary>
    public List<DiamondShopItemList> DiamondPacks { get; private set; } = [];

    public IReadOnlyList<ShopGroupList> GetGroups(EMShopTagType tab) => _groups.GetValueOrDefault(tab) ?? [];

    /// <summary>Whether the offers on a tab have been requested and haven't arrived yet.</summary>
    public static bool IsLoading(EMShopTagType tab) =>
        NetworkManager.Instance.IsPending(request => request.getShopGroupInfo?.groupId == (int)tab);

    /// <summary>Requests the current offers on a tab.</summary>
    public void LoadOffers(EMShopTagType tab, Action? onFailure = null)
    {
        if (tab == EMShopTagType.Diamond)
        {
            NetworkManager.Instance.Send<GetDiamondShopInfoReply>(
                new ClientMessage { getDiamondShopInfo = new() },
                reply => DiamondPacks = reply.shopItemList,
                HandleFailure);
        }
        else
        {
            NetworkManager.Instance.Send<GetShopGroupInfoReply>(
                new ClientMessage { getShopGroupInfo = new() { groupId = (int)tab } },
                reply => _groups[(EMShopTagType)reply.groupId] = reply.shopGroupList,
                HandleFailure);
        }

        void HandleFailure(RESULT result)
        {
            onFailure?.Invoke();
            ServerMessages.ShowError(result);
        }
    }

    /// <summary>Replaces the offers on a tab, after asking the player to confirm the price.</summary>
    public void ConfirmRestock(EMShopTagType tab)
    {
        IntInt? price = GetRestockPrice(tab);
        if (price == null) return;

        string currency = Localize(ConfigDataMgr.Instance.GetItemListConfig(price.m_Key)?.Name ?? "");
        string question = Localize(Texts.AskRefreshGoods, price.m_Value, currency);
        PopUpUtil.Confirm(
            question,
            onConfirm: () => Restock(tab),
            // Don't pay for new offers if some have arrived in the meantime.
            dependsOn: () => (GetGroups(tab).FirstOrDefault()?.refreshTime, AreOffersBeingReplaced(tab)));
    }

    /// <summary>
    /// Whether new offers for a tab may be on their way, because the player has paid for them, or because the old ones expire
    /// before the server replies.
    /// </summary>
    private bool AreOffersBeingReplaced(EMShopTagType tab)
    {
        bool isRestocking = NetworkManager.Instance.IsPending(request => request.resetShopGroupInfo?.groupId == (int)tab);
        if (isRestocking) return true;

        if (!IsLoading(tab)) return false;

        long latestReplyTime = EngineUtil.GetServerTime() + MaxDelay;
        // The time is 0 if a shop never replaces its offers.
        return EngineUtil.IsServerTimeUncertain
            || GetGroups(tab).Any(shop => shop.refreshTime > 0 && shop.refreshTime <= latestReplyTime);
    }

    private void Restock(EMShopTagType tab)
    {
        // Don't pay for new offers if the server is about to send some for free.
        if (AreOffersBeingReplaced(tab))
        {
            ServerMessages.ShowError(RESULT.SHOP_FAIL_BUYITEM_TIMEOUT);
            return;
        }

        // Remove the old offers right away, so that the player can't buy them or pay again before the reply arrives.
        _groups.Remove(tab, out List<ShopGroupList>? oldOffers);
        NetworkManager.Instance.Send<ResetShopGroupInfoReply>(
            new ClientMessage { resetShopGroupInfo = new() { groupId = (int)tab } },
            reply => _groups[(EMShopTagType)reply.groupId] = reply.shopGroupList,
            RestoreOldOffers);

        void RestoreOldOffers(RESULT result)
        {
            // Bring back the old offers, unless newer ones have been loaded in the meantime.
            _groups.TryAdd(tab, oldOffers!);
            ServerMessages.ShowError(result);
        }
    }

    /// <summary>Returns the price for replacing the offers on a tab, or null if they can't be replaced.</summary>
    public IntInt? GetRestockPrice(EMShopTagType tab)
    {
        ShopGroupList? group = GetGroups(tab).FirstOrDefault();
        return group == null ? null : ConfigDataMgr.Instance.GetRestockPrice(tab, group.refreshCount);
    }

    /// <summary>Buys an offer, unless it has changed since the player saw it.</summary>
    /// <param name="offer">The offer that the player saw.</param>
    public void Buy(EMShopTagType tab, int shopId, ShopItemList offer, int count)
    {
        ShopItemList? currentOffer = FindOffer(tab, shopId, offer.itemSort);
        // Don't buy an offer that's being replaced. The server would sell the new one in its place.
        if (currentOffer == null || !IsSameDeal(currentOffer, offer) || AreOffersBeingReplaced(tab))
        {
            ServerMessages.ShowError(RESULT.SHOP_FAIL_BUYITEM_TIMEOUT);
            return;
        }

        var request = new ClientMessage
        {
            buyItem = new() { shopId = shopId, itemSort = offer.itemSort, itemNum = count, costType = offer.PayId },
        };
        NetworkManager.Instance.Send<BuyItemReply>(request, _ => OnBought(), OnFailure);

        void OnBought()
        {
            string? icon = ConfigDataMgr.Instance.GetItemIconByID(offer.itemId);
            TipsUtil.OpenTips(Localize(Texts.RewardEntry, icon, offer.itemNum * count));

            // Look up the offer again, because the offers may have been reloaded in the meantime.
            ShopItemList? boughtOffer = FindOffer(tab, shopId, offer.itemSort);
            if (boughtOffer is { maxBuyNum: > 0 })
                boughtOffer.maxBuyNum = Math.Max(boughtOffer.maxBuyNum - count, 0);
        }

        static void OnFailure(RESULT result)
        {
            bool isStorageFull = result == RESULT.RESOURCE_FAIL_MAX;
            TipsUtil.OpenTips(isStorageFull ? Texts.StorageFullForPurchase : ServerMessages.GetErrorKey(result));
        }
    }

    private ShopItemList? FindOffer(EMShopTagType tab, int shopId, int itemSort)
    {
        ShopGroupList? group = GetGroups(tab).FirstOrDefault(group => group.shopId == shopId);
        return group?.ShopItemList.Find(offer => offer.itemSort == itemSort);
    }

    private static bool IsSameDeal(ShopItemList offer, ShopItemList other) =>
        offer.itemId == other.itemId && offer.itemNum == other.itemNum
        && offer.PayId == other.PayId && offer.PayNum == other.PayNum;

    /// <summary>Returns why an offer is locked, or RESULT_SUCCESS if it isn't.</summary>
    public static RESULT GetLockReason(ShopItemList offer)
    {
        PlayerContext player = PlayerContext.Instance;
        return ShopLock.GetLockReason(
            offer, player.vipData.m_VIPLevel, player.arenaData.Grade, player.cityData.GetBuildingLevelByType);
    }
}
