namespace MainUI;

// The button with the Titan that the player's alliance is fighting. It's visible on the campaign map.
public partial class UI_MainUI
{
    private TitanVisit? _titan;

    /// <summary>Shows or hides the Titan's button. If there's no Titan, the button always stays hidden.</summary>
    public void ShowBossBtn(bool bshow)
    {
        _titan = bshow ? Player.MainScreenContent.Titan() : null;
        m_BtnBoss.Visible = _titan != null && _titan.EndTime > EngineUtil.GetServerTime();
        if (!m_BtnBoss.Visible) return;

        UpdateTitanTime();
        if (ConfigDataMgr.Instance.GetRoleListConfig4ID(_titan!.RoleId) is not { } monster) return;

        m_BtnBoss.m_Boss.m_Head.Url = PathUtil.GetCommonIconURL(monster.Head);
        m_BtnBoss.m_Boss.m_ElementFr.Url = ElementLook.GetFrame(monster.Element);
        m_BtnBoss.m_Boss.m_ElementIcon.Url = ElementLook.GetIcon(monster.Element);
    }

    private void UpdateBossBtn()
    {
        // Only update the Titan's button on screens where it can appear. On all others, both this button and the one for the
        // map's overview are hidden.
        if (m_BtnMap.Visible || m_BtnBoss.Visible) ShowBossBtn(true);
    }

    private void UpdateTitanTime()
    {
        long secondsLeft = Math.Max(_titan!.EndTime - EngineUtil.GetServerTime(), 0);
        m_BtnBoss.m_Time.Text = Duration.Clock(secondsLeft);
        if (secondsLeft > 0) return;

        m_BtnBoss.Visible = false;
        Player.MainScreenContent.ReloadTitan();
    }
}
