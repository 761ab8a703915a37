using System.Collections;
using System.Text.Json;

namespace VelkGame;

// The device logs in at the login site, which opens a session on the game server.
public sealed partial class GameLogicMgr
{
    // On the slowest line that the game server can be dialed on, the way there, its encryption and the question take 40 seconds.
    private const double SoonTold = 10, SlowestAnswer = 40;

    private bool isWebLoginDone;
    private string? _loginTrouble;
    private Routine? _login;

    /// <summary>Tries to log in; every try after the first goes to the next site.</summary>
    public void DoDeviceIdLogin(bool isFirst)
    {
        // The answer of a second one would open another session than the one in which the game plays.
        if (_login is { Done: false }) return;
        _loginTrouble = null;
        if (!isFirst)
        {
            GateKeeper.MoveTo(KrDataCenter.Instance.GetNextLoginURL());
            _loading.SetProgressValue(3, "KEY.34203");
        }
        _login = App.Current.Routines.Start(EditorWebLogin(GateKeeper.DEVICE_LOGIN_URL, isFirst ? SoonTold : SlowestAnswer), _session);
    }

    /// <summary>Posts what identifies this device and hands the answer on. The site names a device at its first login.</summary>
    /// <param name="seconds">How long the site may take.</param>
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
        // The answer itself holds the session key, so it is never logged.
        if (answer.Error is { } error) Debug.LogError("WebLoginError:" + error);
        else Debug.Log($"The login site answered with {answer.Text.Length} characters");
        if (!answer.HasArrived)
        {
            _loginTrouble = Texts.StartLoginFailed;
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
        yield return Retry.Until(() => isWebLoginDone, () => _loginTrouble, () => DoDeviceIdLogin(isFirst: false));
        // What the player must know of his saved game is read before the city's first lesson covers it.
        while (m_uiManager.IsUIShow(ComDef.PopUpPanel)) yield return null;
    }

    private void OnWebLogin(bool isOK, bool needUpdate, string? notice, int size)
    {
        bool unfinished = GameGlobal.BgDownUnfinished;
        Debug.Log($"Web login: {isOK}, update: {needUpdate}, {notice}, {size} bytes, unfinished download: {unfinished}");
        s_needUpdate = needUpdate || !unfinished;
        (updateNotice, updateSize) = (notice, size);
        if (isOK) isWebLoginDone = true;
        else _loginTrouble = KernelEvent.Instance.LoginTrouble;
    }
}
