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
        rules.OnPlayerEvent(HandleSpending);
        rules.On<GetFirstPayReward, GetFirstPayRewardReply>((game, _) => new() { result = ClaimReward(game) });
    }

    private static void HandleSpending(GameSession game, PlayerEventData data)
    {
        bool isSpendingDiamonds =
            data is { Event: PlayerEvent.CurrencySpent, Subject: (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND };
        if (isSpendingDiamonds && game.Save.User.firstpayReward == NothingSpent) SetRewardState(game, Claimable);
    }

    private static RESULT ClaimReward(GameSession game)
    {
        if (game.Save.User.firstpayReward == Claimed) return RESULT.FIRSTPAY_CHEAT_GETED;
        if (game.Save.User.firstpayReward != Claimable) return RESULT.FIRSTPAY_CHEAT_NO;

        SetRewardState(game, Claimed);
        game.GiveChest(game.Config.GetCoefficient("FirstPayChest"));
        return RESULT.RESULT_SUCCESS;
    }

    private static void SetRewardState(GameSession game, int state)
    {
        game.Save.User.firstpayReward = state;
        game.PushUser();
    }
}
