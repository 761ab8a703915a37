using System.Collections;
using System.Text.Json;

namespace VelkGame;

// Logging in to the login site, which opens a session on the game server.
public sealed partial class GameLogicMgr
{
    // Timeouts in seconds. The first is short, so that the player soon hears about a problem. The second is long enough for
    // connecting, the TLS handshake and the request on the slowest connection that the game supports.
    private const double FirstLoginTimeout = 10, LoginRetryTimeout = 40;

    private bool isWebLoginDone;
    private string? _loginProblem;
    private Routine? _loginRoutine;

    /// <summary>Logs in with the device ID. Every attempt after the first uses the next login site.</summary>
    public void DoDeviceIdLogin(bool isFirst)
    {
        // Don't log in twice at the same time, because the second reply would replace the session that the game is using.
        if (_loginRoutine is { Done: false }) return;

        _loginProblem = null;
        if (!isFirst)
        {
            GateKeeper.SwitchLoginSite(KrDataCenter.Instance.GetNextLoginURL());
            _loading.SetProgressValue(3, Texts.LoadingGame);
        }

        double timeout = isFirst ? FirstLoginTimeout : LoginRetryTimeout;
        _loginRoutine = App.Current.Routines.Start(EditorWebLogin(GateKeeper.DEVICE_LOGIN_URL, timeout), _session);
    }

    /// <summary>
    /// Sends the device ID to the login site and processes the reply. The site assigns the ID during the first login.
    /// </summary>
    /// <param name="seconds">Timeout in seconds.</param>
    public IEnumerator EditorWebLogin(string url, double seconds)
    {
        KeyValueStore store = App.Current.Store;
        string request = JsonSerializer.Serialize(new
        {
            timeZone = "Asia/Shanghai",
            deviceID = store.GetString(GateKeeper.DeviceIdKey),
            uuid = GameUtil.GenerateUuid(),
        });
        WebReply reply = Web.Post(url, request, seconds);
        yield return reply;

        // Don't log the reply itself, because it contains the session key.
        if (reply.Error != null)
            Debug.LogError("WebLoginError:" + reply.Error);
        else
            Debug.Log($"The login site replied with {reply.Text.Length} characters");

        if (!reply.HasArrived)
        {
            _loginProblem = Texts.StartLoginFailed;
            yield break;
        }

        SiteReply? content = SiteReply.Parse(reply.Text);
        string? deviceId = content?.GetText("deviceID");
        if (content is { IsSuccess: true } && deviceId != null)
        {
            store.SetString(GateKeeper.DeviceIdKey, deviceId);
            store.Save();
        }
        KernelEvent.Instance.notifyLoginResult(reply.Text);
    }

    private IEnumerator WebLogin()
    {
        _loading.SetProgressValue(3, Texts.Loading);
        DoDeviceIdLogin(isFirst: true);
        yield return Retry.Until(() => isWebLoginDone, () => _loginProblem, () => DoDeviceIdLogin(isFirst: false));
        // If there's a message about the saved game, wait until the player has closed it. Otherwise, the tutorial would cover it.
        while (m_uiManager.IsUIShow(ComDef.PopUpPanel)) yield return null;
    }

    private void OnWebLogin(bool isOK, bool needUpdate, string? notice, int size)
    {
        bool isUnfinished = GameGlobal.BgDownUnfinished;
        Debug.Log($"Web login: {isOK}, update: {needUpdate}, {notice}, {size} bytes, unfinished download: {isUnfinished}");
        // Look for updates at every start, unless a background download still has to be finished.
        s_needUpdate = needUpdate || !isUnfinished;
        updateNotice = notice;
        updateSize = size;

        if (isOK)
            isWebLoginDone = true;
        else
            _loginProblem = KernelEvent.Instance.LoginProblem;
    }
}
