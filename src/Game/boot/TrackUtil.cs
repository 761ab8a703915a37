using System.Collections;

namespace VelkGame;

/// <summary>
/// Tracking pixels: small web requests that tell the login site what happens in the game. The game doesn't wait for the replies.
/// </summary>
public static class TrackUtil
{
    private const double RetryDelay = 2;

    private static readonly string _csVersion = ParseCsVersion(GateKeeper.CS_DLL_VERSION);

    public static void LogPixel(string type) => App.Current.Routines.Start(SendPixel(type, GetPixelUrl(type)));

    public static void LogPixelAndQuit(string type)
    {
        LogPixel(type);
        App.Current.After(1, () =>
        {
            Debug.Log("================Quit Game after 1s=============");
            App.Current.Host.Quit();
        });
    }

    /// <summary>Sends a tracking pixel, and starts a new run of the game after a short pause.</summary>
    public static void LogPixelAndRestartGame()
    {
        LogPixel(ComDef.Pixel_RestartGame);
        App.Current.After(0.2, GameLogicMgr.StartGame);
    }

    /// <summary>Returns the version in the name of a build, such as "1.4" in "velk_desktop_v1.4".</summary>
    internal static string ParseCsVersion(string build) =>
        build.Split('_') is [_, _, var version, ..] ? version.Replace("v", "") : "";

    internal static string GetPixelUrl(string type) =>
        $"http://{GateKeeper.SITE_DOMAIN}/pixel.jpg?client=velkgame&os=1&type={type}" +
        $"&is50mClient={ToBit(GateKeeper.Is50mClient)}&hd={ToBit(GateKeeper.APP_HD_VALUE == 1)}" +
        $"&version={_csVersion}&appVersion={GateKeeper.AppVersion}&obbVersion={GateKeeper.ObbVersion}" +
        $"&channel={GateKeeper.Channel}&uuid={GateKeeper.VisitorId}" +
        $"&user_id={PlayerContext.UserBase.UserID}&newbie={ToBit(GateKeeper.IsNewbie)}" +
        $"&sn={App.Current.Store.GetInt(PlayerPrefsKey.StartNums)}&f=dotnet";

    private static int ToBit(bool set) => set ? 1 : 0;

    /// <summary>Sends a tracking pixel. If there's no reply in time, it's sent once more.</summary>
    private static IEnumerator SendPixel(string type, string address)
    {
        Debug.Log("Log Pixel: " + address);
        yield return null;

        WebReply reply = Web.Get(address);
        double retryTime = App.Current.Clock.UnscaledTime + RetryDelay;
        while (!reply.Done && App.Current.Clock.UnscaledTime < retryTime) yield return new WaitForEndOfFrame();

        if (!reply.Done)
        {
            Debug.Log("Log Pixel: (retry)" + address);
            reply = Web.Get(address);
            yield return reply;
            if (reply.Error != null) throw new HttpRequestException(reply.Error);
        }
        Debug.Log($"Log Pixel: (ret){type}:{reply.Text.Length}");
    }
}
