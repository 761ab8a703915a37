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

    /// <summary>Requests the city's data again. Called if it hasn't arrived after the login.</summary>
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
        // This class opens screens when the player levels up or a fight ends.
        global::Common.Common.Instance.Initialize();
        LoadPlayerData(UserBase.UserID);
        GuideManager.Instance.InitCurrentCompleteID(UserBase.UserID, UserBase.GuideRecords);
    }

    /// <summary>Requests the player's data after the login. Features receive the replies through their subscriptions.</summary>
    internal void LoadPlayerData(int userId)
    {
        Send(new() { getBuildingAcademy = new() { userId = userId } });
        Send(new() { getPlayerBuildings = new() });
        AllianceModuleData.GetAllianceInfo(isMy: true, allianceId: 0);
        AllianceModuleData.GetAllianceGiftList();
        GetVIPInfo();
        Send(new() { getBuildingQueue = new() { userId = userId } });
        BackPackData.GetItemList();
        Send(new() { getMailList = new() { userId = userId } });
        developModel.GetDevelopList();
        developModel.GetSKillPoint();
        GetTeamList();
        Send(new() { getStoryMissions = new() { userId = userId } });
        Send(new() { getDailyMissions = new() { userId = userId } });
        Send(new() { getAchievementMissions = new() { userId = userId } });
        Send(new() { getAllianceMissions = new() { userId = userId } });
        GetVigorPoint();
        Send(new() { getServiceConf = new() });
        Send(new() { getLuckyDrawInfo = new() });
        Send(new() { getNewbieActivityData = new() });
        Send(new() { easyBuyInfo = new() { userId = userId } });
        Send(new() { getActivityCheckInStatus = new() });
        Send(new() { getActivityContractStatus = new() });
        Send(new() { getActivityGodsStatus = new() });
        Send(new() { getActivityDiamondStatus = new() { boxType = ACT_BOX_TYPE.KINGS_BOX } });
        Send(new() { getActivityDiamondStatus = new() { boxType = ACT_BOX_TYPE.DRAGONS_BOX } });
        Send(new() { getActivityDiamondStatus = new() { boxType = ACT_BOX_TYPE.GOD_BOX } });
        Send(new() { getUrlReward = new() { urlType = "FB", urlAct = URL_ACT.STATUS_LOGIN } });
        Send(new() { getUrlReward = new() { urlType = "Survey", urlAct = URL_ACT.STATUS_LOGIN } });
        WorldMap.Instance.Initialize();
        Send(new() { getPveLastLog = new() });
        Send(new() { getDefPvpLog = new() });
        Send(new() { getDailyDungeon = new() });

        static void Send(ClientMessage request) => NetworkManager.Instance.SendProtobufMessage(request);
    }
}
