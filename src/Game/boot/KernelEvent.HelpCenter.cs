using System.Text;
using Common;

namespace VelkGame;

// The ways to contact customer support.
public sealed partial class KernelEvent
{
    private const string SupportAddress = "support@velkgame.example", HelpCenterUrl = "https://support.velkgame.example/requests/new";
    private const string Separator = "=================================\r\n";

    /// <summary>Lets the player choose between writing an email and opening a ticket.</summary>
    public static void ShowZendeskTicket() => PopUpUtil.OpenPopUp(false, "", Texts.AskHowToContact, MessageBoxStyleType.OK_CANCLE,
        Texts.EMail, ShowZendeskUrl, Texts.OpenATicket, ShowZendeskApp);

    /// <summary>Returns what customer support needs to know about the player and the device.</summary>
    internal static IEnumerable<(string Name, string Value)> GetZendeskFAQsList()
    {
        UserBase user = PlayerContext.UserBase;
        int vip = PlayerContext.Instance.vipData.m_VIPLevel;
        string language = LocalizationManager.Instance.CurrentLanguage, server = PlayerContext.ServerSetting.ServerId ?? "";
        AppHost host = App.Current.Host;
        string device = $"device:{host.DeviceName},mem:{host.MemoryMegabytes},os:{host.SystemName},CPU:{host.ProcessorName}";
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
                $"{language} VIP{vip} {(vip > 0 ? "paid" : "free")} {device.Replace(" ", "").Replace(',', '.')}"),
            ("subject", "velk"),
        ];
    }

    /// <summary>
    /// Returns a link that opens an email to customer support. It has room for the player's message above the details.
    /// </summary>
    internal static string GetSupportMailUrl()
    {
        var body = new StringBuilder().Insert(0, "\r\n", 7).Append(Separator);
        foreach ((string name, string value) in GetZendeskFAQsList()) body.Append(name).Append('=').Append(value).Append("\r\n");
        return $"mailto:{SupportAddress}?subject=&body={Uri.EscapeDataString(body.Append(Separator).ToString())}";
    }

    private static void ShowZendeskUrl() => PlatformTools.NqOpenUrl(GetSupportMailUrl());

    private static void ShowZendeskApp() => PlatformTools.NqOpenUrl(HelpCenterUrl);
}
