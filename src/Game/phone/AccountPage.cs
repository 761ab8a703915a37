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
        m_BindGoogle.Clicked.Set(ToggleGameAccountLink);
        m_BindFacebook.Clicked.Set(ToggleSocialAccountLink);
        m_RestartGame.Clicked.Set(
            () => RunOrWarnIfNotLinked(ifLinked: GameAccountLink.RestartGame, afterWarning: GameAccountLink.RestartGame));
        m_ChangeAccount.Clicked.Set(() => m_ChangeAccountUI.Visible = true);

        m_ChangeAccountUI.m_CloseButton.Clicked.Set(() => m_ChangeAccountUI.Visible = false);
        // If no account is linked yet, link one instead of changing it.
        m_ChangeAccountUI.m_BindGoogle.Clicked.Set(() => RunOrWarnIfNotLinked(
            ifLinked: GameAccountLink.GameCenterChangeAccount, afterWarning: GameAccountLink.BindGameCenter));
        m_ChangeAccountUI.m_BindFacebook.Clicked.Set(SocialAccountLink.BindFaceBook);
        UIManager.Instance.SubscribeToRefresh(RefreshBindUI, Scope);
    }

    private static void ToggleGameAccountLink()
    {
        if (Player.bindGoogleOrAppleID == "")
            GameAccountLink.BindGameCenter();
        else
            GameAccountLink.UnBindGameCenter();
    }

    private static void ToggleSocialAccountLink()
    {
        if (Player.bindFacebookID == "")
            SocialAccountLink.BindFaceBook();
        else
            SocialAccountLink.UnBindFacebook();
    }

    private void RefreshBindUI()
    {
        bool hasGameAccounts = PlatformTools.GameAccountSignIn != null;
        bool hasSocialAccounts = PlatformTools.SocialSignIn != null;
        bool hasAnyAccounts = hasGameAccounts || hasSocialAccounts;

        m_Text.Text = hasAnyAccounts ? Texts.AccountsText : NotSupportedText;
        m_BindGoogle.SetLockReason(hasGameAccounts ? null : NotSupportedText);
        m_BindFacebook.SetLockReason(hasSocialAccounts ? null : NotSupportedText);
        m_ChangeAccount.SetLockReason(hasAnyAccounts ? null : NotSupportedText);
        m_RestartGame.SetLockReason(hasAnyAccounts ? null : NotSupportedText);
        m_BindGoogle.m_BindingTag.Visible = Player.bindGoogleOrAppleID != "";
        m_BindFacebook.m_BindingTag.Visible = Player.bindFacebookID != "";

        // The panel for changing the account has its own buttons. They're disabled once the player is signed in, and never show
        // whether an account is linked.
        m_ChangeAccountUI.m_BindGoogle.Enabled = hasGameAccounts && !Player.SDKLogin;
        m_ChangeAccountUI.m_BindFacebook.Enabled = hasSocialAccounts && Player.LoginFacebookID == "";
        m_ChangeAccountUI.m_BindGoogle.m_BindingTag.Visible = false;
        m_ChangeAccountUI.m_BindFacebook.m_BindingTag.Visible = false;
    }

    /// <summary>
    /// Runs the first action if an account is linked. Otherwise, warns that the progress could be lost without a linked account,
    /// and then runs the second action.
    /// </summary>
    private static void RunOrWarnIfNotLinked(Action ifLinked, Action afterWarning)
    {
        if (IsLinked)
        {
            ifLinked();
            return;
        }

        PopUpUtil.OpenPopUp(
            fromPackage: false, title: "", Texts.LinkAccountHint, MessageBoxStyleType.OK, Texts.Ok, afterWarning);
    }
}
