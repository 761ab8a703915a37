using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Who the player is, and what a login answers.</summary>
internal static class LoginRules
{
    public static void Register(RuleBook rules)
    {
        rules.StartWith("player", game => game.Save.User = new User { userId = 100001, nickname = "Jarl", level = 1, nicknameUpdateNum = 0 });
        rules.On<Login, LoginReply>(LogIn);
    }

    private static LoginReply LogIn(GameSession game, Login request)
    {
        User user = ProtocolSerializer.Clone(game.Save.User);
        user.currencyManager = new();
        foreach ((CURRENCY_TYPE type, int amount) in game.Save.Currencies)
            user.currencyManager.currency.Add(new Currency { type = type, num = amount });
        return new LoginReply { result = RESULT.RESULT_SUCCESS, user = user };
    }
}
