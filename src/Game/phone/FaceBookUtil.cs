namespace VelkGame;

/// <summary>Links the player to a social media account, so that they can continue on another device.</summary>
public sealed class FaceBookUtil : AccountLinks<FaceBookUtil>
{
    private const string LinkedElsewhere = "STATE_NEED_LINKED", AccountField = "facebookID";

    public void BindFaceBook() => PlatformTools.SocialSignIn?.Invoke(OnSignInResult);

    public void UnBindFacebook() =>
        SendRequest(GateKeeper.GAMECENTER_FACEBOOK_UNLINK_URL, AccountField, Player.bindFacebookID, OnUnlinkReply);

    private static void SetLinkedAccount(string account)
    {
        Player.bindFacebookID = account;
        NotifyAccountChange();
    }

    private static void OnUnlinkReply(SiteReply? reply)
    {
        bool isUnlinked = reply is { IsSuccess: true };
        if (isUnlinked) SetLinkedAccount("");
        ShowMessage(isUnlinked ? Texts.AccountUnlinked : Texts.AccountNotUnlinked);
    }

    private void OnSignInResult(LinkedAccount? account)
    {
        if (account == null)
        {
            Debug.LogError("FaceBook Login Fail");
            ShowMessage(Texts.AccountNotLinked);
            return;
        }

        Player.LoginFacebookID = account.Id;
        Player.LoginFacebookName = account.Name;
        SendRequest(GateKeeper.GAMECENTER_LOGIN_CHECK_FACEBOOK_URL, AccountField, account.Id, OnLinkCheckReply);
    }

    private void OnLinkCheckReply(SiteReply? reply)
    {
        if (reply is { IsSuccess: true })
        {
            // Don't repeat the message if the player already had a linked account.
            if (Player.bindFacebookID == "") ShowMessage(Texts.AccountLinked);
            SetLinkedAccount(Player.LoginFacebookID);
        }
        else if (reply?.GetText("error") == LinkedElsewhere)
        {
            // The account belongs to a different player. Offer to switch to that player.
            string level = reply.GetText("linkedAccountLevel") ?? "Unknown";
            string name = reply.GetText("linkedAccountName") ?? "Unknown";
            PopUpUtil.Confirm(Localize(Texts.AskMoveAccount, level, Markup.Escape(name)), LinkFacebook);
        }
        else
        {
            ShowMessage(Texts.AccountNotLinked);
        }
    }

    /// <summary>Switches to the player that the social media account is already linked to.</summary>
    private void LinkFacebook() =>
        SendRequest(GateKeeper.GAMECENTER_FACEBOOK_LINK_URL, AccountField, Player.LoginFacebookID, OnLinkReply);

    private static void OnLinkReply(SiteReply? reply)
    {
        if (reply is not { IsSuccess: true })
        {
            ShowMessage(Texts.AccountNotLinked);
            return;
        }

        SetLinkedAccount(Player.LoginFacebookID);
        // After the restart, the game continues with the player that the account belongs to.
        KernelEvent.Instance.notifyRestartGame(reason: "");
    }
}
