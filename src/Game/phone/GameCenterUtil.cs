namespace VelkGame;

/// <summary>Links the player with the platform's game account, so that another device finds the way back.</summary>
public sealed class GameCenterUtil : AccountLinks<GameCenterUtil>
{
    private const string Account = "playerID";

    private bool _binds;

    /// <summary>Makes this the one that hears of sign-ins; the account page calls it first.</summary>
    public void GameCenterInit() => KernelEvent.Instance.OnGooglePlayLogin = GameCenterLoginReply;

    public void BindGameCenter() => SignIn(binds: true);

    /// <summary>Signs in with another account. What follows is the platform's.</summary>
    public void GameCenterChangeAccount() => SignIn(binds: false);

    public void UnBindGameCenter() => Ask(GateKeeper.GAMECENTER_UNLINK_URL, Account, Player.bindGoogleOrAppleID, answer =>
    {
        if (answer is { IsSuccess: true }) Bind("");
        Tell(answer is { IsSuccess: true } ? Texts.AccountUnlinked : Texts.AccountNotUnlinked);
    });

    /// <summary>Starts the game again with the player that the linked account leads to.</summary>
    public void RestartGame()
    {
        string user = $"{PlayerContext.UserBase.UserID}";
        Ask(GateKeeper.RESTART_URL, Account, user, answer =>
        {
            if (answer is { IsSuccess: true }) GameUtil.RestartGame(true, "");
            else Tell("KEY.31070");
        });
    }

    private static void Bind(string account)
    {
        Player.bindGoogleOrAppleID = account;
        Changed();
    }

    private void SignIn(bool binds)
    {
        _binds = binds;
        PlatformTools.GameAccountSignIn?.Invoke(account => KernelEvent.Instance.notifyGooglePlayLoginResult(account?.Id ?? ""));
    }

    private void GameCenterLoginReply()
    {
        if (!Player.SDKLogin) Tell(Texts.AccountNotLinked);
        else if (_binds) Ask(GateKeeper.GAMECENTER_LOGIN_CHECK_URL, Account, Player.LoginGoogleOrAppleID, answer =>
        {
            if (answer is { IsSuccess: true }) Bind(Player.LoginGoogleOrAppleID);
            Tell(answer is { IsSuccess: true } ? Texts.AccountLinked : Texts.AccountNotLinked);
        });
    }
}
