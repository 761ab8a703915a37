using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// Simulates what other players do in alliances over time: they answer applications, join and leave the player's alliance, and
/// promote the player.
/// </summary>
internal static class AllianceSimulation
{
    private const int Hour = 3600, Day = 86400;

    /// <summary>Length of a time window, in seconds. In each one, a player may join, or a member may leave.</summary>
    private const int Window = 3 * Hour;

    private const double JoinChance = 0.45;
    private const int MaxApplicants = 10, SmallAllianceSize = 8;

    /// <summary>Seconds after which members start leaving if the player stays away.</summary>
    private const int Patience = 5 * Day;

    public static void CatchUp(GameSession game)
    {
        // The first alliance to answer gets the player. If an answer is too far in the future, the computer's clock was set back,
        // so don't wait for it.
        foreach ((int id, int time) in game.Save.Alliance.Applied.OrderBy(answer => answer.Value).ToArray())
        {
            bool hasCome = time <= game.Now || time > game.Now + AllianceRules.MaxAnswerTime;
            if (hasCome && game.Save.Alliance.Own == null) HandleAcceptance(game, id);
        }
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Own == null) return;

        int absence = game.Now - alliance.Watched;
        for (int watch = alliance.Watched / Window + 1; watch <= game.Now / Window; watch++)
        {
            // After a long absence, only simulate the last 30 days.
            if (watch * Window < game.Now - 30 * Day) continue;
            bool isDeserted = absence > Patience && watch * Window > alliance.Watched + Patience;
            if (isDeserted) SimulateLeaving(game, watch);
            else if (alliance.Position <= AllianceMembers.Officer) SimulateApplicant(game, watch);
        }
        if (game.Now / Window > alliance.Watched / Window) alliance.Watched = game.Now;
        PromotePlayer(game);
    }

    /// <summary>Makes the player a member of an alliance that has accepted the application, unless it's full by now.</summary>
    private static void HandleAcceptance(GameSession game, int id)
    {
        game.Save.Alliance.Applied.Remove(id);
        if (game.World.FindAlliance(id) is not { } found) return;
        if (found.Members.Count >= AllianceMembers.GetMaxMembers(game))
        {
            game.SendMail("alliance-refused", [], found.Name);
            return;
        }
        AllianceRules.JoinAlliance(game, found);
        game.Envelope.SystemNoticeReply = new()
        {
            result = RESULT.RESULT_SUCCESS, noticeType = NOTICE_TYPE.NOTICE_ALLIANCE_JOINED, noticeInfo = $"{id}",
        };
    }

    /// <summary>Lets a player of similar power apply to the player's alliance, or join it right away if it's public.</summary>
    private static void SimulateApplicant(GameSession game, int watch)
    {
        AllianceSave alliance = game.Save.Alliance;
        var dice = new SeededDice(game.Save.World.Seed);
        int members = AllianceMembers.GetOthers(game).Count + 1;
        if (members < SmallAllianceSize ? false : dice.Roll(watch, "joins") > JoinChance) return;
        if (members >= AllianceMembers.GetMaxMembers(game) || alliance.Applicants.Count >= MaxApplicants) return;
        SimulatedPlayer[] free =
        [
            .. game.World.GetPlayersNearPower(game.Power).Take(300).Where(near =>
                near is { Alliance: null, HasQuit: false } && !alliance.Applicants.Contains(near.Id)
                && AllianceRules.MeetsConditions(game.Config, alliance.Own!, near.Level, near.Cups)).Take(12),
        ];
        if (free.Length == 0) return;
        SimulatedPlayer one = dice.Pick(watch, "who", free);
        if (alliance.Own!.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN) AddMember(game, one.Id);
        else alliance.Applicants.Add(one.Id);
    }

    public static void AddMember(GameSession game, int userId)
    {
        game.Save.Alliance.Applicants.Remove(userId);
        game.Save.World.MoveToAlliance(userId, game.Save.Alliance.Own!.allianceId);
        game.Save.Alliance.Positions[userId] = AllianceMembers.NewMember;
        AllianceMembers.Announce(game, AllianceMessage.Joined, userId);
    }

    private static void SimulateLeaving(GameSession game, int watch)
    {
        const int watchesOfDay = Day / Window;
        if (game.Save.Alliance.Position != AllianceMembers.Leader || watch % watchesOfDay != 0) return;
        if (AllianceMembers.GetOthers(game) is not [.., var last]) return;
        game.Save.World.MoveToAlliance(last.Id, 0);
        AllianceMembers.Announce(game, AllianceMessage.Left, last.Id);
    }

    /// <summary>Promotes the player after some days in the alliance.</summary>
    private static void PromotePlayer(GameSession game)
    {
        AllianceSave alliance = game.Save.Alliance;
        int stayed = game.Now - alliance.Joined;
        int position = stayed > 10 * Day ? AllianceMembers.Officer : stayed > 3 * Day ? 3 : AllianceMembers.NewMember;
        if (position >= alliance.Position) return;
        alliance.Position = position;
        AllianceMembers.Announce(game, AllianceMessage.Promoted, game.Save.User.userId);
    }
}
