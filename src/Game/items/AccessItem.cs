using Develop;

namespace VelkGame;

/// <summary>A row of the "Get More" pop-up, with a button that takes the player to a place where they can get the item.</summary>
public sealed class AccessItem(UI_AccessCell packageItem)
{
    private IntIntInt _data = new(0, 0, 0);

    /// <param name="itemInfo">The item and the number needed.</param>
    /// <param name="channel">The screen that opened the pop-up.</param>
    public void InitItem(IntInt itemInfo, IntIntInt data, EMGetItemChannel channel)
    {
        _data = data;
        RefreshDungonTimes();
        Refresh();
        packageItem.m_Goto.Clicked.Set(() => GoToSource(itemInfo, channel));
    }

    /// <summary>Requests the number of attempts left.</summary>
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

    private void GoToSource(IntInt neededItem, EMGetItemChannel channel)
    {
        UIManager manager = UIManager.Instance;
        // In the city, these pop-ups would cover whatever opens next. Other screens take their pop-ups with them.
        if (channel == EMGetItemChannel.SpeedUp)
        {
            manager.CloseUI(ComDef.GetItemUITask);
            manager.CloseUI(ComDef.SpeedUpUITask);
        }
        PlayerContext player = PlayerContext.Instance;
        // Only the nodes of the campaign show how many items are still missing.
        player.BackPackData.TrackedItem = _data.m_Key1 != (int)JumpType.Node ? null
            : new IntIntInt(neededItem.m_Key, player.cityData.GetItemCurrCount(neededItem.m_Key), neededItem.m_Value);
        if (manager.MainUITask is { } main) main.HideMenusFor(FollowLink);
        else FollowLink();

        void FollowLink() => VelkUtil.Goto($"{_data.m_Key1};{_data.m_Key2};{_data.m_Value}");
    }
}
