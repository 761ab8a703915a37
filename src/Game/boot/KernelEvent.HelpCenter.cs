using System.Text;
using Common;

namespace VelkGame;

// The ways to the people who help players.
public sealed partial class KernelEvent
{
    private const string Mailbox = "support@velkgame.example", HelpCenter = "https://support.velkgame.example/requests/new";
    private const string Line = "=================================\r\n";

    /// <summary>Lets the player choose between a mail and a ticket.</summary>
    public static void ShowZendeskTicket() => PopUpUtil.OpenPopUp(false, "", Texts.AskHowToContact, MessageBoxStyleType.OK_CANCLE,
        Texts.EMail, ShowZendeskUrl, Texts.OpenATicket, ShowZendeskApp);

    /// <summary>What the helpers need to know of the player and the machine.</summary>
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

    /// <summary>A mail to the helpers, with room to write above the facts.</summary>
    internal static string SupportMail()
    {
        var body = new StringBuilder().Insert(0, "\r\n", 7).Append(Line);
        foreach ((string name, string value) in GetZendeskFAQsList()) body.Append(name).Append('=').Append(value).Append("\r\n");
        return $"mailto:{Mailbox}?subject=&body={Uri.EscapeDataString(body.Append(Line).ToString())}";
    }

    private static void ShowZendeskUrl() => PlatformTools.NqOpenUrl(SupportMail());

    private static void ShowZendeskApp() => PlatformTools.NqOpenUrl(HelpCenter);
}
