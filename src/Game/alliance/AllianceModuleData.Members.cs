using Client;
using Common;

namespace VelkGame;

// What the members of an alliance may do with each other.
public sealed partial class AllianceModuleData
{
    /// <summary>The player as a member; null without an alliance.</summary>
    public AllianceMember? MyMemberdata { get; set; }

    private int AllianceId => MyAllianceInfoData.alliance?.allianceId ?? 0;

    /// <param name="isMy">The player's own alliance.</param>
    public void GetAllianceInfo(bool isMy, int allianceId) =>
        Send(new() { getAllianceInfo = isMy ? new() : new() { allianceId = allianceId } });

    /// <summary>Raises or lowers a member by a rank.</summary>
    public void SetAlliancePower(int userId, ALLIANCE_SET_POWER power) =>
        Send(new() { SetAlliancePower = new() { allianceId = AllianceId, memberId = userId, PowerLevel = power } });

    public void SetAllianceKickout(int userId) =>
        Send(new() { setAllianceKickout = new() { allianceId = AllianceId, kickUserId = userId } });

    /// <summary>Hands the lead over.</summary>
    public void SetAllianceAdmin(int userId) =>
        Send(new() { setAllianceAdmin = new() { allianceId = AllianceId, adminUserId = userId } });

    private static void Send(ClientMessage request) => NetworkManager.Instance.SendProtobufMessage(request);
}
