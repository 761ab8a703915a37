namespace Set;

/// <summary>
/// Lets the player select a portrait or frame. The list has a title for each group and four pictures in a row. The details of the
/// selected picture appear below its row.
/// </summary>
public partial class UI_HeadPicModify
{
    private const int PicturesPerRow = 4;

    private static readonly string[] FrameTitles = [Texts.BasicFrames, Texts.ArenaFrames, Texts.VipFrames];
    private static readonly string[] HeadTitles = [Texts.BasicPortraits, Texts.HeroPortraits, Texts.SpecialPortraits];

    /// <summary>A row in the list of portraits or frames: a title, pictures, or the details of the selected picture.</summary>
    /// <param name="Column">Column of the selected picture.</param>
    private sealed record Row(string Title, HeadItemData[]? Items = null, HeadItemData? Details = null, int Column = 0);

    private HeadItemData? _selected;
    private List<Row> _rows = [];

    private static InfoSettingData Settings => PlayerContext.Instance.InfoSettingData;

    private bool ShowsFrames => m_c1.SelectedPage == "frames";

    private List VisibleList => ShowsFrames ? m_HeadBoxList : m_HeadList;

    /// <summary>Shows all portraits or frames, with none selected.</summary>
    public void Refresh()
    {
        _selected = null;
        m_HeadBoxList.Visible = ShowsFrames;
        m_HeadList.Visible = !ShowsFrames;
        RefreshRows();
    }

    protected override void OnBuilt()
    {
        SetUpList(m_HeadBoxList);
        SetUpList(m_HeadList);
        m_c1.SelectedPage = "heads";
        m_c1.Changed.Add(Refresh);
        m_closeButton.Clicked.Set(() =>
        {
            Visible = false;
            Settings.SetHeadNotNew();
        });
        EventManager.AddListener(EventNameConstant.EventOnRefreshAvatar, _ => Refresh(), Scope);
        // Players may return here after getting the hero that unlocks a portrait.
        UIManager.Instance.SubscribeToRefresh(RefreshRows, Scope);
    }

    private void SetUpList(List list)
    {
        list.Virtual = true;
        list.ItemRenderer = RenderRow;
        list.ItemProvider = index => _rows[index] switch
        {
            { Details: not null } => UI_ItemOperation.URL,
            { Items: not null } => UI_HeadGroup.URL,
            _ => UI_HeadType.URL,
        };
    }

    private void RefreshRows()
    {
        _rows = [];
        string[] titles = ShowsFrames ? FrameTitles : HeadTitles;
        Dictionary<int, List<HeadItemData>> groups = ShowsFrames ? Settings.HeadBoxDic : Settings.HeadDic;
        foreach ((int group, List<HeadItemData> items) in groups)
        {
            if (!ShowsFrames) items.Sort(Settings.SortHead);
            // The groups are numbered from 1.
            string title = titles.ElementAtOrDefault(group - 1) ?? "";
            AddRows(title, items);
        }
        // Setting the count redraws all rows.
        VisibleList.ItemCount = _rows.Count;
    }

    private void AddRows(string title, List<HeadItemData> items)
    {
        _rows.Add(new Row(title));
        foreach (HeadItemData[] pictures in items.Chunk(PicturesPerRow))
        {
            _rows.Add(new Row(title, Items: pictures));

            int selectedColumn = Array.IndexOf(pictures, _selected);
            bool containsSelection = selectedColumn >= 0;
            if (containsSelection) _rows.Add(new Row(title, Details: _selected, Column: selectedColumn));
        }
    }

    private void RenderRow(int index, Node node)
    {
        Row row = _rows[index];
        switch (node)
        {
            case UI_HeadType title:
                title.m_Normal.Text = row.Title;
                break;
            case UI_ItemOperation details:
                details.UpdateItem(row.Details!, ShowsFrames, row.Title, row.Column);
                break;
            case UI_HeadGroup pictures:
                RenderPictures(pictures, row.Items!);
                break;
        }
    }

    private void RenderPictures(UI_HeadGroup group, HeadItemData[] items)
    {
        for (int i = 0; i < PicturesPerRow; i++)
        {
            var picture = (UI_Select)group.ChildAt(i);
            HeadItemData? item = items.ElementAtOrDefault(i);
            picture.Visible = item != null;
            if (item == null) continue;

            picture.UpdateItem(item, ShowsFrames, isSelected: item == _selected, onClick: () => SelectPicture(item));
        }
    }

    private void SelectPicture(HeadItemData item)
    {
        item.IsNew = false;
        _selected = item;
        RefreshRows();
        VisibleList.ScrollTo(_rows.FindIndex(row => row.Details == item), animated: true);
    }
}

public partial class UI_Select
{
    public void UpdateItem(HeadItemData item, bool isFrame, bool isSelected, Action onClick)
    {
        m_Head.Show(avatar: isFrame ? 0 : item.ConfigId, frame: isFrame ? item.ConfigId : 0);
        m_Head.m_HeadPicLock.Visible = !item.UnLock;
        m_New.Visible = item.IsNew;
        m_ItemSelect.Visible = isSelected;
        m_Gou.Visible = UI_ItemOperation.IsUsed(item, isFrame);
        Clicked.Set(onClick);
    }
}

public partial class UI_ItemOperation
{
    private const float MinHeight = 124, Margin = 16, PictureDistance = 160, FirstArrowX = 65;

    public static bool IsUsed(HeadItemData item, bool isFrame)
    {
        UserBase user = PlayerContext.UserBase;
        return item.ConfigId == (isFrame ? user.AvatarFrame : user.Avatar);
    }

    /// <param name="group">Name of the group, for pictures without a name of their own.</param>
    /// <param name="column">Column of the picture, which an arrow points at.</param>
    public void UpdateItem(HeadItemData item, bool isFrame, string group, int column)
    {
        // A hero's portrait has the same ID as the hero, and shows the hero's name and description.
        ItemListConfig? row = ConfigDataMgr.Instance.ItemListConfigs.Value?[item.ConfigId];
        string description = row == null ? DescribeUnlockCondition(item) : Localize(row.Describe);
        m_Name.Text = row is { Name: not "" } ? row.Name : group;
        m_Text.Text = StringUtil.ColorPackageText("d6d5d5", description);
        m_Arrow.X = column * PictureDistance + FirstArrowX;
        Height = Math.Max(MinHeight, m_Text.Y + m_Text.Height + Margin);

        // The two buttons and the text for the current picture share the same position. Only one of the three is visible.
        Button lockedButton = m_Select;
        Button useButton = m_Select_2;
        bool isUsed = IsUsed(item, isFrame);
        lockedButton.Visible = !item.UnLock;
        useButton.Visible = item.UnLock && !isUsed;
        m_Used.Visible = item.UnLock && isUsed;

        lockedButton.SetLockReason(() => ExplainLock(item, isHeroPortrait: row != null));
        useButton.Clicked.Set(() => UsePicture(item.ConfigId, isFrame));
    }

    private static void ExplainLock(HeadItemData item, bool isHeroPortrait)
    {
        // Players unlock a hero's portrait by getting the hero, so show them how to do that.
        if (isHeroPortrait)
            PlayerContext.Instance.developModel.OpenGetItem(item.ConfigId, need: 1);
        else
            TipsUtil.OpenTips(DescribeUnlockCondition(item));
    }

    private static void UsePicture(int id, bool isFrame)
    {
        InfoSettingData settings = PlayerContext.Instance.InfoSettingData;
        if (isFrame)
            settings.ChangeHeadBox(id);
        else
            settings.ChangeHead(id);
    }

    /// <summary>Describes what the player has to achieve to unlock a frame.</summary>
    private static string DescribeUnlockCondition(HeadItemData item)
    {
        (HeadUnlock type, int level) = HeadItemData.GetUnlockCondition(item.Cfg);
        return type switch
        {
            HeadUnlock.ArenaGrade => Localize(Texts.FrameOfArena, VelkUtil.GetGradeName(level)),
            HeadUnlock.VipLevel => Localize(Texts.FrameOfVip, level),
            _ => "",
        };
    }
}
