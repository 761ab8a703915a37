using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// Simulates what other players do in alliances over time: they answer applications, join and leave the player's alliance, and
/// promote the player.
/// </summary>
internal static class AllianceLife
{
    private const int Hour = 3600, Day = 86400;

    /// <summary>Length of a time window, in seconds. In each one, a player may join, or a member may leave.</summary>
    private const int Watch = 3 * Hour;

    private const double Comes = 0.45;
    private const int MostApplicants = 10, SmallAlliance = 8;

    /// <summary>Seconds after which members start leaving if the player stays away.</summary>
    private const int Patience = 5 * Day;

    public static void CatchUp(GameSession game)
    {
        // The first alliance to answer gets the player. If an answer is too far in the future, the computer's clock was set back,
        // so don't wait for it.
        foreach ((int id, int time) in game.Save.Alliance.Applied.OrderBy(answer => answer.Value).ToArray())
        {
            bool hasCome = time <= game.Now || time > game.Now + AllianceRules.SlowestAnswer;
            if (hasCome && game.Save.Alliance.Own == null) Accept(game, id);
        }
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Own == null) return;

        int absence = game.Now - alliance.Watched;
        for (int watch = alliance.Watched / Watch + 1; watch <= game.Now / Watch; watch++)
        {
            // After a long absence, only simulate the last 30 days.
            if (watch * Watch < game.Now - 30 * Day) continue;
            bool isDeserted = absence > Patience && watch * Watch > alliance.Watched + Patience;
            if (isDeserted) Lose(game, watch);
            else if (alliance.Position <= AllianceMembers.Officer) Attract(game, watch);
        }
        if (game.Now / Watch > alliance.Watched / Watch) alliance.Watched = game.Now;
        Raise(game);
    }

    /// <summary>Makes the player a member of an alliance that has accepted the application, unless it's full by now.</summary>
    private static void Accept(GameSession game, int id)
    {
        game.Save.Alliance.Applied.Remove(id);
        if (game.World.FindAlliance(id) is not { } found) return;
        if (found.Members.Count >= AllianceMembers.Most(game))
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
    private static void Attract(GameSession game, int watch)
    {
        AllianceSave alliance = game.Save.Alliance;
        var dice = new SeededDice(game.Save.World.Seed);
        int members = AllianceMembers.Others(game).Count + 1;
        if (members < SmallAlliance ? false : dice.Roll(watch, "joins") > Comes) return;
        if (members >= AllianceMembers.Most(game) || alliance.Applicants.Count >= MostApplicants) return;
        SimulatedPlayer[] free =
        [
            .. game.World.GetPlayersNearPower(game.Power).Take(300).Where(near =>
                near is { Alliance: null, HasQuit: false } && !alliance.Applicants.Contains(near.Id)
                && AllianceRules.Fits(game.Config, alliance.Own!, near.Level, near.Cups)).Take(12),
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
        game.Save.Alliance.Positions[userId] = AllianceMembers.Newest;
        AllianceMembers.Announce(game, AllianceMessage.Joined, userId);
    }

    private static void Lose(GameSession game, int watch)
    {
        const int watchesOfDay = Day / Watch;
        if (game.Save.Alliance.Position != AllianceMembers.Leader || watch % watchesOfDay != 0) return;
        if (AllianceMembers.Others(game) is not [.., var last]) return;
        game.Save.World.MoveToAlliance(last.Id, 0);
        AllianceMembers.Announce(game, AllianceMessage.Left, last.Id);
    }

    /// <summary>Promotes the player after some days in the alliance.</summary>
    private static void Raise(GameSession game)
    {
        AllianceSave alliance = game.Save.Alliance;
        int stayed = game.Now - alliance.Joined;
        int position = stayed > 10 * Day ? AllianceMembers.Officer : stayed > 3 * Day ? 3 : AllianceMembers.Newest;
        if (position >= alliance.Position) return;
        alliance.Position = position;
        AllianceMembers.Announce(game, AllianceMessage.Promoted, game.Save.User.userId);
    }
}
