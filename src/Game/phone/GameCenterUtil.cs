namespace VelkGame;

/// <summary>Links the player to the platform's game account, so that they can continue on another device.</summary>
public sealed class GameCenterUtil : AccountLinks<GameCenterUtil>
{
    private const string AccountField = "playerID";

    private bool _isLinking;

    /// <summary>Subscribes to the results of sign-ins. This must be called before the other methods.</summary>
    public void GameCenterInit() => KernelEvent.Instance.OnGooglePlayLogin = GameCenterLoginReply;

    public void BindGameCenter() => SignIn(isLinking: true);

    /// <summary>Signs in with a different account, but doesn't link it to the player.</summary>
    public void GameCenterChangeAccount() => SignIn(isLinking: false);

    public void UnBindGameCenter() =>
        SendRequest(GateKeeper.GAMECENTER_UNLINK_URL, AccountField, Player.bindGoogleOrAppleID, OnUnlinkReply);

    /// <summary>Restarts the game with the player that the linked account belongs to.</summary>
    public void RestartGame() =>
        SendRequest(GateKeeper.RESTART_URL, AccountField, $"{PlayerContext.UserBase.UserID}", OnRestartReply);

    private static void SetLinkedAccount(string account)
    {
        Player.bindGoogleOrAppleID = account;
        NotifyAccountChange();
    }

    private static void OnUnlinkReply(SiteReply? reply)
    {
        bool isUnlinked = reply is { IsSuccess: true };
        if (isUnlinked) SetLinkedAccount("");
        ShowMessage(isUnlinked ? Texts.AccountUnlinked : Texts.AccountNotUnlinked);
    }

    private static void OnRestartReply(SiteReply? reply)
    {
        if (reply is { IsSuccess: true })
            GameUtil.RestartGame(needKillApp: true, reason: "");
        else
            ShowMessage(Texts.ServerError);
    }

    private void SignIn(bool isLinking)
    {
        _isLinking = isLinking;
        PlatformTools.GameAccountSignIn?.Invoke(account => KernelEvent.Instance.notifyGooglePlayLoginResult(account?.Id ?? ""));
    }

    private void GameCenterLoginReply()
    {
        if (!Player.SDKLogin)
            ShowMessage(Texts.AccountNotLinked);
        else if (_isLinking)
            SendRequest(GateKeeper.GAMECENTER_LOGIN_CHECK_URL, AccountField, Player.LoginGoogleOrAppleID, OnLinkReply);
    }

    private static void OnLinkReply(SiteReply? reply)
    {
        bool isLinked = reply is { IsSuccess: true };
        if (isLinked) SetLinkedAccount(Player.LoginGoogleOrAppleID);
        ShowMessage(isLinked ? Texts.AccountLinked : Texts.AccountNotLinked);
    }
}
