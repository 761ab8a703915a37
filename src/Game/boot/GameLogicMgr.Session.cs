using System.Globalization;
using Client;
using Common;

namespace VelkGame;

// The session on the game server: the login, and messages about connection problems.
public sealed partial class GameLogicMgr
{
    private const double TimeCheckInterval = 5;

    private PopUpPanelParams? _lateReplyMessage, _sessionEndMessage;
    private bool _isReplyLate;

    private static ServerSettingComponent Session => PlayerContext.ServerSetting;

    /// <summary>Connects to the game server. The login is sent whenever a connection has been established.</summary>
    public void ConnectToServer()
    {
        _loading.SetProgressValue(0, Texts.ConnectingToServer);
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
        TrackLevelUps();
        App.Current.Every(TimeCheckInterval, SyncServerTime, _session, unscaled: true);
        // The server may leave out its time. In that case, keep the expected time, because asking again wouldn't help.
        ServerMessages.On<Server.GetVigorPointReply>(_ => EngineUtil.SetServerTime(EngineUtil.GetServerTime()));

        net.Connect();
    }

    /// <summary>
    /// Updates the server time if the computer has been asleep or its clock has been changed. Every reply contains the server
    /// time, so any request will do.
    /// </summary>
    private static void SyncServerTime()
    {
        bool canSendRequests = PlayerContext.UserBase.IsReady && NetworkManager.Instance.Connected;
        if (EngineUtil.IsServerTimeUncertain && canSendRequests) PlayerContext.Instance.GetVigorPoint();
    }

    /// <summary>Sends a tracking pixel whenever the player or the castle reaches a new level.</summary>
    private void TrackLevelUps()
    {
        EventManager.AddListener(EventNameConstant.EventOnUpdatePlayerLv, levels => TrackPlayerLevel(levels[0]), _session);
        EventManager.AddListener(EventNameConstant.EventMainCastleUpgraded, _ => TrackCastleLevel(), _session);
    }

    private static void TrackPlayerLevel(object? level) => TrackUtil.LogPixel(string.Format(ComDef.Pixel_PlayerLvl, level));

    private static void TrackCastleLevel()
    {
        BuildingData castle = PlayerContext.Instance.cityData.m_MainCastleData!;
        TrackUtil.LogPixel(string.Format(ComDef.Pixel_City, (int)castle.m_BuildingType, castle.m_Level));
    }

    private static void OnServerDataReady() => LevelLoader.Instance.Active();

    private static void OnGameServerConnect(int result, string reason)
    {
        NetworkManager net = NetworkManager.Instance;
        const int defaultLanguageId = 10;
        const byte loginMode = 1;
        _ = int.TryParse(Session.ServerId, CultureInfo.InvariantCulture, out int serverId);
        // After a reconnection, this is the number of repeated logins on this device.
        int loginNumber = net.firstConnect ? 1 : GetStartNums();
        var login = new Login
        {
            serverId = serverId,
            deviceId = GateKeeper.DeviceID,
            language = defaultLanguageId,
            seq = loginNumber,
        };

        // The first message only identifies the player. The login itself is an encrypted request like all others.
        net.SendLoginMessage(
            $"{PlayerContext.UserBase.UserID}", Session.ServerId!, Session.SessionId!, GateKeeper.GAME_VERSION);
        net.SendProtobufMessage(new ClientMessage { login = login, deviceInfo = DeviceInfo.CreateMessage() }, loginMode);
        net.resendCurMessage();
    }

    /// <summary>Returns the saved number of repeated logins, and then increases it by one.</summary>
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

    private void OnGameServerDisconnect(int result, string reason)
    {
        // The client has closed the connection itself, because this run of the game is ending.
        if (result == NetworkManager.NET_ERROR_ON_DESTROY) return;

        Debug.LogError($"The connection to the game server ended: {result} {reason}");
        string? sessionEndText = GetSessionEndText(result);
        if (result == NetworkManager.NEWER_APP_VERSION)
        {
            ShowUpdateTip();
        }
        else if (sessionEndText != null)
        {
            // Don't show a message if the client tries to reconnect after this error.
            bool hasSessionEnded = result == NetworkManager.NEWER_RESOURCE_VERSION || NetworkManager.Instance.SessionEnded;
            if (hasSessionEnded) ShowSessionEndMessage(sessionEndText);
        }
        else if (result == NetworkManager.NET_ERROR_ILLEGAL_PACKAGE)
        {
            Debug.LogError("The game server sent invalid data");
        }
        else
        {
            TrackUtil.LogPixel($"{ComDef.Pixel_NetworkDisconnect}_{result}");
        }
    }

    /// <summary>
    /// Returns what to tell the player if the server has ended the session, or null if the code only means that the connection
    /// was lost.
    /// </summary>
    private static string? GetSessionEndText(int result) => result switch
    {
        1 or 2 => Localize(Texts.ConnectionLost),
        NetworkManager.NEWER_RESOURCE_VERSION => $"{Localize(Texts.NewDataAvailable)}\n{Localize(Texts.PleaseUpdate)}",
        99 => $"{Localize(Texts.ServerIsUpdating)}\n{Localize(Texts.PleaseStartAgain)}",
        NetworkManager.NET_ERROR_ON_KICKOUT or 100 or 101 => $"{Localize(Texts.SignedOut)}\n{Localize(Texts.PleaseStartAgain)}",
        _ => null,
    };

    /// <summary>Tells the player that the session has ended. Confirming the message restarts the game.</summary>
    private void ShowSessionEndMessage(string text)
    {
        if (_sessionEndMessage != null) return;

        m_uiManager.CloseUI(ComDef.ReConnectUI);
        _sessionEndMessage = new PopUpPanelParams
        {
            Title = Texts.ConnectionProblem,
            Msg = text,
            StyleType = MessageBoxStyleType.OK,
            HideCloseBtn = true,
            RequiresChoice = true,
            OkTitle = Texts.RestartNow,
            OkAction = RestartAfterSessionEnd,
        };
        PopUpUtil.OpenPopUp(_sessionEndMessage);
    }

    private void RestartAfterSessionEnd()
    {
        _sessionEndMessage = null;
        GameUtil.RestartGame(needKillApp: false, "ConnectServerError");
    }

    /// <summary>Opens the message about the ended session again if another message has replaced it.</summary>
    private void ReopenSessionEndMessage()
    {
        if (_sessionEndMessage == null || m_uiManager.IsUIShow(ComDef.PopUpPanel)) return;

        PopUpUtil.OpenPopUp(_sessionEndMessage);
    }

    /// <summary>
    /// Requests the city's data again. If the client isn't logged in yet, it reconnects, which also repeats the login.
    /// </summary>
    private static void ReloadCity()
    {
        NetworkManager net = NetworkManager.Instance;
        bool isLoggedIn = PlayerContext.UserBase.IsReady && net.Connected;
        if (isLoggedIn)
            PlayerContext.Instance.ReloadCity();
        else
            net.ReTryConnect4User();
    }

    private void OnGameServerExpectPackageTimeout()
    {
        _isReplyLate = true;
        if (!m_uiManager.IsUIShow(ComDef.PopUpPanel)) m_uiManager.Open(ComDef.ReConnectUI, push: true);
    }

    private void OnGameServerExpectPackageResume()
    {
        _isReplyLate = false;
        if (_lateReplyMessage != null) PopUpUtil.ClosePopUp(_lateReplyMessage);
        _lateReplyMessage = null;
        m_uiManager.CloseUI(ComDef.ReConnectUI);
    }

    private void OnWaitConnectTimeOut()
    {
        Debug.LogError("The game server doesn't reply");
        m_uiManager.CloseUI(ComDef.ReConnectUI);
        if (!_isReplyLate || _sessionEndMessage != null) return;

        // Don't open this message twice. If another message has replaced it, wait until the player has closed that one.
        if (_lateReplyMessage != null && m_uiManager.IsUIShow(ComDef.PopUpPanel)) return;

        _lateReplyMessage = new PopUpPanelParams
        {
            Title = Texts.NoResponse,
            Msg = Texts.AskKeepTrying,
            StyleType = MessageBoxStyleType.OK_CANCLE,
            RequiresChoice = true,
            OkTitle = Texts.TryAgain,
            OkAction = ReTryConnect,
            CloseAction = ReTryConnect,
            CancleTitle = Texts.RestartNow,
            CancleAction = ReStartGame,
        };
        PopUpUtil.OpenPopUp(_lateReplyMessage);
    }

    private void ReTryConnect()
    {
        _lateReplyMessage = null;
        NetworkManager.Instance.ReTryConnect4User();
    }

    /// <summary>
    /// Restarts the program without asking for confirmation, because the message with this button has explained the consequences.
    /// </summary>
    private static void ReStartGame()
    {
        NetworkManager.Instance.CloseConnection(NetworkManager.NET_ERROR_PACKAGE_TIMEOUT);
        GameUtil.RestartGame(needKillApp: true, "ConnectServerError");
    }
}
