using Client;
using Common;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    private bool _loggedIn;

    /// <summary>Raised when the profile and the city have been loaded.</summary>
    public event Action? EventOnServerDataReady;

    /// <summary>Called by the city when its data has been loaded.</summary>
    public void RaiseServerDataReady() => EventOnServerDataReady?.Invoke();

    /// <summary>Requests the city's data again, if it hasn't arrived.</summary>
    public void ReloadCity()
    {
        NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getPlayerBuildings = new() });
        NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getBuildingQueue = new() { userId = UserBase.UserID } });
    }

    /// <summary>Loads the player's data after the first login. After a reconnection, the models keep their state.</summary>
    private void OnLoginReply(LoginReply reply)
    {
        if (_loggedIn || reply.user is null) return;
        _loggedIn = true;
        InitUserInfo(reply.user);
    }

    private void InitUserInfo(User user)
    {
        UserBase.Init(user);
        arenaData.UpdateFrom(user);
        InfoSettingData.UpdateAvatarFrameUnlockList();
        InitCurrencyManager(user.currencyManager);
        global::Common.Common.Instance.Initialize();
        LoadPlayerData(UserBase.UserID);
        GuideManager.Instance.InitCurrentCompleteID(UserBase.UserID, UserBase.GuideRecords);
    }

    /// <summary>Requests the player's data after the login. Features receive the replies through their subscriptions.</summary>
    internal void LoadPlayerData(int userId)
    {
        Ask(new() { getBuildingAcademy = new() { userId = userId } });
        Ask(new() { getPlayerBuildings = new() });
        AllianceModuleData.GetAllianceInfo(isMy: true, 0);
        AllianceModuleData.GetAllianceGiftList();
        GetVIPInfo();
        Ask(new() { getBuildingQueue = new() { userId = userId } });
        BackPackData.GetItemList();
        Ask(new() { getMailList = new() { userId = userId } });
        developModel.GetDevelopList();
        developModel.GetSKillPoint();
        GetTeamList();
        Ask(new() { getStoryMissions = new() { userId = userId } });
        Ask(new() { getDailyMissions = new() { userId = userId } });
        Ask(new() { getAchievementMissions = new() { userId = userId } });
        Ask(new() { getAllianceMissions = new() { userId = userId } });
        GetVigorPoint();
        Ask(new() { getServiceConf = new() });
        Ask(new() { getLuckyDrawInfo = new() });
        Ask(new() { getNewbieActivityData = new() });
        Ask(new() { easyBuyInfo = new() { userId = userId } });
        Ask(new() { getActivityCheckInStatus = new() });
        Ask(new() { getActivityContractStatus = new() });
        Ask(new() { getActivityGodsStatus = new() });
        Ask(new() { getActivityDiamondStatus = new() { boxType = (ACT_BOX_TYPE)1 } });
        Ask(new() { getActivityDiamondStatus = new() { boxType = (ACT_BOX_TYPE)2 } });
        Ask(new() { getActivityDiamondStatus = new() { boxType = (ACT_BOX_TYPE)3 } });
        Ask(new() { getUrlReward = new() { urlType = "FB", urlAct = URL_ACT.STATUS_LOGIN } });
        Ask(new() { getUrlReward = new() { urlType = "Survey", urlAct = URL_ACT.STATUS_LOGIN } });
        WorldMap.Instance.Initialize();
        Ask(new() { getPveLastLog = new() });
        Ask(new() { getDefPvpLog = new() });
        Ask(new() { getDailyDungeon = new() });

        static void Ask(ClientMessage request) => NetworkManager.Instance.SendProtobufMessage(request);
    }
}
