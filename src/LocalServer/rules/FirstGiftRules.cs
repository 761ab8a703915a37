using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Reward for spending diamonds for the first time.</summary>
internal static class FirstGiftRules
{
    private const int NothingSpent = -1, Claimable = 0, Claimed = 1;

    public static void Register(RuleBook rules)
    {
        rules.OnPlayerEvent((game, data) =>
        {
            if (data is not { Event: PlayerEvent.CurrencySpent, Subject: (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND }) return;
            if (game.Save.User.firstpayReward == NothingSpent) SetState(game, Claimable);
        });
        rules.On<GetFirstPayReward, GetFirstPayRewardReply>((game, _) =>
        {
            if (game.Save.User.firstpayReward == Claimed) return new() { result = RESULT.FIRSTPAY_CHEAT_GETED };
            if (game.Save.User.firstpayReward != Claimable) return new() { result = RESULT.FIRSTPAY_CHEAT_NO };
            SetState(game, Claimed);
            game.GiveChest(game.Config.GetCoefficient("FirstPayChest"));
            return new() { result = RESULT.RESULT_SUCCESS };
        });
    }

    private static void SetState(GameSession game, int state)
    {
        game.Save.User.firstpayReward = state;
        game.PushUser();
    }
}
