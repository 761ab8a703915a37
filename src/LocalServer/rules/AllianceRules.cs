/*
 * Lets the player search, join, found, run and leave alliances, and keeps the results in two
 * places. The alliance save holds the player's membership, rank, applications and the changed
 * ranks of other members, and it's replaced as a whole on joining and leaving. The world save
 * holds what outlasts the membership, such as founded alliances, their settings and the ranks left
 * behind. Handlers check membership, rank and limits before they change anything, and then report
 * news through AllianceMembers. Saving settings and leaving also invalidate the world, so that
 * later lookups don't use old data.
 */
using System.Text;
using Client;
using Common;
using Server;
using static Common.RESULT;

namespace VelkGame.LocalServer;

/// <summary>Lets the player find, found, join, manage and leave alliances.</summary>
internal static class AllianceRules
{
    /// <summary>
    /// Also limits name searches and the list of joinable alliances, which return only their first
    /// 20 matches and ignore the requested page.
    /// </summary>
    private const int PageSize = 20;
    private const int MaxApplications = 5;

    /// <summary>
    /// Lengths are in UTF-8 bytes and not in characters, so a name with 7 characters of 3 bytes
    /// each has 21 and is too long.
    /// </summary>
    private const int MinNameBytes = 2;
    private const int MaxNameBytes = 20;
    private const int MaxMessageBytes = 140;
    private const int MaxNoticeBytes = 120;

    /// <summary>The IDs of founded alliances are higher than this, so that they differ from those of simulated alliances.</summary>
    private const int FoundedAllianceIds = 1_000_000;

    /// <summary>Types of conditions for joining an alliance.</summary>
    private const int CupsCondition = 1, LevelCondition = 2;

    /// <summary>Maximum time until an alliance answers an application, in seconds.</summary>
    public const int MaxAnswerTime = 3000;

    private const int MinAnswerTime = 300;

    public static void Register(RuleBook rules)
    {
        rules.OnTimePassed(AllianceSimulation.SimulateMissedAllianceEvents);
        rules.OnSimulateProgress(SimulateAllianceProgress, step: 2);
        rules.On<GetAllianceInfo, GetAllianceInfoReply>(GetAllianceDetails);
        rules.On<GetAllianceList, GetAllianceListReply>(ListAlliances);
        rules.On<SetAllianceCreate, SetAllianceCreateReply>(FoundAlliance);
        rules.On<SetAllianceJoin, SetAllianceJoinReply>(JoinOrApplyToAlliance);
        rules.On<SetAllianceSetup, SetAllianceSetupReply>(
            (game, request) => new() { result = ChangeAllianceSettings(game, request) });
        rules.On<SetAllianceQuit, SetAllianceQuitReply>((game, _) => new() { result = LeaveAlliance(game) });
        rules.On<SetAllianceRemove, SetAllianceRemoveReply>((game, _) => new() { result = DissolveAlliance(game) });
        rules.On<GetAllianceJoinList, GetAllianceJoinListReply>((game, _) => ListApplicants(game));
        rules.On<SetAllianceJoinAdmin, SetAllianceJoinAdminReply>(
            (game, request) => new() { result = AcceptOrRefuseApplicants(game, request) });
        rules.On<SetAlliancePower, SetAlliancePowerReply>(ChangeMemberRank);
        rules.On<SetAllianceAdmin, SetAllianceAdminReply>(
            (game, request) => new() { result = ChangeAllianceLeader(game, request.adminUserId) });
        rules.On<SetAllianceKickout, SetAllianceKickoutReply>(
            (game, request) => new() { result = RemoveAllianceMember(game, request.kickUserId) });
    }

    public static void JoinAlliance(GameSession game, SimulatedAlliance alliance) =>
        MakePlayerAllianceMember(game, alliance.ToMessage(game.Language), AllianceMembers.NewMember, AllianceMessage.Joined);

    /// <summary>Whether a player meets the conditions for joining an alliance.</summary>
    public static bool MeetsJoinConditions(ConfigDataMgr config, Alliance alliance, int level, int cups) =>
        cups >= config.GetJoinCondition(CupsCondition, alliance.joinCup)
        && level >= config.GetJoinCondition(LevelCondition, alliance.joinLevel);

    /// <summary>Makes the player a member of an alliance, and announces it in the alliance's chat.</summary>
    private static void MakePlayerAllianceMember(GameSession game, Alliance alliance, int position, AllianceMessage message)
    {
        // The whole save is replaced, so pending applications and the ranks and applicants of an
        // earlier alliance are gone. Code that still holds the old AllianceSave object doesn't see
        // the new one.
        game.Save.Alliance = new AllianceSave
        {
            Own = alliance,
            Position = position,
            Joined = game.Now,
            // Don't simulate what other members did before the player joined.
            Watched = game.Now,
        };
        AllianceMembers.ReportAllianceNews(game, message, game.Save.User.userId);
    }

    /// <summary>Adds the player to an alliance, as if the player had joined it on the first day.</summary>
    private static void SimulateAllianceProgress(GameSession game, int days)
    {
        // Update the other players, whose progress depends on the player's.
        game.InvalidateWorld();
        // First throws an exception if there's no alliance that the player can join.
        JoinAlliance(game, GetJoinableAlliances(game, game.World.Alliances).First());
        // JoinAlliance has just created a new save with the current time, so the earlier joining
        // time and the titan can only be set after it.
        game.Save.Alliance.Joined = game.Now - days * GameSession.SecondsPerDay;
        game.Save.Alliance.Titan = Titan.CreateTitan(game, level: 3);
    }

    private static GetAllianceInfoReply GetAllianceDetails(GameSession game, GetAllianceInfo request)
    {
        Alliance? own = AllianceMembers.GetOwnAlliance(game);
        // ID 0 asks for the player's own alliance. If there's none, own?.allianceId is null and
        // matches no requested ID, so other alliances can still be viewed.
        bool isOwn = request.allianceId == 0 || request.allianceId == own?.allianceId;
        return isOwn ? GetOwnAllianceDetails(game, own) : GetOtherAllianceDetails(game, request.allianceId);
    }

    private static GetAllianceInfoReply GetOwnAllianceDetails(GameSession game, Alliance? own)
    {
        if (own == null) return new() { result = ALLIANCE_FAIL_NOTJOIN };

        // GetOwnAlliance returns a clone with current totals, so the reply doesn't share an object
        // with the save.
        var reply = new GetAllianceInfoReply { result = RESULT_SUCCESS, allianceInfo = own };
        reply.allianceMember.AddRange(AllianceMembers.GetAllMembers(game));
        return reply;
    }

    private static GetAllianceInfoReply GetOtherAllianceDetails(GameSession game, int allianceId)
    {
        SimulatedAlliance? alliance = game.World.FindAlliance(allianceId);
        if (alliance == null) return new() { result = ALLIANCE_FAIL_NOTFIND };

        var reply = new GetAllianceInfoReply { result = RESULT_SUCCESS, allianceInfo = CreateAllianceEntry(game, alliance) };
        reply.allianceMember.AddRange(alliance.Members.Select(member => AllianceMembers.CreateMemberEntry(game, member)));
        return reply;
    }

    private static Alliance CreateAllianceEntry(GameSession game, SimulatedAlliance alliance)
    {
        Alliance message = alliance.ToMessage(game.Language);
        bool hasApplied = game.Save.Alliance.Applied.ContainsKey(alliance.Id);
        if (hasApplied) message.joinState = ALLIANCE_MY_STATE.STATE_APPLY;
        return message;
    }

    /// <summary>
    /// Lists the alliances whose name contains the requested text, those that the player can join, or one page of all alliances,
    /// depending on the request.
    /// </summary>
    private static GetAllianceListReply ListAlliances(GameSession game, GetAllianceList request)
    {
        // If the player has no alliance, the compared ID is null, which differs from each ID, so
        // nothing is left out.
        IEnumerable<SimulatedAlliance> found =
            game.World.Alliances.Where(alliance => alliance.Id != game.Save.Alliance.Own?.allianceId);
        // A name takes precedence over canJoin, and pages apply only if neither is given. Pages
        // count from 0, so page 2 skips 40 alliances.
        string name = request.allianceName.Trim();
        if (name != "")
            found = found.Where(alliance => alliance.Name.Contains(name, StringComparison.OrdinalIgnoreCase));
        else if (request.canJoin != 0)
            found = GetJoinableAlliances(game, found);
        else
            found = found.Skip(request.page * PageSize);

        var reply = new GetAllianceListReply { result = RESULT_SUCCESS };
        reply.allianceList.AddRange(found.Take(PageSize).Select(alliance => CreateAllianceEntry(game, alliance)));
        return reply;
    }

    /// <summary>
    /// Returns the alliances that the player can join. Those led by a named character come first, followed by those whose members
    /// have a level similar to the player's.
    /// </summary>
    public static IEnumerable<SimulatedAlliance> GetJoinableAlliances(
        GameSession game, IEnumerable<SimulatedAlliance> alliances)
    {
        int playerLevel = game.Save.User.level;
        return alliances.Where(CanJoin).OrderByDescending(alliance => alliance.Leader.Character != null).ThenBy(GetLevelDistance);

        // Tests the same limits as CheckAdmissionToAlliance. If they differed, the list would
        // offer alliances that then refuse the player.
        bool CanJoin(SimulatedAlliance alliance) =>
            alliance.Members.Count < AllianceMembers.GetMaxAllianceMembers(game)
            && MeetsJoinConditions(game.Config, alliance.ToMessage(game.Language), playerLevel, game.Save.Arena.Cups);

        double GetLevelDistance(SimulatedAlliance alliance)
        {
            // Prefer alliances with many members: five members make up for a difference of one level.
            const int membersPerLevel = 5;
            double averageLevel = alliance.Members.Average(member => member.Level);
            // The division drops the remainder, so 14 members count as 2 levels. With an average
            // level of 30 and a player at level 33, the result is 3 - 2 = 1. It can be negative,
            // which doesn't matter for sorting.
            return Math.Abs(averageLevel - playerLevel) - alliance.Members.Count / membersPerLevel;
        }
    }

    private static SetAllianceCreateReply FoundAlliance(GameSession game, SetAllianceCreate request)
    {
        if (game.Save.Alliance.Own != null) return new() { result = ALLIANCE_FAIL_JOINED };

        string name = request.allianceName.Trim();
        RESULT nameResult = CheckName(game, name);
        if (nameResult != RESULT_SUCCESS) return new() { result = nameResult };

        RESULT textResult = CheckAllianceTexts(game, request.allianceMessage, request.allianceNotice);
        if (textResult != RESULT_SUCCESS) return new() { result = textResult };

        int price = game.Config.GetCoefficient("AllianceCreateConsume");
        // Payment comes after all checks and before any change, so a refused request costs nothing
        // and a failed payment leaves no alliance behind.
        bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price);
        if (!isPaid) return new() { result = PAY_FAIL_COST };

        Alliance alliance = CreateAlliance(game, name, request);
        // Alliances that the player founded earlier continue to exist if they still have members.
        WorldSave world = game.Save.World;
        if (world.Founded != null) world.FoundedBefore.Add(world.Founded);
        // Founded and the player's alliance save share this object, while SaveAllianceSettings
        // stores a separate clone.
        world.Founded = alliance;
        SaveAllianceSettings(game, alliance);
        MakePlayerAllianceMember(game, alliance, AllianceMembers.Leader, AllianceMessage.Founded);
        return new() { result = RESULT_SUCCESS, allianceId = alliance.allianceId };
    }

    /// <summary>
    /// The name is a parameter because it has been trimmed and checked, unlike the one in the
    /// request. With a new ID of 7, the alliance gets the ID 1000007.
    /// </summary>
    private static Alliance CreateAlliance(GameSession game, string name, SetAllianceCreate request) => new()
    {
        allianceId = FoundedAllianceIds + game.NewId(),
        allianceName = name,
        allianceMessage = request.allianceMessage,
        allianceNotice = request.allianceNotice,
        joinType = request.joinType,
        joinCup = request.joinCup,
        joinLevel = request.joinLevel,
        flagBG = request.flagBG,
        flagDP = request.flagDP,
        allianceflag = request.allianceFlag,
    };

    private static RESULT CheckName(GameSession game, string name)
    {
        // An empty name has 0 bytes and is refused here, before the search through the existing
        // alliances.
        if (Encoding.UTF8.GetByteCount(name) is < MinNameBytes or > MaxNameBytes) return ALLIANCE_FAIL_LENNAME;
        if (game.Config.CheckDirtyWords(name)) return ALLIANCE_FAIL_BADNAME;

        // Upper and lower case don't matter, so Wolves is taken if wolves exists.
        bool isTaken = game.World.Alliances.Any(other => other.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
        return isTaken ? ALLIANCE_FAIL_NAME : RESULT_SUCCESS;
    }

    private static RESULT CheckAllianceTexts(GameSession game, string message, string notice)
    {
        // Empty texts pass the length checks, since there are only upper limits. The order decides
        // which code is returned if several checks fail.
        if (Encoding.UTF8.GetByteCount(message) > MaxMessageBytes) return ALLIANCE_FAIL_LENMESSAGE;
        if (Encoding.UTF8.GetByteCount(notice) > MaxNoticeBytes) return ALLIANCE_FAIL_LENNOTICE;
        if (game.Config.CheckDirtyWords(message)) return ALLIANCE_FAIL_BADMESSAGE;
        if (game.Config.CheckDirtyWords(notice)) return ALLIANCE_FAIL_BADNOTICE;
        return RESULT_SUCCESS;
    }

    /// <summary>Saves the alliance's settings, so that they also apply after the player has left.</summary>
    private static void SaveAllianceSettings(GameSession game, Alliance alliance)
    {
        // A clone is stored because the player's alliance is edited in place. After such an edit,
        // this method has to run again for the stored copy to follow.
        game.Save.World.SetUps[alliance.allianceId] = ProtocolSerializer.Clone(alliance);
        game.InvalidateWorld();
    }

    private static SetAllianceJoinReply JoinOrApplyToAlliance(GameSession game, SetAllianceJoin request)
    {
        AllianceSave save = game.Save.Alliance;
        if (save.Own != null) return CreateRefusal(ALLIANCE_FAIL_JOINED);

        SimulatedAlliance? alliance = game.World.FindAlliance(request.allianceId);
        if (alliance == null) return CreateRefusal(ALLIANCE_FAIL_NOTFIND);

        Alliance settings = alliance.ToMessage(game.Language);
        // This comes before the join type is looked at, so applicants have to meet the conditions
        // too.
        RESULT admission = CheckAdmissionToAlliance(game, alliance, settings);
        if (admission != RESULT_SUCCESS) return CreateRefusal(admission);

        bool isPublic = settings.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN;
        if (isPublic)
        {
            JoinAlliance(game, alliance);
            return new() { result = RESULT_SUCCESS, applyState = ALLIANCE_APPLY_STATE.IS_JOIN, allianceId = alliance.Id };
        }

        // These checks concern applications only, so a public alliance can be joined even with 5
        // applications pending.
        if (save.Applied.ContainsKey(alliance.Id)) return CreateRefusal(ALLIANCE_FAIL_APPLYED);
        if (save.Applied.Count >= MaxApplications) return CreateRefusal(ALLIANCE_FAIL_APPLYTOP);

        int secondsToAnswer = game.Random.Next(MinAnswerTime, MaxAnswerTime);
        // The value is the time when the answer is due: applying at 1000 with a draw of 500 stores
        // 1500. The player isn't a member yet.
        save.Applied[alliance.Id] = game.Now + secondsToAnswer;
        return new() { result = RESULT_SUCCESS, applyState = ALLIANCE_APPLY_STATE.IS_APPLY, allianceId = alliance.Id };

        SetAllianceJoinReply CreateRefusal(RESULT result) => new() { result = result, allianceId = request.allianceId };
    }

    /// <summary>Checks whether an alliance has room for the player, and whether the player meets its conditions.</summary>
    private static RESULT CheckAdmissionToAlliance(GameSession game, SimulatedAlliance alliance, Alliance settings)
    {
        // The first failing check decides the refusal: room, then cups, then level.
        // MeetsJoinConditions covers the last two but can't tell which one failed.
        if (alliance.Members.Count >= AllianceMembers.GetMaxAllianceMembers(game)) return ALLIANCE_FAIL_PEOPLETOP;

        int minCups = game.Config.GetJoinCondition(CupsCondition, settings.joinCup);
        if (game.Save.Arena.Cups < minCups) return ALLIANCE_FAIL_CUP;

        int minLevel = game.Config.GetJoinCondition(LevelCondition, settings.joinLevel);
        return game.Save.User.level < minLevel ? ALLIANCE_FAIL_LEVEL : RESULT_SUCCESS;
    }

    private static RESULT ChangeAllianceSettings(GameSession game, SetAllianceSetup request)
    {
        Alliance? own = game.Save.Alliance.Own;
        if (own == null) return ALLIANCE_FAIL_NOTJOIN;
        if (!AllianceMembers.IsLeaderOrOfficer(game)) return ALLIANCE_FAIL_POWER;

        RESULT result = CheckAllianceTexts(game, request.allianceMessage, request.allianceNotice);
        if (result != RESULT_SUCCESS) return result;

        // Changes the saved object in place, but only after both texts have passed, so a refusal
        // leaves all settings as they were.
        AllianceSettings.Apply(request, own);
        SaveAllianceSettings(game, own);
        AllianceMembers.ReportAllianceNews(game, AllianceMessage.SettingsChanged, game.Save.User.userId);
        return RESULT_SUCCESS;
    }

    /// <summary>
    /// Leaves the alliance. The other members keep their ranks. If the player was the leader, the highest-ranking member takes
    /// over.
    /// </summary>
    private static RESULT LeaveAlliance(GameSession game)
    {
        if (game.Save.Alliance.Own == null) return ALLIANCE_FAIL_NOTJOIN;
        // The last member has nobody to hand over to, so leaving means dissolving.
        if (AllianceMembers.GetOtherMembers(game).Count == 0) return DissolveAlliance(game);

        // The news and the titan are handled while the player still belongs to the alliance, since
        // the save is replaced at the end.
        AllianceMembers.ReportAllianceNews(game, AllianceMessage.Left, game.Save.User.userId);
        TitanRules.HandleLeavingAlliance(game);
        // Save the other members' ranks before the player's alliance data is deleted.
        IReadOnlyList<SimulatedPlayer> others = AllianceMembers.GetOtherMembers(game);
        // Lower numbers are higher ranks, so MinBy finds the highest one, and the first member in
        // the list wins a tie. If the player leads, GetPosition limits the others to officer, so
        // an officer is chosen if there is one. If another member already leads, that member is
        // found and stays the leader.
        SimulatedPlayer leader = others.MinBy(member => AllianceMembers.GetPosition(game, member))!;
        foreach (SimulatedPlayer member in others)
            game.Save.World.Ranks[member.Id] = AllianceMembers.GetPosition(game, member);
        // Has to come after the loop, which would otherwise overwrite the new leader's rank.
        game.Save.World.Ranks[leader.Id] = AllianceMembers.Leader;
        game.InvalidateWorld();
        game.Save.Alliance = new AllianceSave();
        return RESULT_SUCCESS;
    }

    /// <summary>Dissolves the alliance. This is only possible if the player is the last member.</summary>
    private static RESULT DissolveAlliance(GameSession game)
    {
        if (game.Save.Alliance.Own == null) return ALLIANCE_FAIL_NOTJOIN;

        bool isLeader = game.Save.Alliance.Position == AllianceMembers.Leader;
        bool hasOthers = AllianceMembers.GetOtherMembers(game).Count > 0;
        // A leader with other members is refused here and can only hand over or leave.
        if (!isLeader || hasOthers) return ALLIANCE_FAIL_POWER;

        TitanRules.HandleLeavingAlliance(game);
        game.InvalidateWorld();
        // Only the membership is cleared. The founded alliance and its settings stay in the world
        // save.
        game.Save.Alliance = new AllianceSave();
        return RESULT_SUCCESS;
    }

    private static GetAllianceJoinListReply ListApplicants(GameSession game)
    {
        var reply = new GetAllianceJoinListReply { result = RESULT_SUCCESS };
        // OfType leaves out nulls, so an ID for which no player is found is skipped.
        IEnumerable<SimulatedPlayer> applicants =
            game.Save.Alliance.Applicants.Select(game.World.Find).OfType<SimulatedPlayer>();
        reply.allianceMember.AddRange(applicants.Select(applicant => AllianceMembers.CreateMemberEntry(game, applicant)));
        return reply;
    }

    /// <summary>Accepts or refuses one applicant, or all of them if the user ID is 0.</summary>
    private static RESULT AcceptOrRefuseApplicants(GameSession game, SetAllianceJoinAdmin request)
    {
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Own == null || !AllianceMembers.IsLeaderOrOfficer(game)) return ALLIANCE_FAIL_POWER;

        bool answersAll = request.userId == 0;
        // The copy is needed because RemoveAll would otherwise test against the list that it's
        // changing. An ID that hasn't applied gives an empty array, so refusing it succeeds
        // without effect.
        int[] applicants = [.. alliance.Applicants.Where(id => answersAll || id == request.userId)];
        if (request.applyState == ALLIANCE_JOIN_STATE.SET_REFUSE)
        {
            alliance.Applicants.RemoveAll(applicants.Contains);
            return RESULT_SUCCESS;
        }

        int memberCount = AllianceMembers.GetOtherMembers(game).Count + 1;
        // Either all are accepted or none: with 28 members and room for 30, accepting 3 at once
        // fails, and they stay on the list.
        if (memberCount + applicants.Length > AllianceMembers.GetMaxAllianceMembers(game)) return ACCOUNT_FAIL_LENGTH;

        foreach (int id in applicants) AllianceSimulation.AddAllianceMember(game, id);
        return RESULT_SUCCESS;
    }

    /// <summary>
    /// Checks whether the player can manage another member. Only the leader and officers can do that, and only with members of a
    /// lower rank.
    /// </summary>
    /// <param name="position">The member's current rank.</param>
    private static RESULT CheckAuthorityOverMember(GameSession game, int userId, out int position)
    {
        // Callers get 0 if the member isn't found. If only the authority is missing, position
        // still holds the actual rank.
        position = 0;
        if (game.Save.Alliance.Own == null) return ALLIANCE_FAIL_NOTJOIN;

        // The player isn't in this list, so nobody can promote or remove themselves.
        SimulatedPlayer? member = AllianceMembers.GetOtherMembers(game).FirstOrDefault(other => other.Id == userId);
        if (member == null) return ALLIANCE_FAIL_MEMBER_EMPTY;

        position = AllianceMembers.GetPosition(game, member);
        // Higher ranks have lower numbers.
        bool hasHigherRank = game.Save.Alliance.Position < position;
        // An officer (2) can manage a veteran (3) but not another officer, and a veteran can't
        // manage a new member (4) despite the higher rank.
        return AllianceMembers.IsLeaderOrOfficer(game) && hasHigherRank ? RESULT_SUCCESS : ALLIANCE_FAIL_POWER;
    }

    private static SetAlliancePowerReply ChangeMemberRank(GameSession game, SetAlliancePower request)
    {
        RESULT result = CheckAuthorityOverMember(game, request.memberId, out int oldPosition);
        if (result != RESULT_SUCCESS) return new() { result = result };
        // Officers can remove members, but only the leader can change their ranks.
        if (game.Save.Alliance.Position != AllianceMembers.Leader) return new() { result = ALLIANCE_FAIL_POWER };

        // Higher ranks have lower numbers.
        bool isPromotion = request.PowerLevel == ALLIANCE_SET_POWER.POWER_UP;
        // A veteran moves from 3 to 2 or 4. Promoting an officer would give 1 and is refused
        // below, so a promotion can't create a second leader.
        int newPosition = isPromotion ? oldPosition - 1 : oldPosition + 1;
        bool isPossible = newPosition is >= AllianceMembers.Officer and <= AllianceMembers.NewMember;
        if (!isPossible) return new() { result = ALLIANCE_FAIL_POWERED };

        // GetPosition prefers this entry to the rank stored with the simulated player.
        game.Save.Alliance.Positions[request.memberId] = newPosition;
        AllianceMessage message = isPromotion ? AllianceMessage.Promoted : AllianceMessage.Demoted;
        AllianceMembers.ReportAllianceNews(game, message, request.memberId);
        return new() { result = RESULT_SUCCESS, powerLevel = newPosition };
    }

    /// <summary>Makes another member the leader. The player becomes an officer.</summary>
    private static RESULT ChangeAllianceLeader(GameSession game, int userId)
    {
        RESULT result = CheckAuthorityOverMember(game, userId, out _);
        if (result != RESULT_SUCCESS) return result;
        if (game.Save.Alliance.Position != AllianceMembers.Leader) return ALLIANCE_FAIL_POWER;

        // Both ranks have to change. While the player's rank is leader, GetPosition shows the
        // others as officers at most, so the new leader's entry alone would have no effect.
        game.Save.Alliance.Position = AllianceMembers.Officer;
        game.Save.Alliance.Positions[userId] = AllianceMembers.Leader;
        AllianceMembers.ReportAllianceNews(game, AllianceMessage.BecameLeader, userId);
        return RESULT_SUCCESS;
    }

    /// <summary>
    /// Unlike a rank change, this has no extra check for the leader, so officers can remove
    /// veterans and new members.
    /// </summary>
    private static RESULT RemoveAllianceMember(GameSession game, int userId)
    {
        RESULT result = CheckAuthorityOverMember(game, userId, out _);
        if (result != RESULT_SUCCESS) return result;

        // Alliance 0 stands for none, so the member leaves without joining another one.
        game.Save.World.MoveToAlliance(userId, allianceId: 0);
        AllianceMembers.ReportAllianceNews(game, AllianceMessage.Removed, userId);
        return RESULT_SUCCESS;
    }
}
