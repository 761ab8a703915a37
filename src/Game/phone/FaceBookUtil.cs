namespace VelkGame;

/// <summary>Links the player to a social media account, so that they can continue on another device.</summary>
public sealed class FaceBookUtil : AccountLinks<FaceBookUtil>
{
    private const string LinkedElsewhere = "STATE_NEED_LINKED", AccountField = "facebookID";

    public void BindFaceBook() => PlatformTools.SocialSignIn?.Invoke(account =>
    {
        if (account == null)
        {
            Debug.LogError("FaceBook Login Fail");
            ShowMessage(Texts.AccountNotLinked);
            return;
        }
        (Player.LoginFacebookID, Player.LoginFacebookName) = (account.Id, account.Name);
        SendRequest(GateKeeper.GAMECENTER_LOGIN_CHECK_FACEBOOK_URL, AccountField, account.Id, OnLinkChecked);
    });

    public void UnBindFacebook() => SendRequest(GateKeeper.GAMECENTER_FACEBOOK_UNLINK_URL, AccountField, Player.bindFacebookID, answer =>
    {
        if (answer is { IsSuccess: true }) SetLinkedAccount("");
        ShowMessage(answer is { IsSuccess: true } ? Texts.AccountUnlinked : Texts.AccountNotUnlinked);
    });

    private static void SetLinkedAccount(string account)
    {
        Player.bindFacebookID = account;
        NotifyAccountChange();
    }

    private void OnLinkChecked(SiteReply? answer)
    {
        if (answer is { IsSuccess: true })
        {
            if (Player.bindFacebookID == "") ShowMessage(Texts.AccountLinked);
            SetLinkedAccount(Player.LoginFacebookID);
        }
        else if (answer?.GetText("error") == LinkedElsewhere)
        {
            string question = Localize(Texts.AskMoveAccount,
                answer.GetText("linkedAccountLevel") ?? "Unknown",
                Markup.Escape(answer.GetText("linkedAccountName") ?? "Unknown"));
            PopUpUtil.Confirm(question, LinkFacebook);
        }
        else ShowMessage(Texts.AccountNotLinked);
    }

    /// <summary>Switches to the player that the account belongs to.</summary>
    private void LinkFacebook() => SendRequest(GateKeeper.GAMECENTER_FACEBOOK_LINK_URL, AccountField, Player.LoginFacebookID, answer =>
    {
        if (answer is not { IsSuccess: true })
        {
            ShowMessage(Texts.AccountNotLinked);
            return;
        }
        SetLinkedAccount(Player.LoginFacebookID);
        KernelEvent.Instance.notifyRestartGame("");
    });
}
