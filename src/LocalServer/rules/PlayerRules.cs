using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>The gift codes that the player has used.</summary>
    public HashSet<int> Codes { get; set; } = [];
}

/// <summary>The player's profile, the progress of the tutorial and the vigor that comes back.</summary>
internal static class PlayerRules
{
    public static void Register(RuleBook rules)
    {
        rules.On<SetNickname, SetNicknameReply>((game, request) => new() { result = Rename(game, request.nickname.Trim()) });
        rules.On<SetAvatar, SetAvatarReply>((game, request) =>
            new() { result = Show(game, request.avatarId, user => user.avatar = request.avatarId) });
        rules.On<SetAvatarFrame, SetAvatarFrameReply>((game, request) =>
            new() { result = Show(game, request.avatarFrameId, user => user.avatarFrame = request.avatarFrameId) });
        rules.On<SetNationalFlag, SetNationalFlagReply>((game, request) =>
        {
            game.Save.User.nationalFlag = request.flagId;
            return new() { result = RESULT.RESULT_SUCCESS };
        });
        rules.On<SetLanguage, SetLanguageReply>((game, request) =>
        {
            game.Save.User.language = request.languageId;
            return new() { result = RESULT.RESULT_SUCCESS };
        });
        rules.On<SetNewbieHelp, SetNewbieHelpReply>((game, request) =>
        {
            game.Save.User.newbieHelpConfigId = request.configId;
            return new() { result = RESULT.RESULT_SUCCESS, configId = request.configId };
        });
        rules.On<GetCdkeyReward, GetCdkeyRewardReply>((game, request) => Redeem(game, request.cdkey.Trim()));
        rules.On<GetVigorPoint, GetVigorPointReply>(TellVigor);
        rules.On<GetPlayerInfo, GetPlayerInfoReply>(Describe);
    }

    /// <summary>Gives what a code brings. The codes are the numbers of their rows.</summary>
    private static GetCdkeyRewardReply Redeem(GameSession game, string code)
    {
        if (!int.TryParse(code, out int id) || game.Config.CDKeyConfigs.Value?[id] is not { } row)
            return new() { result = RESULT.ACTIVITY_FAIL_CDKERROR };
        if (row.EndingTime != 0 && game.Now >= row.EndingTime) return new() { result = RESULT.ACTIVITY_FAIL_CDKTIMEOUT };
        if (!game.Save.Codes.Add(id)) return new() { result = RESULT.ACTIVITY_FAIL_CDKUSERD };
        var gains = new ItemManager();
        gains.item.AddRange(game.Give(CityUtil.GetIntInt(row.RewardProps)));
        return new() { result = RESULT.RESULT_SUCCESS, itemList = gains };
    }

    /// <summary>The first name is free.</summary>
    private static RESULT Rename(GameSession game, string name)
    {
        if (!NameRules.Fits(name)) return RESULT.ACCOUNT_FAIL_LENGTH;
        User user = game.Save.User;
        if (name == user.nickname) return RESULT.ACCOUNT_FAIL_NAME_SAME;
        // Those who talk with each other can be told apart.
        if (AllianceMembers.Others(game).Any(member => member.Name == name)) return RESULT.FAIL_NICKNAME_EXIST;
        int price = user.nicknameUpdateNum > 0 ? game.Config.Coefficient("PlayerRenameConsume") : 0;
        if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price)) return RESULT.PAY_FAIL_COST;
        user.nickname = name;
        user.nicknameUpdateNum = Math.Max(user.nicknameUpdateNum, 0) + 1;
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>A head or frame must be free, unlocked, or that of a hero the player has.</summary>
    private static RESULT Show(GameSession game, int headId, Action<User> show)
    {
        if (game.Config.GetPlayerHeadConfig(headId) is not { } head) return RESULT.RESULT_FAIL_PARAM;
        bool has = HeadItemData.Condition(head).By == HeadUnlock.Free
            || game.Save.User.avatarFrameUnlockList.Exists(unlocked => unlocked.avatarId == headId)
            || game.HasHero(headId);
        if (!has) return RESULT.FAIL_AVATAR_FRAME_NOT_GET;
        show(game.Save.User);
        return RESULT.RESULT_SUCCESS;
    }

    private static GetVigorPointReply TellVigor(GameSession game, GetVigorPoint request)
    {
        var reply = new GetVigorPointReply { result = RESULT.RESULT_SUCCESS };
        foreach (Regrowth kind in Regrowth.All.Where(kind => kind.RestoreType > 0))
        {
            int seconds = game.SecondsToNext(kind);
            game.Tell(kind.Currency);
            reply.restoreList.Add(new Restore
            {
                type = kind.RestoreType, value = game.Amount(kind.Currency), nextTime = seconds > 0 ? game.Now + seconds : 0,
            });
        }
        return reply;
    }

    private static GetPlayerInfoReply Describe(GameSession game, GetPlayerInfo request)
    {
        User user = game.Save.User;
        if (request.userId != user.userId)
            return game.World.Find(request.userId) is { } neighbour
                ? Describe(game, neighbour)
                : new() { result = RESULT.RESULT_FAIL_PARAM };
        var reply = new GetPlayerInfoReply
        {
            result = RESULT.RESULT_SUCCESS, userId = user.userId, nickname = user.nickname, avatar = user.avatar,
            avatarFrame = user.avatarFrame, level = user.level, cup = user.cup, rank = user.rank,
            vipLevel = game.Vip?.VipLevel ?? 0, isOnline = 1,
            alliancePowerLevel = game.Save.Alliance.Position, AllianceInfo = AllianceMembers.Own(game),
        };
        FormationData defence = game.Save.Teams.Select(FormationData.Create).First(team => team.isDefend);
        for (int place = 0; place < defence.heroList.Count; place++)
        {
            if (game.FindHero(defence.heroList[place]) is { } hero) reply.heroList.Add(At(hero, copy => copy.order = place));
            if (game.Save.Soldiers.Find(held => held.warriorId == defence.soldierList[place]) is { } soldier)
                reply.warriorList.Add(At(soldier, copy => copy.order = place));
        }
        return reply;

        static T At<T>(T record, Action<T> put) where T : Record, new()
        {
            T copy = ProtocolSerializer.Clone(record);
            put(copy);
            return copy;
        }
    }

    private static GetPlayerInfoReply Describe(GameSession game, Neighbour neighbour)
    {
        var reply = new GetPlayerInfoReply
        {
            result = RESULT.RESULT_SUCCESS, userId = neighbour.Id, nickname = neighbour.Name, avatar = neighbour.Avatar,
            avatarFrame = neighbour.AvatarFrame, level = neighbour.Level, cup = neighbour.Cups, rank = game.RankOf(neighbour),
            vipLevel = neighbour.VipLevel, isOnline = neighbour.Away == 0 ? 1 : 0, offline = LastHere(game, neighbour),
            alliancePowerLevel = AllianceMembers.PositionOf(game, neighbour),
            AllianceInfo = neighbour.Alliance?.Describe(game.Language),
        };
        for (int place = 0; place < neighbour.Heroes.Count; place++)
        {
            neighbour.Heroes[place].order = neighbour.Soldiers[place].order = place;
            reply.heroList.Add(neighbour.Heroes[place]);
            reply.warriorList.Add(neighbour.Soldiers[place]);
        }
        return reply;
    }

    /// <summary>When somebody last played. Who wrote something or attacked the player was there.</summary>
    private static int LastHere(GameSession game, Neighbour neighbour) =>
        game.Save.Arena.Log.Where(fight => fight.isAttack == 0 && fight.UserInfo?.id == neighbour.Id)
            .Select(fight => fight.createtime).Append(ChatRules.LastWrote(game, neighbour.Id))
            .Append(game.Now - neighbour.Away).Max();
}
