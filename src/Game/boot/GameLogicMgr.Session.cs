using System.Globalization;
using Client;
using Common;

namespace VelkGame;

// The session on the game server: its login, and what the player sees while the server is away.
public sealed partial class GameLogicMgr
{
    private PopUpPanelParams? _waitBox;
    private bool m_InExpectPackageTime;

    private static ServerSettingComponent Session => PlayerContext.ServerSetting;

    /// <summary>Connects to the game server of the session and logs in there, now and after each lost connection.</summary>
    public void ConnectToServer()
    {
        _loading.SetProgressValue(0, Words("KEY.34205"));
        NetworkManager net = NetworkManager.Instance;
        net.CryptKey = Session.SessionId!;
        net.Init(Session.Address!, Session.Port);
        net.OnConnect += OnGameServerConnect;
        net.OnDisconnect += OnGameServerDisconnect;
        net.OnConnectFailed += TrackUtil.LogPixel;
        net.OnExpectPackageTimeout += OnGameServerExpectPackageTimeout;
        net.OnExpectPackageResume += OnGameServerExpectPackageResume;
        net.OnWaitConnectTimeOut += OnWaitConnectTimeOut;
        PlayerContext.Instance.RegisterServerMessage();
        PlayerContext.Instance.EventOnServerDataReady += OnServerDataReady;
        net.Connect();
    }

    private static void OnServerDataReady() => LevelLoader.Instance.Active();

    private static void OnGameServerConnect(int result, string reason)
    {
        NetworkManager net = NetworkManager.Instance;
        var login = new Login
        {
            serverId = int.TryParse(Session.ServerId, CultureInfo.InvariantCulture, out int server) ? server : 0,
            deviceId = GateKeeper.DeviceID, language = 10, seq = net.firstConnect ? 1 : GetStartNums(),
        };
        string user = PlayerContext.UserBase.UserID.ToString(CultureInfo.InvariantCulture);
        net.SendLoginMessage(user, Session.ServerId!, Session.SessionId!, GateKeeper.GAME_VERSION);
        net.SendProtobufMessage(new ClientMessage { login = login, deviceInfo = DeviceInfo.ForServer() }, mode: 1);
        net.resendCurMessage();
    }

    /// <summary>Counts the logins after a reconnection; answers the count before this one.</summary>
    private static int GetStartNums()
    {
        KeyValueStore store = App.Current.Store;
        int count = store.GetInt(PlayerPrefsKey.StartNums);
        if (count == 0)
        {
            DateTime now = App.Current.Clock.GetUtcNow().UtcDateTime;
            store.SetString(PlayerPrefsKey.InstallDate, $"{now.Year}-{now.Month}-{now.Day} {now:T}");
        }
        store.SetInt(PlayerPrefsKey.StartNums, count + 1);
        store.Save();
        return count;
    }

    private static void OnGameServerDisconnect(int result, string reason)
    {
        Debug.LogError($"The connection to the game server ended: {result} {reason}");
        if (result is 1 or 2 or 3 or 4 or 25 or 99 or 100 or 101 or NetworkManager.NET_ERROR_ON_DESTROY) return;
        if (result == NetworkManager.NET_ERROR_ILLEGAL_PACKAGE) Debug.LogError("The game server sent what can't be read");
        else TrackUtil.LogPixel("NetworkDisconnect_" + result);
    }

    private void OnGameServerExpectPackageTimeout()
    {
        m_InExpectPackageTime = true;
        m_uiManager.Open(ComDef.ReConnectUI, push: true);
    }

    private void OnGameServerExpectPackageResume()
    {
        m_InExpectPackageTime = false;
        if (_waitBox != null) PopUpUtil.ClosePopUp(_waitBox);
        _waitBox = null;
        m_uiManager.CloseUI(ComDef.ReConnectUI);
    }

    private void OnWaitConnectTimeOut()
    {
        Debug.LogError("The game server doesn't answer");
        m_uiManager.CloseUI(ComDef.ReConnectUI);
        if (!m_InExpectPackageTime || _waitBox != null) return;
        PopUpUtil.OpenPopUp(_waitBox = new PopUpPanelParams
        {
            Title = "error_message0002", Msg = "error_message0003", StyleType = MessageBoxStyleType.OK_CANCLE,
            OkTitle = "error_message0005", OkAction = ReTryConnect, CloseAction = ReTryConnect,
            CancleTitle = "error_message0004", CancleAction = ReStartGame,
        });
    }

    private void ReTryConnect()
    {
        _waitBox = null;
        NetworkManager.Instance.ReTryConnect4User();
    }

    private static void ReStartGame()
    {
        NetworkManager.Instance.CloseConnection(NetworkManager.NET_ERROR_PACKAGE_TIMEOUT);
        GameUtil.RestartGame(true, "");
    }
}
