using Common;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    public AllianceModuleData AllianceModuleData => field ??= new();

    [Subscribes]
    private void RegisterAlliance()
    {
        AllianceModuleData alliance = AllianceModuleData;
        ServerMessages.On<SystemNoticeReply>(alliance.HandleNotice);
        MessagePublisher.Instance.Subscribe<GetAllianceInfoReply>(alliance.HandleInfoReply);
        // This event is raised when a new day begins. The alliance may then have a new gift, and helping earns coins again.
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnCheckVIPLogin, alliance.GetAllianceGiftList);
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnCheckVIPLogin, alliance.GetAllianceHelpList);
        MainScreenContent.IsHelpWanted = () => alliance.CheckAllianceHelpRedPoint;
        MainScreenContent.HelpMembers = () => alliance.SetAllianceHelp(AllianceModuleData.AllRequests);
        MainScreenContent[MainScreenBadge.Alliance] = () => alliance.CheckAllianceRedPoint;
        MainScreenContent.Titan = () => alliance.Titan;
        MainScreenContent.ReloadTitan = alliance.GetAllianceTitan;
    }
}
