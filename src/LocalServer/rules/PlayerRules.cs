using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>The gift codes that the player has used.</summary>
    public HashSet<int> Codes { get; set; } = [];
}

/// <summary>The player's profile and settings, tutorial progress, gift codes and regenerating currencies.</summary>
internal static class PlayerRules
{
    public static void Register(RuleBook rules)
    {
        rules.On<SetNickname, SetNicknameReply>((game, request) => new() { result = Rename(game, request.nickname.Trim()) });
        rules.On<SetAvatar, SetAvatarReply>((game, request) =>
            new() { result = ChangePortrait(game, request.avatarId, user => user.avatar = request.avatarId) });
        rules.On<SetAvatarFrame, SetAvatarFrameReply>((game, request) =>
            new() { result = ChangePortrait(game, request.avatarFrameId, user => user.avatarFrame = request.avatarFrameId) });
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
        rules.On<GetCdkeyReward, GetCdkeyRewardReply>((game, request) => RedeemCode(game, request.cdkey.Trim()));
        rules.On<GetVigorPoint, GetVigorPointReply>(GetRegeneration);
        rules.On<GetPlayerInfo, GetPlayerInfoReply>(GetProfile);
    }

    /// <summary>Redeems a gift code, which is the ID of its table row.</summary>
    private static GetCdkeyRewardReply RedeemCode(GameSession game, string code)
    {
        if (!int.TryParse(code, out int id) || game.Config.CDKeyConfigs.Value?[id] is not { } row)
            return new() { result = RESULT.ACTIVITY_FAIL_CDKERROR };
        if (row.EndingTime != 0 && game.Now >= row.EndingTime) return new() { result = RESULT.ACTIVITY_FAIL_CDKTIMEOUT };
        if (!game.Save.Codes.Add(id)) return new() { result = RESULT.ACTIVITY_FAIL_CDKUSERD };
        var gains = new ItemManager();
        gains.item.AddRange(game.Give(CityUtil.GetIntInt(row.RewardProps)));
        return new() { result = RESULT.RESULT_SUCCESS, itemList = gains };
    }

    /// <summary>Changes the player's name. The first change is free.</summary>
    private static RESULT Rename(GameSession game, string name)
    {
        if (!NameRules.IsValid(name)) return RESULT.ACCOUNT_FAIL_LENGTH;
        User user = game.Save.User;
        if (name == user.nickname) return RESULT.ACCOUNT_FAIL_NAME_SAME;
        // Members of an alliance need different names, so that they can be told apart.
        if (AllianceMembers.Others(game).Any(member => member.Name == name)) return RESULT.FAIL_NICKNAME_EXIST;
        int price = user.nicknameUpdateNum > 0 ? game.Config.GetCoefficient("PlayerRenameConsume") : 0;
        if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price)) return RESULT.PAY_FAIL_COST;
        user.nickname = name;
        user.nicknameUpdateNum = Math.Max(user.nicknameUpdateNum, 0) + 1;
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>Changes the portrait or its frame if it's free, unlocked, or belongs to one of the player's heroes.</summary>
    private static RESULT ChangePortrait(GameSession game, int headId, Action<User> show)
    {
        if (game.Config.GetPlayerHeadConfig(headId) is not { } head) return RESULT.RESULT_FAIL_PARAM;
        bool has = HeadItemData.GetUnlockCondition(head).By == HeadUnlock.Free
            || game.Save.User.avatarFrameUnlockList.Exists(unlocked => unlocked.avatarId == headId)
            || game.HasHero(headId);
        if (!has) return RESULT.FAIL_AVATAR_FRAME_NOT_GET;
        show(game.Save.User);
        return RESULT.RESULT_SUCCESS;
    }

    private static GetVigorPointReply GetRegeneration(GameSession game, GetVigorPoint request)
    {
        var reply = new GetVigorPointReply { result = RESULT.RESULT_SUCCESS };
        foreach (Regeneration kind in Regeneration.All.Where(kind => kind.RestoreType > 0))
        {
            int seconds = game.GetSecondsToNextPoint(kind);
            game.PushCurrency(kind.Currency);
            reply.restoreList.Add(new Restore
            {
                type = kind.RestoreType, value = game.Amount(kind.Currency), nextTime = seconds > 0 ? game.Now + seconds : 0,
            });
        }
        return reply;
    }

    private static GetPlayerInfoReply GetProfile(GameSession game, GetPlayerInfo request)
    {
        User user = game.Save.User;
        if (request.userId != user.userId)
            return game.World.Find(request.userId) is { } player
                ? GetProfile(game, player)
                : new() { result = RESULT.RESULT_FAIL_PARAM };
        var reply = new GetPlayerInfoReply
        {
            result = RESULT.RESULT_SUCCESS, userId = user.userId, nickname = user.nickname, avatar = user.avatar,
            avatarFrame = user.avatarFrame, level = user.level, cup = user.cup, rank = user.rank,
            vipLevel = game.Vip?.VipLevel ?? 0, isOnline = 1,
            alliancePowerLevel = game.Save.Alliance.Position, AllianceInfo = AllianceMembers.Own(game),
        };
        FormationData defense = game.Save.Teams.Select(FormationData.Create).First(team => team.isDefend);
        for (int place = 0; place < defense.heroList.Count; place++)
        {
            if (game.FindHero(defense.heroList[place]) is { } hero) reply.heroList.Add(At(hero, copy => copy.order = place));
            if (game.Save.Soldiers.Find(held => held.warriorId == defense.soldierList[place]) is { } soldier)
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

    private static GetPlayerInfoReply GetProfile(GameSession game, SimulatedPlayer player)
    {
        var reply = new GetPlayerInfoReply
        {
            result = RESULT.RESULT_SUCCESS, userId = player.Id, nickname = player.Name, avatar = player.Avatar,
            avatarFrame = player.AvatarFrame, level = player.Level, cup = player.Cups, rank = game.RankOf(player),
            vipLevel = player.VipLevel, isOnline = player.SecondsOffline == 0 ? 1 : 0, offline = GetLastOnlineTime(game, player),
            alliancePowerLevel = AllianceMembers.PositionOf(game, player),
            AllianceInfo = player.Alliance?.ToMessage(game.Language),
        };
        for (int place = 0; place < player.Heroes.Count; place++)
        {
            player.Heroes[place].order = player.Soldiers[place].order = place;
            reply.heroList.Add(player.Heroes[place]);
            reply.warriorList.Add(player.Soldiers[place]);
        }
        return reply;
    }

    /// <summary>
    /// Returns when a simulated player was last online, including the times of chat messages and attacks on the player.
    /// </summary>
    private static int GetLastOnlineTime(GameSession game, SimulatedPlayer player) =>
        game.Save.Arena.Log.Where(fight => fight.isAttack == 0 && fight.UserInfo?.id == player.Id)
            .Select(fight => fight.createtime).Append(ChatRules.LastWrote(game, player.Id))
            .Append(game.Now - player.SecondsOffline).Max();
}
