/*
 * Answers the client's requests about the player's identity and profile. Register maps each
 * request to a handler that works on the session's save and replies with a result code. Handlers
 * that can refuse a request run their checks first and change the save only once these have
 * passed. Profiles come from two sources: the save for the player's own ID, and the simulated
 * world for others.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>The gift codes that the player has used.</summary>
    public HashSet<int> Codes { get; set; } = [];
}

/// <summary>Handles the player's profile and settings, tutorial progress, gift codes and regenerating currencies.</summary>
internal static class PlayerRules
{
    public static void Register(RuleBook rules)
    {
        // The name is trimmed before it is validated and compared, so adding spaces around the
        // current name doesn't count as a change.
        rules.On<SetNickname, SetNicknameReply>((game, request) => new() { result = ChangeName(game, request.nickname.Trim()) });
        rules.On<SetAvatar, SetAvatarReply>((game, request) => new() { result = ChangePortrait(game, request.avatarId) });
        rules.On<SetAvatarFrame, SetAvatarFrameReply>((game, request) =>
            new() { result = ChangePortraitFrame(game, request.avatarFrameId) });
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
        rules.On<GetVigorPoint, GetVigorPointReply>(GetRegenerationTimes);
        rules.On<GetPlayerInfo, GetPlayerInfoReply>(GetPlayerProfile);
    }

    /// <summary>Redeems a gift code, which is the ID of its table row.</summary>
    private static GetCdkeyRewardReply RedeemCode(GameSession game, string code)
    {
        // Text that isn't a number and a number without a gift both end up as null and get the
        // same error. Codes are compared as numbers, so "07" and "7" are the same code.
        CDKeyConfig? gift = int.TryParse(code, out int id) ? game.Config.CDKeyConfigs.Value?[id] : null;
        if (gift == null) return new() { result = RESULT.ACTIVITY_FAIL_CDKERROR };

        // An ending time of 0 means that the gift doesn't expire. Otherwise, it is already expired
        // in the very second of its ending time.
        bool hasExpired = gift.EndingTime != 0 && game.Now >= gift.EndingTime;
        if (hasExpired) return new() { result = RESULT.ACTIVITY_FAIL_CDKTIMEOUT };

        // Add records the code and reports whether it was new. It comes after the expiry check, so
        // that a rejected code isn't stored as used, and before the items are given.
        bool isUnused = game.Save.Codes.Add(id);
        if (!isUnused) return new() { result = RESULT.ACTIVITY_FAIL_CDKUSERD };

        var items = new ItemManager();
        // The reply lists what Give returns rather than the configured rewards.
        items.item.AddRange(game.Give(CityUtil.GetIntInt(gift.RewardProps)));
        return new() { result = RESULT.RESULT_SUCCESS, itemList = items };
    }

    /// <summary>Changes the player's name. The first change is free.</summary>
    private static RESULT ChangeName(GameSession game, string name)
    {
        // The checks that can reject a name all come before the payment, so a refused change costs
        // nothing.
        if (!NameRules.IsValid(name)) return RESULT.ACCOUNT_FAIL_LENGTH;

        User user = game.Save.User;
        if (name == user.nickname) return RESULT.ACCOUNT_FAIL_NAME_SAME;
        // Members of an alliance need different names, so that they can be told apart.
        if (AllianceMembers.GetOtherMembers(game).Any(member => member.Name == name)) return RESULT.FAIL_NICKNAME_EXIST;

        // The number of earlier changes is -1 if it's unknown.
        int previousChanges = Math.Max(user.nicknameUpdateNum, 0);
        // An unknown count was raised to 0 above, so such a player also gets a free change. For
        // example, -1 becomes 0, the price is 0 and the count is saved as 1, which makes the next
        // change cost diamonds.
        bool isFirstChange = previousChanges == 0;
        int price = isFirstChange ? 0 : game.Config.GetCoefficient("PlayerRenameConsume");
        // The free change takes this path too, with a price of 0.
        bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price);
        if (!isPaid) return RESULT.PAY_FAIL_COST;

        user.nickname = name;
        user.nicknameUpdateNum = previousChanges + 1;
        return RESULT.RESULT_SUCCESS;
    }

    private static RESULT ChangePortrait(GameSession game, int portraitId)
    {
        // Portraits and frames share one ID check, which returns the error that the client gets.
        // The save is only touched on success.
        RESULT result = CheckPortraitOrFrame(game, portraitId);
        if (result == RESULT.RESULT_SUCCESS) game.Save.User.avatar = portraitId;
        return result;
    }

    private static RESULT ChangePortraitFrame(GameSession game, int frameId)
    {
        RESULT result = CheckPortraitOrFrame(game, frameId);
        if (result == RESULT.RESULT_SUCCESS) game.Save.User.avatarFrame = frameId;
        return result;
    }

    /// <summary>
    /// Checks whether the player can use a portrait or a frame. The player can use those that are free or unlocked, and portraits
    /// of their own heroes.
    /// </summary>
    private static RESULT CheckPortraitOrFrame(GameSession game, int headId)
    {
        PlayerHeadConfig? head = game.Config.GetPlayerHeadConfig(headId);
        if (head == null) return RESULT.RESULT_FAIL_PARAM;

        bool isFree = HeadItemData.GetUnlockCondition(head).By == HeadUnlock.Free;
        // The unlock list holds portraits as well as frames, despite its name, so both are looked
        // up by the same ID.
        bool isUnlocked = game.Save.User.avatarFrameUnlockList.Exists(unlocked => unlocked.avatarId == headId);
        // A hero's portrait has the same ID as the hero, which is why the portrait's ID can be
        // passed to HasHero.
        bool canUse = isFree || isUnlocked || game.HasHero(headId);
        return canUse ? RESULT.RESULT_SUCCESS : RESULT.FAIL_AVATAR_FRAME_NOT_GET;
    }

    private static GetVigorPointReply GetRegenerationTimes(GameSession game, GetVigorPoint request)
    {
        var reply = new GetVigorPointReply { result = RESULT.RESULT_SUCCESS };
        // Leave out skill points, which have the restore type 0, because they're sent in a different message.
        foreach (Regeneration regeneration in Regeneration.All.Where(regeneration => regeneration.RestoreType > 0))
        {
            int seconds = game.GetSecondsToNextPoint(regeneration);
            game.PushCurrency(regeneration.Currency);
            // The client gets a point in time instead of a duration: with 90 seconds left at time
            // 1000, nextTime is 1090. It is 0 if there is nothing to wait for.
            reply.restoreList.Add(new Restore
            {
                type = regeneration.RestoreType,
                value = game.Amount(regeneration.Currency),
                nextTime = seconds > 0 ? game.Now + seconds : 0,
            });
        }
        return reply;
    }

    private static GetPlayerInfoReply GetPlayerProfile(GameSession game, GetPlayerInfo request)
    {
        // The player's own ID has to be handled first, since the lookup below only covers
        // simulated players. An ID that is found in neither place gives a parameter error.
        if (request.userId == game.Save.User.userId) return GetOwnProfile(game);

        SimulatedPlayer? player = game.World.Find(request.userId);
        return player != null ? GetPlayerProfile(game, player) : new() { result = RESULT.RESULT_FAIL_PARAM };
    }

    private static GetPlayerInfoReply GetOwnProfile(GameSession game)
    {
        User user = game.Save.User;
        // A player who asks for their own profile is online by definition, so isOnline is fixed at
        // 1 and no offline time is set. Without a VIP entry, the VIP level is 0.
        var reply = new GetPlayerInfoReply
        {
            result = RESULT.RESULT_SUCCESS,
            userId = user.userId,
            nickname = user.nickname,
            avatar = user.avatar,
            avatarFrame = user.avatarFrame,
            level = user.level,
            cup = user.cup,
            rank = user.rank,
            vipLevel = game.Vip?.VipLevel ?? 0,
            isOnline = 1,
            alliancePowerLevel = game.Save.Alliance.Position,
            AllianceInfo = AllianceMembers.GetOwnAlliance(game),
        };
        AddDefenseTeamToProfile(game, reply);
        return reply;
    }

    /// <summary>
    /// Adds the player's defending team to a profile. The heroes and soldiers are copied, because their slots are only needed in
    /// the reply.
    /// </summary>
    private static void AddDefenseTeamToProfile(GameSession game, GetPlayerInfoReply reply)
    {
        // First throws if no team is marked as defending, so the save must contain one.
        FormationData defense = game.Save.Teams.Select(FormationData.Create).First(team => team.isDefend);
        for (int slot = 0; slot < defense.heroList.Count; slot++)
        {
            // The hero and soldier lists run in parallel, with the index as the slot, so the
            // soldier list must be at least as long as the hero list. A slot whose hero isn't
            // found is skipped without moving the others: heroes in slots 0 and 2 keep the orders
            // 0 and 2.
            Hero? hero = game.FindHero(defense.heroList[slot]);
            if (hero != null)
            {
                hero = ProtocolSerializer.Clone(hero);
                hero.order = slot;
                reply.heroList.Add(hero);
            }

            // The soldier is looked up even if the slot has no hero, so the two lists in the reply
            // can differ in length. The order is what ties their entries together.
            Warrior? soldier = game.Save.Soldiers.Find(owned => owned.warriorId == defense.soldierList[slot]);
            if (soldier != null)
            {
                soldier = ProtocolSerializer.Clone(soldier);
                soldier.order = slot;
                reply.warriorList.Add(soldier);
            }
        }
    }

    private static GetPlayerInfoReply GetPlayerProfile(GameSession game, SimulatedPlayer player)
    {
        // Rank, alliance position and last online time are worked out for the current session,
        // while the other values are taken from the simulated player.
        var reply = new GetPlayerInfoReply
        {
            result = RESULT.RESULT_SUCCESS,
            userId = player.Id,
            nickname = player.Name,
            avatar = player.Avatar,
            avatarFrame = player.AvatarFrame,
            level = player.Level,
            cup = player.Cups,
            rank = game.GetArenaRank(player),
            vipLevel = player.VipLevel,
            isOnline = player.SecondsOffline == 0 ? 1 : 0,
            offline = GetLastOnlineTime(game, player),
            alliancePowerLevel = AllianceMembers.GetPosition(game, player),
            AllianceInfo = player.Alliance?.ToMessage(game.Language),
        };
        for (int slot = 0; slot < player.Heroes.Count; slot++)
        {
            // The slots are written to the simulated player's own objects, unlike in the player's
            // own profile, where copies are used. Soldiers needs an entry for every hero, because
            // both lists are read with the same index.
            player.Heroes[slot].order = slot;
            player.Soldiers[slot].order = slot;
            reply.heroList.Add(player.Heroes[slot]);
            reply.warriorList.Add(player.Soldiers[slot]);
        }
        return reply;
    }

    /// <summary>
    /// Returns when a simulated player was last online, including the times of chat messages and attacks on the player.
    /// </summary>
    private static int GetLastOnlineTime(GameSession game, SimulatedPlayer player)
    {
        int lastVisit = game.Now - player.SecondsOffline;
        int lastMessage = ChatRules.GetLastMessageTime(game, player.Id);
        // If isAttack is 0, the player was attacked.
        IEnumerable<int> attackTimes = game.Save.Arena.Log
            .Where(fight => fight.isAttack == 0 && fight.UserInfo?.id == player.Id)
            .Select(fight => fight.createtime);
        // The latest time wins: at time 1000, a player who is 300 seconds offline, wrote at 850
        // and was attacked at 600 was last online at 850. The two appended values also keep Max
        // from throwing when there are no attacks.
        return attackTimes.Append(lastVisit).Append(lastMessage).Max();
    }
}
