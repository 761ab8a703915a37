using System.Collections;
using System.Text.Json;

namespace VelkGame;

// The login on the login site, which opens a session on the game server.
public sealed partial class GameLogicMgr
{
    // The first timeout is short, so that the player soon hears about a problem. The second is long enough for connecting, the
    // TLS handshake and the request on the slowest connection that the game supports.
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
            GateKeeper.MoveTo(KrDataCenter.Instance.GetNextLoginURL());
            _loading.SetProgressValue(3, "KEY.34203");
        }
        _loginRoutine = App.Current.Routines.Start(EditorWebLogin(GateKeeper.DEVICE_LOGIN_URL, isFirst ? FirstLoginTimeout : LoginRetryTimeout), _session);
    }

    /// <summary>
    /// Sends the device ID to the login site and processes the reply. The site assigns the ID during the first login.
    /// </summary>
    /// <param name="seconds">Timeout.</param>
    public IEnumerator EditorWebLogin(string url, double seconds)
    {
        KeyValueStore store = App.Current.Store;
        WebReply answer = Web.Post(url, JsonSerializer.Serialize(new
        {
            timeZone = "Asia/Shanghai",
            deviceID = store.GetString(GateKeeper.DeviceIdKey),
            uuid = GameUtil.GenerateUuid(),
        }), seconds);
        yield return answer;
        // Don't log the reply itself, because it contains the session key.
        if (answer.Error is { } error) Debug.LogError("WebLoginError:" + error);
        else Debug.Log($"The login site answered with {answer.Text.Length} characters");
        if (!answer.HasArrived)
        {
            _loginProblem = Texts.StartLoginFailed;
            yield break;
        }
        if (SiteReply.Parse(answer.Text) is { } site && site.GetText("error") == "" && site.GetText("deviceID") is { } id)
        {
            store.SetString(GateKeeper.DeviceIdKey, id);
            store.Save();
        }
        KernelEvent.Instance.notifyLoginResult(answer.Text);
    }

    private IEnumerator WebLogin()
    {
        _loading.SetProgressValue(3, Texts.Loading);
        DoDeviceIdLogin(isFirst: true);
        yield return Retry.Until(() => isWebLoginDone, () => _loginProblem, () => DoDeviceIdLogin(isFirst: false));
        // Wait until the player has read any message about their saved game, before the tutorial covers it.
        while (m_uiManager.IsUIShow(ComDef.PopUpPanel)) yield return null;
    }

    private void OnWebLogin(bool isOK, bool needUpdate, string? notice, int size)
    {
        bool unfinished = GameGlobal.BgDownUnfinished;
        Debug.Log($"Web login: {isOK}, update: {needUpdate}, {notice}, {size} bytes, unfinished download: {unfinished}");
        s_needUpdate = needUpdate || !unfinished;
        (updateNotice, updateSize) = (notice, size);
        if (isOK) isWebLoginDone = true;
        else _loginProblem = KernelEvent.Instance.LoginProblem;
    }
}
