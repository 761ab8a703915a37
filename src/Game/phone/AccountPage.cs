using Common;

namespace Set;

/// <summary>The page for linking accounts with other services to this player.</summary>
public partial class UI_AccountBinding
{
    private const string NotSupportedText = Texts.AccountsNone;

    private static PlayerContext Player => PlayerContext.Instance;
    private static GameCenterUtil GameAccountLink => GameCenterUtil.Instance;
    private static FaceBookUtil SocialAccountLink => FaceBookUtil.Instance;

    private static bool IsLinked => Player.bindGoogleOrAppleID != "" || Player.bindFacebookID != "";

    public void Refresh()
    {
        m_ChangeAccountUI.Visible = false;
        RefreshBindUI();
    }

    protected override void OnBuilt()
    {
        GameAccountLink.GameCenterInit();
        m_CloseButton.Clicked.Set(() => Visible = false);
        m_BindGoogle.Clicked.Set(() =>
        {
            if (Player.bindGoogleOrAppleID == "") GameAccountLink.BindGameCenter();
            else GameAccountLink.UnBindGameCenter();
        });
        m_BindFacebook.Clicked.Set(() =>
        {
            if (Player.bindFacebookID == "") SocialAccountLink.BindFaceBook();
            else SocialAccountLink.UnBindFacebook();
        });
        m_RestartGame.Clicked.Set(() => WarnIfNotLinked(GameAccountLink.RestartGame, GameAccountLink.RestartGame));
        m_ChangeAccount.Clicked.Set(() => m_ChangeAccountUI.Visible = true);
        m_ChangeAccountUI.m_CloseButton.Clicked.Set(() => m_ChangeAccountUI.Visible = false);
        m_ChangeAccountUI.m_BindGoogle.Clicked.Set(
            () => WarnIfNotLinked(GameAccountLink.GameCenterChangeAccount, GameAccountLink.BindGameCenter));
        m_ChangeAccountUI.m_BindFacebook.Clicked.Set(SocialAccountLink.BindFaceBook);
        UIManager.Instance.SubscribeToRefresh(RefreshBindUI, Scope);
    }

    private void RefreshBindUI()
    {
        bool hasGameAccounts = PlatformTools.GameAccountSignIn != null, hasFriends = PlatformTools.SocialSignIn != null;
        m_Text.Text = hasGameAccounts || hasFriends ? Texts.AccountsText : NotSupportedText;
        m_BindGoogle.SetLockReason(hasGameAccounts ? null : NotSupportedText);
        m_BindFacebook.SetLockReason(hasFriends ? null : NotSupportedText);
        foreach (Button other in (Button[])[m_ChangeAccount, m_RestartGame])
            other.SetLockReason(hasGameAccounts || hasFriends ? null : NotSupportedText);
        m_BindGoogle.m_BindingTag.Visible = Player.bindGoogleOrAppleID != "";
        m_BindFacebook.m_BindingTag.Visible = Player.bindFacebookID != "";
        m_ChangeAccountUI.m_BindGoogle.Enabled = hasGameAccounts && !Player.SDKLogin;
        m_ChangeAccountUI.m_BindFacebook.Enabled = hasFriends && Player.LoginFacebookID == "";
        m_ChangeAccountUI.m_BindGoogle.m_BindingTag.Visible = m_ChangeAccountUI.m_BindFacebook.m_BindingTag.Visible = false;
    }

    /// <summary>
    /// Runs the first action if an account is linked. Otherwise, warns that there's no way back to this player without one, and
    /// then runs the second action.
    /// </summary>
    private static void WarnIfNotLinked(Action linked, Action agreed)
    {
        if (IsLinked) linked();
        else PopUpUtil.OpenPopUp(false, "", Texts.LinkAccountHint, MessageBoxStyleType.OK, Texts.Ok, agreed);
    }
}
