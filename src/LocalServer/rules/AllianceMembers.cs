using Common;

namespace VelkGame.LocalServer;

/// <summary>The members of the player's alliance, including the player.</summary>
internal static class AllianceMembers
{
    /// <summary>Ranks in an alliance. Lower numbers are higher ranks.</summary>
    public const int Leader = 1, Officer = 2, Veteran = 3, NewMember = 4;

    public static int GetMaxAllianceMembers(GameSession game) => game.Config.AllianceMemberTop;

    /// <summary>Returns the other members of the player's alliance.</summary>
    public static IReadOnlyList<SimulatedPlayer> GetOtherMembers(GameSession game)
    {
        Alliance? own = game.Save.Alliance.Own;
        return own == null ? [] : game.World.FindAlliance(own.allianceId)?.Members ?? [];
    }

    /// <summary>Whether the player is the leader or an officer of the alliance.</summary>
    public static bool IsLeaderOrOfficer(GameSession game) => game.Save.Alliance.Position <= Officer;

    /// <summary>
    /// Returns a player's rank in their alliance. If the real player is the leader, other members are officers at most.
    /// </summary>
    public static int GetPosition(GameSession game, SimulatedPlayer member)
    {
        AllianceSave alliance = game.Save.Alliance;
        bool isInOwnAlliance = alliance.Own != null && member.Alliance?.Id == alliance.Own.allianceId;
        if (!isInOwnAlliance) return member.AlliancePosition;

        int position = alliance.Positions.GetValueOrDefault(member.Id, member.AlliancePosition);
        // Higher ranks have lower numbers.
        return alliance.Position == Leader ? Math.Max(position, Officer) : position;
    }

    public static List<AllianceMember> GetAllMembers(GameSession game)
    {
        Server.User user = game.Save.User;
        var player = new AllianceMember
        {
            userId = user.userId,
            userName = user.nickname,
            userLevel = user.level,
            vipLevel = game.Vip?.VipLevel ?? 0,
            powerLevel = game.Save.Alliance.Position,
            userCup = game.Save.Arena.Cups,
            avatar = user.avatar,
            avatarFrame = user.avatarFrame,
            nationalFlag = user.nationalFlag,
        };
        return [player, .. GetOtherMembers(game).Select(member => CreateMemberEntry(game, member))];
    }

    public static AllianceMember? FindLeader(GameSession game) =>
        GetAllMembers(game).Find(member => member.powerLevel == Leader);

    public static AllianceMember CreateMemberEntry(GameSession game, SimulatedPlayer member) => new()
    {
        userId = member.Id,
        userName = member.Name,
        userLevel = member.Level,
        vipLevel = member.VipLevel,
        powerLevel = GetPosition(game, member),
        userCup = member.Cups,
        avatar = member.Avatar,
        avatarFrame = member.AvatarFrame,
        nationalFlag = member.Flag,
    };

    /// <summary>Returns the profile that's shown with a player's chat messages.</summary>
    public static UserSummary GetMemberSummary(GameSession game, SimulatedPlayer speaker)
    {
        UserSummary summary = speaker.Summary;
        summary.alliancePower = GetPosition(game, speaker);
        return summary;
    }

    /// <summary>Returns the current data of the player's alliance, or null if there's none.</summary>
    public static Alliance? GetOwnAlliance(GameSession game)
    {
        Alliance? saved = game.Save.Alliance.Own;
        if (saved == null) return null;

        Alliance current = ProtocolSerializer.Clone(saved);
        List<AllianceMember> members = GetAllMembers(game);
        current.alliancePeople = members.Count;
        current.allianceCup = members.Sum(member => member.userCup);
        current.adminName = FindLeader(game)?.userName ?? "";
        current.joinState = ALLIANCE_MY_STATE.STATE_JOINED;

        // The texts were saved in the language that the player used when joining, so translate them.
        bool isFoundedByPlayer = game.Save.World.Founded?.allianceId == saved.allianceId;
        if (!isFoundedByPlayer) game.World.FindAlliance(saved.allianceId)?.TranslateUnchangedTexts(current, game.Language);
        return current;
    }

    /// <param name="userId">ID of the player that the message is about; 0 if it's about nobody.</param>
    public static void ReportAllianceNews(GameSession game, AllianceMessage message, int userId) =>
        game.Report(PlayerEvent.AllianceNews, (int)message, userId);
}
