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

    /// <summary>Requests the number of attempts left at this place, if the game limits them.</summary>
    public void RefreshDungonTimes() => ItemSources.Instance.Load(_data);

    public void Refresh()
    {
        ItemSource? source = ItemSources.Instance.Describe(_data);
        packageItem.m_Name.Text = source?.Name ?? "";
        packageItem.m_Desc.Text = source?.Describe ?? "";
        packageItem.m_BG1.Url = source == null ? "" : PathUtil.GetCommonIconURL(source.Picture);

        bool isUnlocked = source is { IsOpen: true };
        string attemptsLeft = source?.AttemptsLeft ?? "";
        packageItem.m_Goto.Visible = isUnlocked;
        packageItem.m_Unopened.Visible = !isUnlocked;
        packageItem.m_RestTimes.Visible = isUnlocked && attemptsLeft != "";
        packageItem.m_RestTimes.Text = attemptsLeft;
    }

    private void GoToSource(IntInt neededItem, EMGetItemChannel channel)
    {
        UIManager manager = UIManager.Instance;
        // Close the pop-ups that were opened in the city, because they would stay on top of the next screen. Pop-ups of other
        // screens disappear together with their screen.
        if (channel == EMGetItemChannel.SpeedUp)
        {
            manager.CloseUI(ComDef.GetItemUITask);
            manager.CloseUI(ComDef.SpeedUpUITask);
        }

        TrackItem(neededItem);
        if (manager.MainUITask is { } mainScreen)
            mainScreen.HideMenusAndOpen(FollowLink);
        else
            FollowLink();

        void FollowLink() => VelkUtil.Goto($"{_data.m_Key1};{_data.m_Key2};{_data.m_Value}");
    }

    /// <summary>
    /// If the link leads to a node of the campaign, remembers the needed item, so that sweeps can show how many are still
    /// missing.
    /// </summary>
    private void TrackItem(IntInt neededItem)
    {
        BackPackData bag = PlayerContext.Instance.BackPackData;
        bool isNode = _data.m_Key1 == (int)JumpType.Node;
        if (isNode)
        {
            int ownedCount = PlayerContext.Instance.cityData.GetItemCurrCount(neededItem.m_Key);
            bag.TrackedItem = new IntIntInt(neededItem.m_Key, ownedCount, neededItem.m_Value);
        }
        else
        {
            bag.TrackedItem = null;
        }
    }
}
