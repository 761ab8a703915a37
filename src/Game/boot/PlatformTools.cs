using Common;

namespace VelkGame;

/// <summary>Access to the device and its operating system.</summary>
public static partial class PlatformTools
{
    /// <summary>Version of the game: three numbers separated by dots.</summary>
    public static string Version { get; } = typeof(PlatformTools).Assembly.GetName().Version!.ToString(3);

    public static string PlatformName { get; } = GetPlatformName();

    /// <summary>Returns the free disk space in megabytes. If it's unknown, there's assumed to be enough.</summary>
    public static long NqGetSystemFreeSpace() => App.Current.Host.FreeDiskBytes >> 20;

    /// <summary>
    /// Describes how this program was built and delivered, in the format of <see cref="GateKeeper.ReadAppParam"/>.
    /// </summary>
    public static string NqGetAppParam() => $"is50mClient=0&appVersion={Version}&obbVersion=1&Channel=dev&isHD=0";

    /// <summary>Opens a web page or a new email. If that isn't possible, the player sees the address instead.</summary>
    public static void NqOpenUrl(string url)
    {
        if (App.Current.Host.OpenUrl(url)) return;

        const string mailPrefix = "mailto:";
        string address = url.StartsWith(mailPrefix) ? url[mailPrefix.Length..].Split('?')[0] : url;
        string text = Localize(Texts.CantOpen, Markup.Escape(address));
        PopUpUtil.OpenPopUp(fromPackage: false, title: "", text, MessageBoxStyleType.OK);
    }

    /// <summary>Closes the program and starts it again.</summary>
    public static void NqRestartGame() => App.Current.Host.Restart();

    /// <summary>Shows a message with a button that restarts the program.</summary>
    public static void NqPopupRestartGameMessage(string message, string button) =>
        PopUpUtil.OpenPopUp(
            fromPackage: false, title: "", message, MessageBoxStyleType.OK, button, NqRestartGame, hideCloseBtn: true);

    public static void NqGCCollect() => App.Current.Host.FreeMemory();

    private static string GetPlatformName()
    {
        if (OperatingSystem.IsWindows()) return "windows";
        return OperatingSystem.IsMacOS() ? "macos" : "linux";
    }
}
