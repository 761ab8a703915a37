namespace VelkGame;

/// <summary>Links the player to the platform's game account, so that they can continue on another device.</summary>
public sealed class GameCenterUtil : AccountLinks<GameCenterUtil>
{
    private const string AccountField = "playerID";

    private bool _isLinking;

    /// <summary>Subscribes to the results of sign-ins. This must be called before the other methods.</summary>
    public void GameCenterInit() => KernelEvent.Instance.OnGooglePlayLogin = GameCenterLoginReply;

    public void BindGameCenter() => SignIn(binds: true);

    /// <summary>Signs in with a different account. The platform does the rest.</summary>
    public void GameCenterChangeAccount() => SignIn(binds: false);

    public void UnBindGameCenter() => SendRequest(GateKeeper.GAMECENTER_UNLINK_URL, AccountField, Player.bindGoogleOrAppleID, answer =>
    {
        if (answer is { IsSuccess: true }) SetLinkedAccount("");
        ShowMessage(answer is { IsSuccess: true } ? Texts.AccountUnlinked : Texts.AccountNotUnlinked);
    });

    /// <summary>Restarts the game with the player that the linked account belongs to.</summary>
    public void RestartGame()
    {
        string user = $"{PlayerContext.UserBase.UserID}";
        SendRequest(GateKeeper.RESTART_URL, AccountField, user, answer =>
        {
            if (answer is { IsSuccess: true }) GameUtil.RestartGame(true, "");
            else ShowMessage("KEY.31070");
        });
    }

    private static void SetLinkedAccount(string account)
    {
        Player.bindGoogleOrAppleID = account;
        NotifyAccountChange();
    }

    private void SignIn(bool binds)
    {
        _isLinking = binds;
        PlatformTools.GameAccountSignIn?.Invoke(account => KernelEvent.Instance.notifyGooglePlayLoginResult(account?.Id ?? ""));
    }

    private void GameCenterLoginReply()
    {
        if (!Player.SDKLogin) ShowMessage(Texts.AccountNotLinked);
        else if (_isLinking) SendRequest(GateKeeper.GAMECENTER_LOGIN_CHECK_URL, AccountField, Player.LoginGoogleOrAppleID, answer =>
        {
            if (answer is { IsSuccess: true }) SetLinkedAccount(Player.LoginGoogleOrAppleID);
            ShowMessage(answer is { IsSuccess: true } ? Texts.AccountLinked : Texts.AccountNotLinked);
        });
    }
}
