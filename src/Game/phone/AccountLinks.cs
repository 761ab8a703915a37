using System.Collections;
using System.Text.Json.Nodes;
using Common;

namespace VelkGame;

/// <summary>An account with another service, such as a social network.</summary>
public sealed record LinkedAccount(string Id, string Name);

/// <summary>Base class for linking accounts: sends requests to the login site, and shows messages.</summary>
public abstract class AccountLinks<T> : Singleton<T> where T : AccountLinks<T>, new()
{
    private const string BindAccount = "BindAccount";

    private readonly Scope _session = new();

    protected static PlayerContext Player => PlayerContext.Instance;

    public override void Destroy()
    {
        _session.Dispose();
        base.Destroy();
    }

    /// <summary>Sends a request about an account to the login site.</summary>
    /// <param name="accountField">Name of the JSON field for the account.</param>
    /// <param name="onReply">Receives the reply, or null if there's none or it can't be read.</param>
    private protected void SendRequest(string url, string accountField, string account, Action<SiteReply?> onReply)
    {
        var request = new JsonObject
        {
            ["deviceID"] = GateKeeper.DeviceID,
            ["uuid"] = GateKeeper.LoginUUID,
            [accountField] = account,
        };
        WebReply reply = Web.Post(url, request.ToJsonString());
        App.Current.Routines.Start(WaitForReply(reply, onReply), _session);
    }

    protected static void ShowMessage(string text) =>
        PopUpUtil.OpenPopUp(fromPackage: false, title: "", text, MessageBoxStyleType.OK, Texts.Ok);

    /// <summary>Tells other features that an account has been linked or unlinked.</summary>
    protected static void NotifyAccountChange() => EventManager.Brocast(BindAccount);

    private static IEnumerator WaitForReply(WebReply reply, Action<SiteReply?> onReply)
    {
        yield return reply;
        if (reply.Error != null) Debug.LogError("Web login exception:" + reply.Error);
        onReply(reply.Error == null ? SiteReply.Parse(reply.Text) : null);
    }
}
