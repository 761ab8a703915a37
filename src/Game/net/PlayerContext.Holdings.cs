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
        MessagePublisher.Instance.Subscribe<SetUpSpeedBuildingUpdateReply>(TakeHoldings);
        MessagePublisher.Instance.Subscribe<CancelBuildingUpdateReply>(TakeHoldings);
        MessagePublisher.Instance.Subscribe<SetBuildingPowerReply>(TakeHoldings);
        MessagePublisher.Instance.Subscribe<GetFirstPayRewardReply>(TakeHoldings);
    }

    /// <summary>
    /// Whether a subscriber has already applied the reply. Applying it twice would mean that new items no longer count as new.
    /// </summary>
    internal static bool HasTakenHoldings(IReply reply) =>
        reply is SetUpSpeedBuildingUpdateReply or CancelBuildingUpdateReply or SetBuildingPowerReply or GetFirstPayRewardReply;

    internal void TakeHoldings(IReply reply)
    {
        UpdateCurrencyManager4Server(reply.currencyManager);
        UpdateItems4Server(reply.itemManager);
    }
}
