using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Creates the player's profile, and sends it at each login.</summary>
internal static class LoginRules
{
    public static void Register(RuleBook rules)
    {
        // Create the profile first (step 0), because other parts of a new player need it.
        rules.OnNewPlayer("player", game => game.Save.User = new User
        {
            userId = 100001,
            nickname = "Jarl",
            nicknameUpdateNum = 0,
            level = 1,
            avatar = 101,
            avatarFrame = 201,
            nationalFlag = 1,
        }, step: 0);
        rules.On<Login, LoginReply>(LogIn);
    }

    private static LoginReply LogIn(GameSession game, Login request)
    {
        User user = ProtocolSerializer.Clone(game.Save.User);
        // The portraits of the player's own heroes are always unlocked.
        user.avatarFrameUnlockList.AddRange(
            game.Save.Heroes.Select(hero => new avatarFrameUnlockList { avatarId = hero.mHeroId }));

        user.currencyManager = new();
        // Copy the keys, because Amount can change the dictionary.
        foreach (CURRENCY_TYPE type in game.Save.Currencies.Keys.ToArray())
        {
            user.currencyManager.currency.Add(new Currency { type = type, num = game.Amount(type) });
            // The client only reads the profile at the first login. After a reconnect, it needs the amounts separately, because
            // updates may have been lost with the previous connection.
            game.PushCurrency(type);
        }
        return new LoginReply { result = RESULT.RESULT_SUCCESS, user = user };
    }
}
