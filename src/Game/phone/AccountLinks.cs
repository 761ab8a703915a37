using System.Collections;
using System.Text.Json.Nodes;
using Common;

namespace VelkGame;

/// <summary>The player's account at another service.</summary>
public sealed record LinkedAccount(string Id, string Name);

/// <summary>What the links to both kinds of outside accounts share: asking the login site, and telling the player.</summary>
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

    /// <param name="member">The name under which the site expects the account.</param>
    /// <param name="done">Gets the answer; null if there is none.</param>
    private protected void Ask(string url, string member, string account, Action<SiteReply?> done)
    {
        var request = new JsonObject { ["deviceID"] = GateKeeper.DeviceID, ["uuid"] = GateKeeper.LoginUUID, [member] = account };
        App.Current.Routines.Start(Wait(Web.Post(url, request.ToJsonString()), done), _session);
    }

    protected static void Tell(string words) => PopUpUtil.OpenPopUp(false, "", words, MessageBoxStyleType.OK, Texts.Ok);

    /// <summary>The account page shows what is linked now.</summary>
    protected static void Changed() => EventManager.Brocast(BindAccount);

    private static IEnumerator Wait(WebReply answer, Action<SiteReply?> done)
    {
        yield return answer;
        if (answer.Error is { } error) Debug.LogError("Web login exception:" + error);
        done(answer.Error == null ? SiteReply.Parse(answer.Text) : null);
    }
}
