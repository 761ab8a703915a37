using Develop;

namespace VelkGame;

/// <summary>A row of the "Get More" pop-up, with a button that takes the player to a place where they can get the item.</summary>
public sealed class AccessItem(UI_AccessCell packageItem)
{
    /// <summary>Link to the place: its type and up to two parameters, such as the number of a node.</summary>
    private IntIntInt _link = new(0, 0, 0);

    /// <param name="itemInfo">The item and the number needed.</param>
    /// <param name="channel">The screen that opened the pop-up.</param>
    public void InitItem(IntInt itemInfo, IntIntInt link, EMGetItemChannel channel)
    {
        _link = link;
        RefreshDungonTimes();
        Refresh();
        packageItem.m_Goto.Clicked.Set(() => GoToSource(itemInfo, channel));
    }

    /// <summary>If attempts at this place are limited, asks the server how many are left.</summary>
    public void RefreshDungonTimes() => ItemSources.Instance.Load(_link);

    public void Refresh()
    {
        ItemSource? source = ItemSources.Instance.Describe(_link);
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
        // Unlike other screens, the main screen doesn't hide its pop-ups when the next screen opens, so close them here.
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

        void FollowLink() => VelkUtil.Goto($"{_link.m_Key1};{_link.m_Key2};{_link.m_Value}");
    }

    /// <summary>
    /// If the link leads to a node of the campaign, remembers the needed item, so that sweeps can show how many are still
    /// missing.
    /// </summary>
    private void TrackItem(IntInt neededItem)
    {
        BackPackData bag = PlayerContext.Instance.BackPackData;
        bool isNode = _link.m_Key1 == (int)JumpType.Node;
        if (isNode)
        {
            int itemId = neededItem.m_Key;
            int neededCount = neededItem.m_Value;
            int ownedCount = PlayerContext.Instance.cityData.GetItemCurrCount(itemId);
            bag.TrackedItem = new IntIntInt(itemId, ownedCount, neededCount);
        }
        else
        {
            bag.TrackedItem = null;
        }
    }
}
