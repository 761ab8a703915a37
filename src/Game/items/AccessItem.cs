using Develop;

namespace VelkGame;

/// <summary>A row that tells a way to get an item and leads there.</summary>
public sealed class AccessItem(UI_AccessCell packageItem)
{
    private IntIntInt _data = new(0, 0, 0);

    /// <param name="itemInfo">The wanted item and how many are needed.</param>
    /// <param name="channel">Where the row stands: what must make room when the player goes.</param>
    public void InitItem(IntInt itemInfo, IntIntInt data, EMGetItemChannel channel)
    {
        _data = data;
        RefreshDungonTimes();
        Refresh();
        packageItem.m_Goto.Clicked.Set(() => Go(itemInfo, channel));
    }

    /// <summary>Asks anew for the attempts that are left.</summary>
    public void RefreshDungonTimes() => ItemSources.Instance.Load(_data);

    public void Refresh()
    {
        ItemSource? way = ItemSources.Instance.Describe(_data);
        packageItem.m_Name.Text = way?.Name ?? "";
        packageItem.m_Desc.Text = way?.Describe ?? "";
        packageItem.m_BG1.Url = way == null ? "" : PathUtil.GetCommonIconURL(way.Picture);
        packageItem.m_Goto.Visible = way is { IsOpen: true };
        packageItem.m_Unopened.Visible = way is not { IsOpen: true };
        packageItem.m_RestTimes.Visible = way is { IsOpen: true, AttemptsLeft: not "" };
        packageItem.m_RestTimes.Text = way?.AttemptsLeft ?? "";
    }

    private void Go(IntInt wanted, EMGetItemChannel channel)
    {
        UIManager manager = UIManager.Instance;
        // Over a page the pop-ups go and come with it; in the city they would lie over whatever the player sees next.
        if (channel == EMGetItemChannel.SpeedUp)
        {
            manager.CloseUI(ComDef.GetItemUITask);
            manager.CloseUI(ComDef.SpeedUpUITask);
        }
        PlayerContext player = PlayerContext.Instance;
        // Only a fight counts it.
        player.BackPackData.TrackedItem = _data.m_Key1 != (int)JumpType.Node ? null
            : new IntIntInt(wanted.m_Key, player.cityData.GetItemCurrCount(wanted.m_Key), wanted.m_Value);
        if (manager.MainUITask is { } main) main.HideMenusFor(Follow);
        else Follow();

        void Follow() => VelkUtil.Goto($"{_data.m_Key1};{_data.m_Key2};{_data.m_Value}");
    }
}
