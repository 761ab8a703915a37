/*
 * Keeps the state of a one-time gift in the saved user's firstpayReward: spending diamonds moves
 * it from -1 to 0, and a claim moves it from 0 to 1 and gives the chest.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Rewards players for spending diamonds for the first time.</summary>
internal static class FirstGiftRules
{
    private const int NothingSpent = -1, Claimable = 0, Claimed = 1;

    public static void Register(RuleBook rules)
    {
        rules.OnPlayerEvent(UnlockRewardOnFirstSpending);
        rules.On<GetFirstPayReward, GetFirstPayRewardReply>((game, _) => new() { result = ClaimFirstPurchaseReward(game) });
    }

    private static void UnlockRewardOnFirstSpending(GameSession game, PlayerEventData data)
    {
        bool isSpendingDiamonds =
            data is { Event: PlayerEvent.CurrencySpent, Subject: (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND };
        // Later spending changes nothing, because the state is then 0 or 1, so a claimed gift
        // can't become claimable again.
        if (isSpendingDiamonds && game.Save.User.firstpayReward == NothingSpent) SetFirstPurchaseRewardState(game, Claimable);
    }

    private static RESULT ClaimFirstPurchaseReward(GameSession game)
    {
        if (game.Save.User.firstpayReward == Claimed) return RESULT.FIRSTPAY_CHEAT_GETED;
        if (game.Save.User.firstpayReward != Claimable) return RESULT.FIRSTPAY_CHEAT_NO;

        SetFirstPurchaseRewardState(game, Claimed);
        game.GiveChest(game.Config.GetCoefficient("FirstPayChest"));
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>
    /// Both state changes go through here, so the profile is pushed with the new value each time.
    /// </summary>
    private static void SetFirstPurchaseRewardState(GameSession game, int state)
    {
        game.Save.User.firstpayReward = state;
        game.PushPlayerProfile();
    }
}
