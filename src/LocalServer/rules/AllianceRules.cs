using System.Text;
using Client;
using Common;
using Server;
using static Common.RESULT;

namespace VelkGame.LocalServer;

/// <summary>Lets the player find, found, join, manage and leave alliances.</summary>
internal static class AllianceRules
{
    private const int PageSize = 20, MaxApplications = 5;
    private const int MinNameBytes = 2, MaxNameBytes = 20, MaxMessageBytes = 140, MaxNoticeBytes = 120;

    /// <summary>Maximum time until an alliance answers an application, in seconds.</summary>
    public const int MaxAnswerTime = 3000;

    public static void Register(RuleBook rules)
    {
        rules.OnTimePassed(AllianceSimulation.CatchUp);
        rules.OnSimulateProgress(SimulateProgress, step: 2);
        rules.On<GetAllianceInfo, GetAllianceInfoReply>(GetInfo);
        rules.On<GetAllianceList, GetAllianceListReply>(ListAlliances);
        rules.On<SetAllianceCreate, SetAllianceCreateReply>(FoundAlliance);
        rules.On<SetAllianceJoin, SetAllianceJoinReply>(Join);
        rules.On<SetAllianceSetup, SetAllianceSetupReply>((game, request) => new() { result = ChangeSettings(game, request) });
        rules.On<SetAllianceQuit, SetAllianceQuitReply>((game, _) => new() { result = Quit(game) });
        rules.On<SetAllianceRemove, SetAllianceRemoveReply>((game, _) => new() { result = Dissolve(game) });
        rules.On<GetAllianceJoinList, GetAllianceJoinListReply>((game, _) =>
        {
            var reply = new GetAllianceJoinListReply { result = RESULT_SUCCESS };
            reply.allianceMember.AddRange(game.Save.Alliance.Applicants.Select(game.World.Find).OfType<SimulatedPlayer>()
                .Select(applicant => AllianceMembers.CreateMessage(game, applicant)));
            return reply;
        });
        rules.On<SetAllianceJoinAdmin, SetAllianceJoinAdminReply>((game, request) => new() { result = AnswerApplications(game, request) });
        rules.On<SetAlliancePower, SetAlliancePowerReply>(ChangeRank);
        rules.On<SetAllianceAdmin, SetAllianceAdminReply>(
            (game, request) => new() { result = ChangeLeader(game, request.adminUserId) });
        rules.On<SetAllianceKickout, SetAllianceKickoutReply>(
            (game, request) => new() { result = RemoveMember(game, request.kickUserId) });
    }

    public static void JoinAlliance(GameSession game, SimulatedAlliance alliance) =>
        SetAlliance(game, alliance.ToMessage(game.Language), AllianceMembers.NewMember, AllianceMessage.Joined);

    /// <summary>Whether a player meets the conditions for joining an alliance.</summary>
    public static bool MeetsConditions(ConfigDataMgr config, Alliance alliance, int level, int cups) =>
        cups >= config.GetJoinCondition(1, alliance.joinCup) && level >= config.GetJoinCondition(2, alliance.joinLevel);

    private static void SetAlliance(GameSession game, Alliance alliance, int position, AllianceMessage message)
    {
        game.Save.Alliance = new AllianceSave { Own = alliance, Position = position, Joined = game.Now, Watched = game.Now };
        AllianceMembers.Announce(game, message, game.Save.User.userId);
    }

    /// <summary>Makes the player a member of an alliance since the first day.</summary>
    private static void SimulateProgress(GameSession game, int days)
    {
        // Update the other players, whose progress depends on the player's.
        game.Save.World.Changes++;
        JoinAlliance(game, GetJoinableAlliances(game, game.World.Alliances).First());
        game.Save.Alliance.Joined = game.Now - days * GameSession.SecondsPerDay;
        game.Save.Alliance.Titan = Titan.CreateTitan(game, level: 3);
    }

    private static GetAllianceInfoReply GetInfo(GameSession game, GetAllianceInfo request)
    {
        Alliance? own = AllianceMembers.GetOwnAlliance(game);
        var reply = new GetAllianceInfoReply { result = RESULT_SUCCESS };
        if (request.allianceId == 0 || request.allianceId == own?.allianceId)
        {
            if (own == null) return new() { result = ALLIANCE_FAIL_NOTJOIN };
            reply.allianceInfo = own;
            reply.allianceMember.AddRange(AllianceMembers.GetAll(game));
            return reply;
        }
        if (game.World.FindAlliance(request.allianceId) is not { } found) return new() { result = ALLIANCE_FAIL_NOTFIND };
        reply.allianceInfo = CreateMessage(game, found);
        reply.allianceMember.AddRange(found.Members.Select(member => AllianceMembers.CreateMessage(game, member)));
        return reply;
    }

    private static Alliance CreateMessage(GameSession game, SimulatedAlliance alliance)
    {
        Alliance record = alliance.ToMessage(game.Language);
        if (game.Save.Alliance.Applied.ContainsKey(alliance.Id)) record.joinState = ALLIANCE_MY_STATE.STATE_APPLY;
        return record;
    }

    /// <summary>
    /// Lists the alliances whose name contains a text, those that the player can join, or one page of all alliances.
    /// </summary>
    private static GetAllianceListReply ListAlliances(GameSession game, GetAllianceList request)
    {
        string name = request.allianceName.Trim();
        IEnumerable<SimulatedAlliance> found =
            game.World.Alliances.Where(alliance => alliance.Id != game.Save.Alliance.Own?.allianceId);
        if (name != "")
            found = found.Where(alliance => alliance.Name.Contains(name, StringComparison.OrdinalIgnoreCase)).Take(PageSize);
        else if (request.canJoin != 0) found = GetJoinableAlliances(game, found).Take(PageSize);
        else found = found.Skip(request.page * PageSize).Take(PageSize);
        var reply = new GetAllianceListReply { result = RESULT_SUCCESS };
        reply.allianceList.AddRange(found.Select(alliance => CreateMessage(game, alliance)));
        return reply;
    }

    /// <summary>
    /// Returns the alliances that the player can join. Those with named characters come first, then those whose members are close
    /// to the player's level.
    /// </summary>
    public static IEnumerable<SimulatedAlliance> GetJoinableAlliances(
        GameSession game, IEnumerable<SimulatedAlliance> alliances) => alliances
        .Where(alliance => alliance.Members.Count < AllianceMembers.GetMaxMembers(game)
            && MeetsConditions(game.Config, alliance.ToMessage(game.Language), game.Save.User.level, game.Save.Arena.Cups))
        .OrderByDescending(alliance => alliance.Leader.Character != null)
        .ThenBy(alliance =>
            Math.Abs(alliance.Members.Average(member => member.Level) - game.Save.User.level) - alliance.Members.Count / 5);

    private static SetAllianceCreateReply FoundAlliance(GameSession game, SetAllianceCreate form)
    {
        string name = form.allianceName.Trim();
        RESULT refusal = game.Save.Alliance.Own != null ? ALLIANCE_FAIL_JOINED
            : Encoding.UTF8.GetByteCount(name) is < MinNameBytes or > MaxNameBytes ? ALLIANCE_FAIL_LENNAME
            : game.Config.CheckDirtyWords(name) ? ALLIANCE_FAIL_BADNAME
            : game.World.Alliances.Any(known => known.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) ? ALLIANCE_FAIL_NAME
            : CheckTexts(game, form.allianceMessage, form.allianceNotice);
        if (refusal != RESULT_SUCCESS) return new() { result = refusal };
        if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, game.Config.GetCoefficient("AllianceCreateConsume")))
            return new() { result = PAY_FAIL_COST };

        var alliance = new Alliance
        {
            allianceId = game.NewId(), allianceName = name,
            allianceMessage = form.allianceMessage, allianceNotice = form.allianceNotice,
            joinType = form.joinType, joinCup = form.joinCup, joinLevel = form.joinLevel,
            flagBG = form.flagBG, flagDP = form.flagDP,
            allianceflag = form.allianceFlag,
        };
        if (game.Save.World.Founded is { } before) game.Save.World.FoundedBefore.Add(before);
        game.Save.World.Founded = alliance;
        game.Save.World.SetUps[alliance.allianceId] = ProtocolSerializer.Clone(alliance);
        game.Save.World.Changes++;
        SetAlliance(game, alliance, AllianceMembers.Leader, AllianceMessage.Founded);
        return new() { result = RESULT_SUCCESS, allianceId = alliance.allianceId };
    }

    private static RESULT CheckTexts(GameSession game, string message, string notice) =>
        Encoding.UTF8.GetByteCount(message) > MaxMessageBytes ? ALLIANCE_FAIL_LENMESSAGE
        : Encoding.UTF8.GetByteCount(notice) > MaxNoticeBytes ? ALLIANCE_FAIL_LENNOTICE
        : game.Config.CheckDirtyWords(message) ? ALLIANCE_FAIL_BADMESSAGE
        : game.Config.CheckDirtyWords(notice) ? ALLIANCE_FAIL_BADNOTICE
        : RESULT_SUCCESS;

    private static SetAllianceJoinReply Join(GameSession game, SetAllianceJoin request)
    {
        AllianceSave alliance = game.Save.Alliance;
        SetAllianceJoinReply Refuse(RESULT result) => new() { result = result, allianceId = request.allianceId };
        if (alliance.Own != null) return Refuse(ALLIANCE_FAIL_JOINED);
        if (game.World.FindAlliance(request.allianceId) is not { } found) return Refuse(ALLIANCE_FAIL_NOTFIND);
        Alliance record = found.ToMessage(game.Language);
        if (found.Members.Count >= AllianceMembers.GetMaxMembers(game)) return Refuse(ALLIANCE_FAIL_PEOPLETOP);
        if (game.Save.Arena.Cups < game.Config.GetJoinCondition(1, record.joinCup)) return Refuse(ALLIANCE_FAIL_CUP);
        if (game.Save.User.level < game.Config.GetJoinCondition(2, record.joinLevel)) return Refuse(ALLIANCE_FAIL_LEVEL);
        if (record.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN)
        {
            JoinAlliance(game, found);
            return new() { result = RESULT_SUCCESS, applyState = ALLIANCE_APPLY_STATE.IS_JOIN, allianceId = found.Id };
        }
        if (alliance.Applied.ContainsKey(found.Id)) return Refuse(ALLIANCE_FAIL_APPLYED);
        if (alliance.Applied.Count >= MaxApplications) return Refuse(ALLIANCE_FAIL_APPLYTOP);
        alliance.Applied[found.Id] = game.Now + game.Random.Next(MaxAnswerTime / 10, MaxAnswerTime);
        return new() { result = RESULT_SUCCESS, applyState = ALLIANCE_APPLY_STATE.IS_APPLY, allianceId = found.Id };
    }

    private static RESULT ChangeSettings(GameSession game, SetAllianceSetup form)
    {
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Own is not { } own) return ALLIANCE_FAIL_NOTJOIN;
        if (alliance.Position > AllianceMembers.Officer) return ALLIANCE_FAIL_POWER;
        if (CheckTexts(game, form.allianceMessage, form.allianceNotice) is var refusal and not RESULT_SUCCESS) return refusal;
        (own.allianceMessage, own.allianceNotice) = (form.allianceMessage, form.allianceNotice);
        (own.joinType, own.joinCup, own.joinLevel) = (form.joinType, form.joinCup, form.joinLevel);
        (own.flagBG, own.flagDP, own.allianceflag) = (form.flagBG, form.flagDP, form.allianceFlag);
        game.Save.World.SetUps[own.allianceId] = ProtocolSerializer.Clone(own);
        game.Save.World.Changes++;
        AllianceMembers.Announce(game, AllianceMessage.SettingsChanged, game.Save.User.userId);
        return RESULT_SUCCESS;
    }

    /// <summary>
    /// Leaves the alliance. The other members keep their ranks. If the player was the leader, the highest-ranking member takes
    /// over.
    /// </summary>
    private static RESULT Quit(GameSession game)
    {
        if (game.Save.Alliance.Own == null) return ALLIANCE_FAIL_NOTJOIN;
        if (AllianceMembers.GetOthers(game).Count == 0) return Dissolve(game);
        AllianceMembers.Announce(game, AllianceMessage.Left, game.Save.User.userId);
        TitanRules.HandleLeavingAlliance(game);
        foreach (SimulatedPlayer member in AllianceMembers.GetOthers(game))
            game.Save.World.Ranks[member.Id] = AllianceMembers.GetPosition(game, member);
        game.Save.World.Changes++;
        game.Save.Alliance = new AllianceSave();
        return RESULT_SUCCESS;
    }

    /// <summary>Dissolves the alliance. This is only possible if the player is the last member.</summary>
    private static RESULT Dissolve(GameSession game)
    {
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Own == null) return ALLIANCE_FAIL_NOTJOIN;
        if (alliance.Position != AllianceMembers.Leader || AllianceMembers.GetOthers(game).Count > 0) return ALLIANCE_FAIL_POWER;
        TitanRules.HandleLeavingAlliance(game);
        game.Save.World.Changes++;
        game.Save.Alliance = new AllianceSave();
        return RESULT_SUCCESS;
    }

    private static RESULT AnswerApplications(GameSession game, SetAllianceJoinAdmin request)
    {
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Own == null || alliance.Position > AllianceMembers.Officer) return ALLIANCE_FAIL_POWER;
        int[] answered = [.. alliance.Applicants.Where(id => request.userId == 0 || id == request.userId)];
        if (request.applyState == ALLIANCE_JOIN_STATE.SET_REFUSE)
        {
            alliance.Applicants.RemoveAll(answered.Contains);
            return RESULT_SUCCESS;
        }
        if (AllianceMembers.GetOthers(game).Count + 1 + answered.Length > AllianceMembers.GetMaxMembers(game)) return ACCOUNT_FAIL_LENGTH;
        foreach (int id in answered) AllianceSimulation.AddMember(game, id);
        return RESULT_SUCCESS;
    }

    /// <summary>
    /// Checks whether the player can manage another member. Only the leader and officers can, and only members of a lower rank.
    /// </summary>
    private static RESULT CheckAuthority(GameSession game, int userId, out int position)
    {
        position = 0;
        if (game.Save.Alliance.Own == null) return ALLIANCE_FAIL_NOTJOIN;
        if (AllianceMembers.GetOthers(game).FirstOrDefault(member => member.Id == userId) is not { } member)
            return ALLIANCE_FAIL_MEMBER_EMPTY;
        position = AllianceMembers.GetPosition(game, member);
        return game.Save.Alliance.Position <= AllianceMembers.Officer && position > game.Save.Alliance.Position
            ? RESULT_SUCCESS : ALLIANCE_FAIL_POWER;
    }

    private static SetAlliancePowerReply ChangeRank(GameSession game, SetAlliancePower request)
    {
        RESULT result = CheckAuthority(game, request.memberId, out int position);
        if (result != RESULT_SUCCESS) return new() { result = result };
        if (game.Save.Alliance.Position != AllianceMembers.Leader) return new() { result = ALLIANCE_FAIL_POWER };
        bool isRaised = request.PowerLevel == ALLIANCE_SET_POWER.POWER_UP;
        int next = position + (isRaised ? -1 : 1);
        if (next is < AllianceMembers.Officer or > AllianceMembers.NewMember) return new() { result = ALLIANCE_FAIL_POWERED };
        game.Save.Alliance.Positions[request.memberId] = next;
        AllianceMembers.Announce(game, isRaised ? AllianceMessage.Promoted : AllianceMessage.Demoted, request.memberId);
        return new() { result = RESULT_SUCCESS, powerLevel = next };
    }

    private static RESULT ChangeLeader(GameSession game, int userId)
    {
        if (CheckAuthority(game, userId, out _) is var result and not RESULT_SUCCESS) return result;
        if (game.Save.Alliance.Position != AllianceMembers.Leader) return ALLIANCE_FAIL_POWER;
        game.Save.Alliance.Position = AllianceMembers.Officer;
        game.Save.Alliance.Positions[userId] = AllianceMembers.Leader;
        AllianceMembers.Announce(game, AllianceMessage.BecameLeader, userId);
        return RESULT_SUCCESS;
    }

    private static RESULT RemoveMember(GameSession game, int userId)
    {
        if (CheckAuthority(game, userId, out _) is var result and not RESULT_SUCCESS) return result;
        game.Save.World.MoveToAlliance(userId, 0);
        AllianceMembers.Announce(game, AllianceMessage.Removed, userId);
        return RESULT_SUCCESS;
    }
}
