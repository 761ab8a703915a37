namespace VelkGame;

/// <summary>Links the player to the platform's game account, so that they can continue on another device.</summary>
public sealed class GameCenterUtil : AccountLinks<GameCenterUtil>
{
    private const string Account = "playerID";

    private bool _binds;

    /// <summary>Subscribes to the results of sign-ins. This must be called before the other methods.</summary>
    public void GameCenterInit() => KernelEvent.Instance.OnGooglePlayLogin = GameCenterLoginReply;

    public void BindGameCenter() => SignIn(binds: true);

    /// <summary>Signs in with a different account. The platform does the rest.</summary>
    public void GameCenterChangeAccount() => SignIn(binds: false);

    public void UnBindGameCenter() => Ask(GateKeeper.GAMECENTER_UNLINK_URL, Account, Player.bindGoogleOrAppleID, answer =>
    {
        if (answer is { IsSuccess: true }) Bind("");
        Tell(answer is { IsSuccess: true } ? Texts.AccountUnlinked : Texts.AccountNotUnlinked);
    });

    /// <summary>Restarts the game with the player that the linked account belongs to.</summary>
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
