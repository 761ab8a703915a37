using System.Collections;
using System.Text.Json.Nodes;
using Common;

namespace VelkGame;

/// <summary>An account with a different service.</summary>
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
    /// <param name="member">Name of the JSON field for the account.</param>
    /// <param name="done">Receives the reply, or null if there's none.</param>
    private protected void SendRequest(string url, string member, string account, Action<SiteReply?> done)
    {
        var request = new JsonObject { ["deviceID"] = GateKeeper.DeviceID, ["uuid"] = GateKeeper.LoginUUID, [member] = account };
        App.Current.Routines.Start(WaitForReply(Web.Post(url, request.ToJsonString()), done), _session);
    }

    protected static void ShowMessage(string words) => PopUpUtil.OpenPopUp(false, "", words, MessageBoxStyleType.OK, Texts.Ok);

    /// <summary>Tells other features that an account has been linked or unlinked.</summary>
    protected static void NotifyAccountChange() => EventManager.Brocast(BindAccount);

    private static IEnumerator WaitForReply(WebReply answer, Action<SiteReply?> done)
    {
        yield return answer;
        if (answer.Error is { } error) Debug.LogError("Web login exception:" + error);
        done(answer.Error == null ? SiteReply.Parse(answer.Text) : null);
    }
}
