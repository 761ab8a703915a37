using Common;
using Server;

namespace VelkGame;

/// <summary>The profile of a player, as requested from the server.</summary>
public sealed class PlayrInfoData(GetPlayerInfoReply reply)
{
    /// <summary>Whether the server has sent the profile.</summary>
    public bool IsFound => reply.result == RESULT.RESULT_SUCCESS;

    public int userId => reply.userId;
    public string nickname => reply.nickname;
    public int avatar => reply.avatar;
    public int avatarFrame => reply.avatarFrame;
    public int level => reply.level;
    public int vipLevel => reply.vipLevel;

    /// <summary>Arena cups; below 0 if they aren't shown.</summary>
    public int cup => reply.cup;

    public int rank => reply.rank;

    /// <summary>Heroes in the player's arena defense team.</summary>
    public List<Hero> heroList => reply.heroList;

    public List<Warrior> warriorList => reply.warriorList;

    public int isOnline => reply.isOnline;

    /// <summary>When the player was last online, in Unix seconds; 0 if unknown.</summary>
    public int offline => reply.offline;

    public int allianceId => reply.AllianceInfo?.allianceId ?? 0;
    public string allianceName => reply.AllianceInfo?.allianceName ?? "";
    public int flagBG => reply.AllianceInfo?.flagBG ?? 0;
    public int flagDP => reply.AllianceInfo?.flagDP ?? 0;
    public int allianceflag => reply.AllianceInfo?.allianceflag ?? 0;

    /// <summary>Rank in the alliance, where 1 is the highest.</summary>
    public int alliancePowerLevel => reply.alliancePowerLevel;
}
