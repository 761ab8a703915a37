/*
 * Buys vigor and ticket packs and keeps the purchase count for each type in a local list.
 * EasyBuyInfo requests the counts, and the handler set up in Register replaces the whole list with
 * the reply. A successful purchase updates just its own entry.
 */
using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>Sells vigor and tickets for diamonds, and counts today's purchases.</summary>
public sealed class BuyModel
{
    private List<ComEasyBuy> buyList = [];

    public void EasyBuyInfo() =>
        NetworkManager.Instance.SendProtobufMessage(
            new ClientMessage { easyBuyInfo = new() { userId = PlayerContext.UserBase.UserID } });

    /// <summary>Buys a pack of vigor or tickets.</summary>
    public void EasyBuy(EASY_BUY_TYPE type)
    {
        NetworkManager.Instance.Send<EasyBuyReply>(new ClientMessage { easyBuy = new() { type = type } }, OnBought, OnFailure);

        void OnBought(EasyBuyReply reply)
        {
            // Comes before the refresh event, so that listeners reading GetBuyNumByType get the
            // new count.
            UpdateBuyList(reply.type, reply.buyNum);
            TipsUtil.OpenTips(Texts.PurchaseComplete);
            EventManager.BrocastT(ComDef.EMPveEventType.Refresh);
        }

        static void OnFailure(RESULT result)
        {
            bool isVigorFull = result == RESULT.ADD_FAIL_VIGOR_MAX;
            TipsUtil.OpenTips(isVigorFull ? Texts.VigorFull : ServerMessages.GetErrorKey(result));
        }
    }

    /// <summary>
    /// A type without an entry counts as 0 purchases.
    /// </summary>
    public int GetBuyNumByType(EASY_BUY_TYPE type) => buyList.Find(entry => entry.type == type)?.buyNum ?? 0;

    /// <summary>
    /// Sets the total rather than adding to it: an entry at 2 updated with 3 becomes 3, not 5.
    /// </summary>
    public void UpdateBuyList(EASY_BUY_TYPE type, int count)
    {
        ComEasyBuy? entry = buyList.Find(entry => entry.type == type);
        if (entry == null)
            buyList.Add(new ComEasyBuy { type = type, buyNum = count });
        else
            entry.buyNum = count;
    }

    internal void Register()
    {
        ServerMessages.On<EasyBuyInfoReply>(reply => buyList = reply.easyBuyList);
        // Load the number of purchases again at midnight, because the server resets it every day.
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnCheckVIPLogin, EasyBuyInfo);
    }
}
