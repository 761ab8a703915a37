using System.Text;
using Common;

namespace VelkGame;

// The ways to contact customer support.
public sealed partial class KernelEvent
{
    private const string SupportAddress = "support@velkgame.example";
    private const string HelpCenterUrl = "https://support.velkgame.example/requests/new";
    private const string SpaceForMessage = "\r\n\r\n\r\n\r\n\r\n\r\n\r\n";
    private const string Separator = "=================================\r\n";

    /// <summary>Lets the player choose between writing an email and opening a ticket.</summary>
    public static void ShowZendeskTicket() => PopUpUtil.OpenPopUp(
        fromPackage: false, title: "", Texts.AskHowToContact, MessageBoxStyleType.OK_CANCLE,
        Texts.EMail, ShowZendeskUrl, Texts.OpenATicket, ShowZendeskApp);

    /// <summary>Returns what customer support needs to know about the player and the device.</summary>
    internal static IEnumerable<(string Name, string Value)> GetZendeskFAQsList()
    {
        UserBase user = PlayerContext.UserBase;
        int vip = PlayerContext.Instance.vipData.m_VIPLevel;
        string language = LocalizationManager.Instance.CurrentLanguage;
        string server = PlayerContext.ServerSetting.ServerId ?? "";

        AppHost host = App.Current.Host;
        string device = $"device:{host.DeviceName},mem:{host.MemoryMegabytes},os:{host.SystemName},CPU:{host.ProcessorName}";
        string deviceTag = device.Replace(" ", "").Replace(',', '.');
        string paidTag = vip > 0 ? "paid" : "free";

        return
        [
            ("UTC Time", $"{EngineUtil.getDateTime()}"),
            ("App Version", $"{GateKeeper.AppVersion}--{GateKeeper.GAME_VERSION}"),
            ("Player id ", $"{user.UserID}"),
            ("Player Name", user.Nickname ?? ""),
            ("Server", server),
            ("Level", $"{user.Level}"),
            ("Gems", $"{user.Diamond}"),
            ("Paid User", vip > 0 ? "YES" : "NO"),
            ("VIP level", $"{vip}"),
            ("Language", language),
            ("tags", $"velk {PlatformTools.PlatformName} S{server} {GateKeeper.AppVersion} {GateKeeper.GAME_VERSION} " +
                $"{language} VIP{vip} {paidTag} {deviceTag}"),
            ("subject", "velk"),
        ];
    }

    /// <summary>
    /// Returns a link that opens an email to customer support. The email contains details for the support team, with room for the
    /// player's message above them.
    /// </summary>
    internal static string GetSupportMailUrl()
    {
        var body = new StringBuilder(SpaceForMessage + Separator);
        foreach ((string name, string value) in GetZendeskFAQsList()) body.Append($"{name}={value}\r\n");
        body.Append(Separator);
        return $"mailto:{SupportAddress}?subject=&body={Uri.EscapeDataString(body.ToString())}";
    }

    private static void ShowZendeskUrl() => PlatformTools.NqOpenUrl(GetSupportMailUrl());

    private static void ShowZendeskApp() => PlatformTools.NqOpenUrl(HelpCenterUrl);
}
