namespace Common;

/// <summary>
/// The defeat screen of the campaign and the daily trials. It offers to revive the heroes, and links to screens for improving the
/// team.
/// </summary>
public partial class UI_PveLose
{
    private const string HeroesLink = "8", SoldiersLink = "9", LuckyDrawLink = "11";

    protected override void OnBuilt()
    {
        m_Wings.m_t0.SetHook(FightResult.BannerShown, Refresh);
        m_View.Clicked.Set(this.OpenStatistics);
        m_Confirm.Clicked.Set(Close);
        m_Resurrection.Clicked.Set(ResButtonClick);
        m_HeroFormation.Clicked.Set(() => FollowLink(HeroesLink));
        m_SummonHeroes.Clicked.Set(() => FollowLink(LuckyDrawLink));
        m_SummonSoldiers.Clicked.Set(() => FollowLink(SoldiersLink));
    }

    private static int RevivalLevel => ConfigDataMgr.Instance.GetVipLvByUnLockFun(EMVipFunType.DungeonCombatResSwitch);

    private static bool CanRevive => PlayerContext.Instance.vipData.m_VIPLevel >= RevivalLevel;

    private void Refresh()
    {
        this.SetContentVisible(true);
        // The heroes can only be revived if the fight can continue. It can't if the player has left, or if all enemies are dead
        // because the server refused a victory.
        m_Resurrection.Visible = PlayerContext.Instance.fightModel is { isSuccess: false, gridType: not EMGridType.Exit };
        m_arrive.Play();

        m_Resurrection.Style = Theme.Get(CanRevive ? "button-green" : "button-off");
        m_Resurrection.m_Count.Text = CanRevive ? Texts.Free : FormatRevivalLevel(Texts.ReachVip);
        m_Resurrection.m_Count.Color = Theme.Color(CanRevive ? "cream" : "bad");
    }

    /// <summary>Localizes a text and inserts the VIP level required for reviving heroes.</summary>
    private static string FormatRevivalLevel(string text) => Localize(text, RevivalLevel);

    private static void ResButtonClick()
    {
        if (CanRevive)
            PopUpUtil.Confirm(Texts.AskRevive, Resurgence, Texts.Revive);
        else
            TipsUtil.OpenTips(FormatRevivalLevel(Texts.RevivingOpensAtVip), fromPackage: true);
    }

    private static void Resurgence()
    {
        UIManager.Instance.CloseUI(ComDef.PveLoseUITask);
        PlayerContext.Instance.fightModel.Resurgence();
    }

    private void FollowLink(string link)
    {
        Close();
        VelkUtil.Goto(link);
    }

    private static void Close()
    {
        FightResult.LeaveFight(ComDef.PveLoseUITask);
        UIManager.ShowResourceLab(true);
        EventManager.BrocastT(ComDef.EMPveEventType.Refresh);
    }
}
