/*
 * Creates the shop models on first use and registers two of them for events. The offers badge
 * condition is evaluated on each call, so it follows expiring offers.
 */
namespace VelkGame;

public sealed partial class PlayerContext
{
    public ShopModel shopModel => field ??= new();
    public BuyModel buyModel => field ??= new();
    public GiftNoticeModel giftNoticeModel => field ??= new();
    public FirstChargeModel firstChargeModel => field ??= new();

    [Subscribes]
    private void RegisterQuickBuy() => buyModel.Register();

    [Subscribes]
    private void RegisterOffers()
    {
        giftNoticeModel.Register();
        MainScreenContent[MainScreenBadge.Offers] = () => giftNoticeModel.GetShowNotice() != null;
    }
}
