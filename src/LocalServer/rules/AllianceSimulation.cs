using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// Simulates what other players do in alliances over time: they answer applications, join and leave the player's alliance, and
/// promote the player.
/// </summary>
internal static class AllianceSimulation
{
    private const int Hour = 3600, Day = 86400;

    /// <summary>Length of a time window, in seconds. In each window, a player may join, or a member may leave.</summary>
    private const int WindowSeconds = 3 * Hour;

    private const int WindowsPerDay = Day / WindowSeconds;

    /// <summary>Probability that somebody wants to join the player's alliance in a time window.</summary>
    private const double JoinChance = 0.45;

    /// <summary>Number of members below which somebody wants to join the alliance in every time window.</summary>
    private const int SmallAllianceSize = 8;

    private const int MaxApplicants = 10;

    /// <summary>Seconds after which members start leaving if the player stays away.</summary>
    private const int Patience = 5 * Day;

    public static void SimulateMissedAllianceEvents(GameSession game)
    {
        JoinFirstAcceptingAlliance(game);
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Own == null) return;

        int lastWindow = alliance.Watched / WindowSeconds;
        int currentWindow = game.Now / WindowSeconds;
        int leavingStart = alliance.Watched + Patience;
        for (int window = lastWindow + 1; window <= currentWindow; window++)
        {
            // After a long absence, only simulate the last 30 days.
            int time = window * WindowSeconds;
            if (time < game.Now - 30 * Day) continue;

            // Members start leaving if the player stays away too long. Until then, new ones may want to join.
            if (time > leavingStart) SimulateMemberLeaving(game, window);
            else if (AllianceMembers.IsLeaderOrOfficer(game)) SimulateApplicant(game, window);
        }

        // Never move this time back, so that no window is simulated twice after the computer's clock was set back.
        if (currentWindow > lastWindow) alliance.Watched = game.Now;

        PromotePlayerInAlliance(game);
    }

    private static void JoinFirstAcceptingAlliance(GameSession game)
    {
        foreach ((int allianceId, int time) in game.Save.Alliance.Applied.OrderBy(answer => answer.Value).ToArray())
        {
            // The player joins the first alliance that accepts the application. Ignore all later answers.
            if (game.Save.Alliance.Own != null) return;

            // Alliances always answer within the maximum time. If an answer is due later than that, the computer's clock was set
            // back, so handle the answer now.
            bool hasAnswered = time <= game.Now || time > game.Now + AllianceRules.MaxAnswerTime;
            if (hasAnswered) JoinAllianceUnlessFull(game, allianceId);
        }
    }

    /// <summary>
    /// Makes the player a member of an alliance that has accepted the player's application. If the alliance is full by now, the
    /// player gets a refusal by mail.
    /// </summary>
    private static void JoinAllianceUnlessFull(GameSession game, int allianceId)
    {
        game.Save.Alliance.Applied.Remove(allianceId);
        SimulatedAlliance? alliance = game.World.FindAlliance(allianceId);
        if (alliance == null) return;

        if (alliance.Members.Count >= AllianceMembers.GetMaxAllianceMembers(game))
        {
            game.SendMail("alliance-refused", [], alliance.Name);
            return;
        }

        AllianceRules.JoinAlliance(game, alliance);
        game.Envelope.SystemNoticeReply = new()
        {
            result = RESULT.RESULT_SUCCESS,
            noticeType = NOTICE_TYPE.NOTICE_ALLIANCE_JOINED,
            noticeInfo = $"{allianceId}",
        };
    }

    /// <summary>
    /// Lets a simulated player of similar power apply to the player's alliance, or join immediately if the alliance is public.
    /// </summary>
    private static void SimulateApplicant(GameSession game, int window)
    {
        AllianceSave alliance = game.Save.Alliance;
        var dice = new SeededDice(game.Save.World.Seed);
        int memberCount = AllianceMembers.GetOtherMembers(game).Count + 1;
        bool hasApplicant = memberCount < SmallAllianceSize || dice.Roll(window, "joins") <= JoinChance;
        bool isFull = memberCount >= AllianceMembers.GetMaxAllianceMembers(game) || alliance.Applicants.Count >= MaxApplicants;
        if (!hasApplicant || isFull) return;

        SimulatedPlayer[] candidates = GetPossibleApplicants(game);
        if (candidates.Length == 0) return;

        SimulatedPlayer applicant = dice.Pick(window, "who", candidates);
        if (alliance.Own!.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN) AddAllianceMember(game, applicant.Id);
        else alliance.Applicants.Add(applicant.Id);
    }

    /// <summary>Returns some simulated players of similar power who could join the player's alliance.</summary>
    private static SimulatedPlayer[] GetPossibleApplicants(GameSession game)
    {
        const int maxPlayersToCheck = 300, maxCandidates = 12;
        IEnumerable<SimulatedPlayer> similarPlayers = game.World.GetPlayersNearPower(game.Power).Take(maxPlayersToCheck);
        return [.. similarPlayers.Where(player => CanJoinPlayersAlliance(game, player)).Take(maxCandidates)];
    }

    private static bool CanJoinPlayersAlliance(GameSession game, SimulatedPlayer player)
    {
        AllianceSave alliance = game.Save.Alliance;
        return player is { Alliance: null, HasQuit: false }
            && !alliance.Applicants.Contains(player.Id)
            && AllianceRules.MeetsJoinConditions(game.Config, alliance.Own!, player.Level, player.Cups);
    }

    public static void AddAllianceMember(GameSession game, int userId)
    {
        AllianceSave alliance = game.Save.Alliance;
        alliance.Applicants.Remove(userId);
        game.Save.World.MoveToAlliance(userId, alliance.Own!.allianceId);
        alliance.Positions[userId] = AllianceMembers.NewMember;
        AllianceMembers.ReportAllianceNews(game, AllianceMessage.Joined, userId);
    }

    /// <summary>If the player is the leader, lets the last member in the list leave the alliance once a day.</summary>
    private static void SimulateMemberLeaving(GameSession game, int window)
    {
        bool isLeader = game.Save.Alliance.Position == AllianceMembers.Leader;
        bool isFirstWindowOfDay = window % WindowsPerDay == 0;
        if (!isLeader || !isFirstWindowOfDay) return;

        SimulatedPlayer? lastMember = AllianceMembers.GetOtherMembers(game).LastOrDefault();
        if (lastMember == null) return;

        game.Save.World.MoveToAlliance(lastMember.Id, allianceId: 0);
        AllianceMembers.ReportAllianceNews(game, AllianceMessage.Left, lastMember.Id);
    }

    /// <summary>Promotes the player after three days in the alliance, and again after ten days.</summary>
    private static void PromotePlayerInAlliance(GameSession game)
    {
        AllianceSave alliance = game.Save.Alliance;
        int secondsInAlliance = game.Now - alliance.Joined;
        int position = secondsInAlliance switch
        {
            > 10 * Day => AllianceMembers.Officer,
            > 3 * Day => AllianceMembers.Veteran,
            _ => AllianceMembers.NewMember,
        };
        // Higher ranks have lower numbers.
        bool isPromotion = position < alliance.Position;
        if (!isPromotion) return;

        alliance.Position = position;
        AllianceMembers.ReportAllianceNews(game, AllianceMessage.Promoted, game.Save.User.userId);
    }
}
