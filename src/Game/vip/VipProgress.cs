namespace VelkGame;

/// <summary>Shows the player's VIP level and points on several screens.</summary>
internal static class VipProgress
{
    /// <summary>Link to the pop-up where players can buy VIP points.</summary>
    public const string PointShopJump = "24";

    private const int LevelsPerCrown = 3, CrownCount = 5;

    private static VIPDataMgr Vip => PlayerContext.Instance.vipData;

    public static void ShowLevel(VIP.UI_JiangBei crown, Text level, ProgressBar bar, Text points)
    {
        crown.m_LevelBG.Icon = GetCrown(Vip.m_VIPLevel);
        FXManager.EnsureEffectAtPackage("fx_UI_VIP_liuguang", crown.m_EffectBG);
        level.Text = $"{Vip.m_VIPLevel}";

        // The total number of points at which the next level begins.
        int nextLevelPoints = Vip.m_CurrLevelConfig.TotalExp + Vip.m_CurrLevelConfig.UpExp;
        bar.Value = nextLevelPoints == 0 ? 0 : (double)Vip.m_VIPExp / nextLevelPoints;
        points.Text = $"{Localize(Texts.VipPoints)}{Vip.m_VIPExp}/{nextLevelPoints}";
    }

    /// <summary>Shows how many days in a row the player has logged in, and the VIP points for logging in tomorrow.</summary>
    public static void ShowLoginDays(Text days, Text tomorrow)
    {
        int tomorrowsPoints = ConfigDataMgr.Instance.GetVIPExpByDays(Vip.m_LoginDays + 1);
        days.Text = LocalizeWithNumber(Texts.DaysInARow, Vip.m_LoginDays);
        tomorrow.Text = LocalizeWithNumber(Texts.VipPointsTomorrow, tomorrowsPoints);
    }

    /// <summary>Returns the crown for a level. There's a more splendid one every three levels.</summary>
    public static string GetCrown(int level)
    {
        int crown = (level + LevelsPerCrown - 1) / LevelsPerCrown;
        return $"crown-{Math.Clamp(crown, 1, CrownCount)}";
    }

    private static string LocalizeWithNumber(string key, int number) => Localize(key, $"[color=#E1CB7F]{number}[/color]");
}
