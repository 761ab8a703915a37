namespace VelkGame;

/// <summary>Links the player to a social media account, so that they can continue on another device.</summary>
public sealed class FaceBookUtil : AccountLinks<FaceBookUtil>
{
    private const string LinkedElsewhere = "STATE_NEED_LINKED", Account = "facebookID";

    public void BindFaceBook() => PlatformTools.SocialSignIn?.Invoke(account =>
    {
        if (account == null)
        {
            Debug.LogError("FaceBook Login Fail");
            Tell(Texts.AccountNotLinked);
            return;
        }
        (Player.LoginFacebookID, Player.LoginFacebookName) = (account.Id, account.Name);
        Ask(GateKeeper.GAMECENTER_LOGIN_CHECK_FACEBOOK_URL, Account, account.Id, OnChecked);
    });

    public void UnBindFacebook() => Ask(GateKeeper.GAMECENTER_FACEBOOK_UNLINK_URL, Account, Player.bindFacebookID, answer =>
    {
        if (answer is { IsSuccess: true }) Bind("");
        Tell(answer is { IsSuccess: true } ? Texts.AccountUnlinked : Texts.AccountNotUnlinked);
    });

    private static void Bind(string account)
    {
        Player.bindFacebookID = account;
        Changed();
    }

    private void OnChecked(SiteReply? answer)
    {
        if (answer is { IsSuccess: true })
        {
            if (Player.bindFacebookID == "") Tell(Texts.AccountLinked);
            Bind(Player.LoginFacebookID);
        }
        else if (answer?.GetText("error") == LinkedElsewhere)
        {
            string question = Localize(Texts.AskMoveAccount,
                answer.GetText("linkedAccountLevel") ?? "Unknown",
                Markup.Escape(answer.GetText("linkedAccountName") ?? "Unknown"));
            PopUpUtil.Confirm(question, LinkFacebook);
        }
        else Tell(Texts.AccountNotLinked);
    }

    /// <summary>Switches to the player that the account belongs to.</summary>
    private void LinkFacebook() => Ask(GateKeeper.GAMECENTER_FACEBOOK_LINK_URL, Account, Player.LoginFacebookID, answer =>
    {
        if (answer is not { IsSuccess: true })
        {
            Tell(Texts.AccountNotLinked);
            return;
        }
        Bind(Player.LoginFacebookID);
        KernelEvent.Instance.notifyRestartGame("");
    });
}
