using Common;

namespace VelkGame;

/// <summary>What the game asks of the machine and the system it runs on.</summary>
public static partial class PlatformTools
{
    /// <summary>Three numbers separated by points.</summary>
    public static string Version { get; } = typeof(PlatformTools).Assembly.GetName().Version!.ToString(3);

    public static string PlatformName { get; } =
        OperatingSystem.IsWindows() ? "windows" : OperatingSystem.IsMacOS() ? "macos" : "linux";

    /// <summary>Free room for the player's data in megabytes; unknown counts as enough.</summary>
    public static long NqGetSystemFreeSpace() => App.Current.Host.FreeDiskBytes >> 20;

    /// <summary>How this program was built and delivered: key=value items joined by ampersands.</summary>
    public static string NqGetAppParam() => $"is50mClient=0&appVersion={Version}&obbVersion=1&Channel=dev&isHD=0";

    /// <summary>Opens a page or a letter; where that isn't possible, the player reads its address.</summary>
    public static void NqOpenUrl(string url)
    {
        if (App.Current.Host.OpenUrl(url)) return;
        string address = url.StartsWith("mailto:") ? url[7..].Split('?')[0] : url;
        PopUpUtil.OpenPopUp(false, "", Localize(Texts.CantOpen, Markup.Escape(address)), MessageBoxStyleType.OK);
    }

    /// <summary>Ends the program and starts it again.</summary>
    public static void NqRestartGame() => App.Current.Host.Restart();

    /// <summary>Lets the player choose when to do that.</summary>
    public static void NqPopupRestartGameMessage(string message, string button) =>
        PopUpUtil.OpenPopUp(false, "", message, MessageBoxStyleType.OK, button, NqRestartGame, hideCloseBtn: true);

    public static void NqGCCollect() => App.Current.Host.FreeMemory();
}
