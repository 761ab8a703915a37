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
        ServerMessages.On<SystemNoticeReply>(alliance.OnNotice);
        MessagePublisher.Instance.Subscribe<GetAllianceInfoReply>(alliance.OnInfo);
        // A new day brings another gift.
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnCheckVIPLogin, alliance.GetAllianceGiftList);
        News.HelpWanted = () => alliance.CheckAllianceHelpRedPoint;
        News.Help = () => alliance.SetAllianceHelp(0);
        News[MainRedPoint.Alliance] = () => alliance.CheckAllianceRedPoint;
        News.Titan = () => alliance.Titan;
        News.AskForTitan = alliance.GetAllianceTitan;
    }
}
