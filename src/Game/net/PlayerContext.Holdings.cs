using Server;

namespace VelkGame;

// What replies tell of the player's currencies and items.
public sealed partial class PlayerContext
{
    /// <summary>These replies tell it whatever their result is, and whoever asked.</summary>
    [Subscribes]
    private void RegisterHoldings()
    {
        MessagePublisher.Instance.Subscribe<SetUpSpeedBuildingUpdateReply>(TakeHoldings);
        MessagePublisher.Instance.Subscribe<CancelBuildingUpdateReply>(TakeHoldings);
        MessagePublisher.Instance.Subscribe<SetBuildingPowerReply>(TakeHoldings);
        MessagePublisher.Instance.Subscribe<GetFirstPayRewardReply>(TakeHoldings);
    }

    /// <summary>Taken over twice, a new item would no longer count as new.</summary>
    internal static bool HasTakenHoldings(IReply reply) =>
        reply is SetUpSpeedBuildingUpdateReply or CancelBuildingUpdateReply or SetBuildingPowerReply or GetFirstPayRewardReply;

    internal void TakeHoldings(IReply reply)
    {
        UpdateCurrencyManager4Server(reply.currencyManager);
        UpdateItems4Server(reply.itemManager);
    }
}
