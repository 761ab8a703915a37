using System.Collections;
using System.Text.Json;

namespace VelkGame;

// The device logs in at the login site, which opens a session on the game server.
public sealed partial class GameLogicMgr
{
    private bool isWebLoginDone;
    private string? _loginTrouble;

    /// <summary>Tries to log in; every try after the first goes to the next site.</summary>
    public void DoDeviceIdLogin(bool isFirst)
    {
        _loginTrouble = null;
        if (!isFirst)
        {
            GateKeeper.MoveTo(KrDataCenter.Instance.GetNextLoginURL());
            _loading.SetProgressValue(3, "KEY.34203");
        }
        App.Current.Routines.Start(EditorWebLogin(GateKeeper.DEVICE_LOGIN_URL), _session);
    }

    /// <summary>Posts what identifies this device and hands the answer on. The site names a device at its first login.</summary>
    public IEnumerator EditorWebLogin(string url)
    {
        KeyValueStore store = App.Current.Store;
        WebAnswer answer = Web.Post(url, JsonSerializer.Serialize(new
        {
            timeZone = "Asia/Shanghai",
            deviceID = store.GetString(GateKeeper.DeviceIdKey),
            uuid = GameUtil.GenerateUuid(),
        }));
        yield return answer;
        // The answer itself holds the session key, so it is never logged.
        if (answer.Error is { } error) Debug.LogError("WebLoginError:" + error);
        else Debug.Log($"The login site answered with {answer.Text.Length} characters");
        if (!answer.HasCome)
        {
            _loginTrouble = Texts.StartLoginFailed;
            yield break;
        }
        if (SiteAnswer.Read(answer.Text) is { } site && site.Text("error") == "" && site.Text("deviceID") is { } id)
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
        yield return Patience.Until(() => isWebLoginDone, () => _loginTrouble, () => DoDeviceIdLogin(isFirst: false));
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
