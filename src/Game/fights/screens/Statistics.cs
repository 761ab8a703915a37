namespace Fight;

/// <summary>The statistics of all fighters in the last fight.</summary>
public partial class UI_Statistics
{
    protected override void OnBuilt()
    {
        m_Sure.Clicked.Set(Dispose);
        m_BtnBack.Clicked.Set(Dispose);
    }

    public void Refresh()
    {
        ILookup<Role.Camp, StatisticsData> sides = PlayerContext.Instance.fightModel.allStatisticsData.ToLookup(row => row.camp);
        ShowFighterStatistics(m_Lab1.m_HeroList, [.. sides[Role.Camp.Red]]);
        ShowFighterStatistics(m_Lab2.m_HeroList, [.. sides[Role.Camp.Black]]);
    }

    private static void ShowFighterStatistics(List list, List<StatisticsData> rows)
    {
        list.SetRowRenderer<UI_HeroList>((index, item) => item.Refresh(index, rows[index]));
        list.ItemCount = rows.Count;
    }
}

public partial class UI_HeroList
{
    /// <summary>Shows a fighter's values, with bars for their share of the side's total.</summary>
    public void Refresh(int index, StatisticsData data)
    {
        // Clear everything that belongs to a player, and show the fighter instead.
        m_SimpleHead.Show(avatar: 0, frame: 0);
        m_SimpleHead.m_ElementFr.Icon = PathUtil.GetElementBgById(data.roleId);
        m_SimpleHead.m_Head.Icon = PathUtil.GetIconURLById(data.roleId);
        m_UserName.PlainText = ConfigDataMgr.Instance.GetConfigName4ItemId(data.roleId);
        m_Mvp.Visible = data.isMvp;
        ShowValue(m_Bar1, m_Count1, data.hurt, data.GetHurtRatio);
        ShowValue(m_Bar2, m_Count2, data.bear, data.GetBearRatio);
        ShowValue(m_Bar3, m_Count3, data.cure, data.GetCureRatio);
    }

    private static void ShowValue(ProgressBar bar, Text count, float amount, float share)
    {
        bar.Max = 1;
        bar.Value = share;
        count.Text = $"{amount:f0}";
    }
}
