using Server;

namespace VelkGame;

// Updates the player's currencies and items from replies.
public sealed partial class PlayerContext
{
    /// <summary>
    /// Subscribes to replies that contain the player's items and currencies, even if the request failed or nobody waits for the
    /// reply.
    /// </summary>
    [Subscribes]
    private void RegisterHoldings()
    {
        MessagePublisher.Instance.Subscribe<SetUpSpeedBuildingUpdateReply>(ApplyHoldings);
        MessagePublisher.Instance.Subscribe<CancelBuildingUpdateReply>(ApplyHoldings);
        MessagePublisher.Instance.Subscribe<SetBuildingPowerReply>(ApplyHoldings);
        MessagePublisher.Instance.Subscribe<GetFirstPayRewardReply>(ApplyHoldings);
    }

    /// <summary>
    /// Whether a subscriber has already applied the reply. It must not be applied twice, because new items would then no longer
    /// be marked as new.
    /// </summary>
    internal static bool IsAppliedBySubscriber(IReply reply) =>
        reply is SetUpSpeedBuildingUpdateReply or CancelBuildingUpdateReply or SetBuildingPowerReply or GetFirstPayRewardReply;

    internal void ApplyHoldings(IReply reply)
    {
        UpdateCurrencyManager4Server(reply.currencyManager);
        UpdateItems4Server(reply.itemManager);
    }
}
