using Common;

namespace VelkGame.LocalServer;

/// <summary>The members of the player's alliance, including the player.</summary>
internal static class AllianceMembers
{
    public const int Leader = 1, Officer = 2, NewMember = 4;

    public static int GetMaxMembers(GameSession game) => game.Config.AllianceMemberTop;

    /// <summary>Returns the other members of the player's alliance.</summary>
    public static IReadOnlyList<SimulatedPlayer> GetOthers(GameSession game) =>
        game.Save.Alliance.Own is { } own ? game.World.FindAlliance(own.allianceId)?.Members ?? [] : [];

    /// <summary>Returns somebody's rank in their alliance. If the player is the leader, nobody else is.</summary>
    public static int GetPosition(GameSession game, SimulatedPlayer member)
    {
        AllianceSave alliance = game.Save.Alliance;
        if (alliance.Own == null || member.Alliance?.Id != alliance.Own.allianceId) return member.AlliancePosition;
        int position = alliance.Positions.GetValueOrDefault(member.Id, member.AlliancePosition);
        return alliance.Position == Leader ? Math.Max(position, Officer) : position;
    }

    public static List<AllianceMember> GetAll(GameSession game)
    {
        Server.User user = game.Save.User;
        return
        [
            new AllianceMember
            {
                userId = user.userId, userName = user.nickname, userLevel = user.level, vipLevel = game.Vip?.VipLevel ?? 0,
                powerLevel = game.Save.Alliance.Position, userCup = game.Save.Arena.Cups, avatar = user.avatar,
                avatarFrame = user.avatarFrame, nationalFlag = user.nationalFlag,
            },
            .. GetOthers(game).Select(member => CreateMessage(game, member)),
        ];
    }

    public static AllianceMember CreateMessage(GameSession game, SimulatedPlayer member) => new()
    {
        userId = member.Id, userName = member.Name, userLevel = member.Level, vipLevel = member.VipLevel,
        powerLevel = GetPosition(game, member), userCup = member.Cups, avatar = member.Avatar, avatarFrame = member.AvatarFrame,
        nationalFlag = member.Flag,
    };

    /// <summary>Returns the profile that's shown with a player's chat messages.</summary>
    public static UserSummary GetSummary(GameSession game, SimulatedPlayer speaker)
    {
        UserSummary summary = speaker.Summary;
        summary.alliancePower = GetPosition(game, speaker);
        return summary;
    }

    /// <summary>Returns the current data of the player's alliance, or null if there's none.</summary>
    public static Alliance? GetOwnAlliance(GameSession game)
    {
        if (game.Save.Alliance.Own is not { } own) return null;
        Alliance now = ProtocolSerializer.Clone(own);
        List<AllianceMember> members = GetAll(game);
        now.alliancePeople = members.Count;
        now.allianceCup = members.Sum(member => member.userCup);
        now.adminName = members.Find(member => member.powerLevel == Leader)?.userName ?? "";
        now.joinState = ALLIANCE_MY_STATE.STATE_JOINED;
        if (game.Save.World.Founded?.allianceId != own.allianceId)
            game.World.FindAlliance(own.allianceId)?.Translate(now, game.Language);
        return now;
    }

    /// <param name="userId">ID of the player that the message is about; 0 if it's about nobody.</param>
    public static void Announce(GameSession game, AllianceMessage message, int userId) =>
        game.Report(PlayerEvent.AllianceNews, (int)message, userId);
}
