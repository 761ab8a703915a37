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
    /// Whether a subscriber has already applied the reply. Applying it twice would mean that new items no longer count as new.
    /// </summary>
    internal static bool IsAppliedBySubscriber(IReply reply) =>
        reply is SetUpSpeedBuildingUpdateReply or CancelBuildingUpdateReply or SetBuildingPowerReply or GetFirstPayRewardReply;

    internal void ApplyHoldings(IReply reply)
    {
        UpdateCurrencyManager4Server(reply.currencyManager);
        UpdateItems4Server(reply.itemManager);
    }
}
