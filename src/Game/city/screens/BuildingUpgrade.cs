namespace Common;

/// <summary>Announces a new level of a building, a technology or the player with a picture and a row for each change.</summary>
public partial class UI_BuildingUpgrade : IClosablePanel
{
    private const double RowInterval = 0.3, FirstPlayerRowDelay = 0.6;

    /// <summary>
    /// Seconds after opening during which taps outside the panel are ignored, because they may have been meant for something
    /// else.
    /// </summary>
    private const double MinOpenSeconds = 0.8;

    /// <summary>Owns the timers of the rows that haven't appeared yet.</summary>
    private Scope _rowTimers = new();
    private Action? closeAction;

    protected override void OnBuilt()
    {
        m_anim.SetHook("upShow", () => ShowEffect("fx_UI_build_lvlup1"));
        m_anim.SetHook("animFinish", () => ShowEffect("fx_UI_build_lvlup2"));
        m_BG.Clicked.Set(onClickClosePanel);
        m_PopUpBtn.Clicked.Set(onClickClosePanel);
    }

    public void Init(Action close) => closeAction = close;

    public void Refresh(BuildingData? data)
    {
        if (data == null)
        {
            closeAction?.Invoke();
            return;
        }

        string picture = data.m_CurrLevelConfig?.Facade ?? data.m_BuildingIcon;
        Show(picture, BuildingLvUpPopupItem.GetChanges(data));
        SoundManager.Instance.Play2DSound("ui_building_levelup");
    }

    public void RefreshTechPanel(ResearchData? data)
    {
        if (data == null)
            closeAction?.Invoke();
        else
            Show(PathUtil.GetCommonIconURL(data.m_Icon), BuildingLvUpPopupItem.GetChanges(data));
    }

    public void RefreshPlayerUpgrade(string? playerName, int beforeLevel, int afterLevel)
    {
        StartAnimation(forPlayer: true);
        SoundManager.Instance.Play2DSound("ui-he_levelup");
        UserBase user = PlayerContext.UserBase;
        // Show the player's avatar and new level where the panel otherwise shows a building.
        m_BeforeStar.Show(user.Avatar, user.AvatarFrame, afterLevel);

        List<Action<UI_PlayerLvUp>> rowActions = [.. GetPlayerRowActions(playerName, beforeLevel, afterLevel)];
        RevealRows<UI_PlayerLvUp>(m_ItemList3, rowActions.Count, FirstPlayerRowDelay, (index, row) =>
        {
            Action<UI_PlayerLvUp> fillRow = rowActions[index];
            fillRow(row);
            FXManager.ShowEffectAtPackage("FX_UI_VIP_01", row.m_Effect);
            Transition animation = row.m_t0;
            animation.Play();
        });
    }

    public void onClickClosePanel() => closeAction?.Invoke();

    private void Show(string picture, List<BuildingLvUpPopupItem> rows)
    {
        StartAnimation(forPlayer: false);
        m_Building.Icon = picture;
        m_anim2.Play();
        RevealRows<UI_BuildingLvUpListItem>(m_ItemList1, rows.Count, RowInterval, (index, row) => rows[index].Init(row));
    }

    /// <summary>Starts the announcement of a new level of either the player, or a building or technology.</summary>
    private void StartAnimation(bool forPlayer)
    {
        CancelRowTimers();
        m_BG.IgnoreClicks(MinOpenSeconds);

        Node changes = m_ItemList1, playerChanges = m_ItemList3, playerAvatar = m_BeforeStar;
        m_Building.Visible = !forPlayer;
        m_Dais.Visible = !forPlayer;
        changes.Visible = !forPlayer;
        playerAvatar.Visible = forPlayer;
        playerChanges.Visible = forPlayer;
        m_anim.Play();
    }

    /// <summary>Prevents the remaining rows of the previous announcement from appearing.</summary>
    private void CancelRowTimers()
    {
        _rowTimers.Dispose();
        _rowTimers = Scope.Own(new Scope());
    }

    /// <summary>Shows the rows of a list one after another.</summary>
    private void RevealRows<TRow>(List list, int count, double firstDelay, Action<int, TRow> onAppear) where TRow : Node
    {
        list.ItemCount = count;
        for (int i = 0; i < count; i++)
        {
            int index = i;
            var row = (TRow)list.Item(i)!;
            row.Visible = false;
            App.Current.After(firstDelay + i * RowInterval, () =>
            {
                row.Visible = true;
                onAppear(index, row);
            }, _rowTimers);
        }
    }

    private void ShowEffect(string effect) => FXManager.ShowEffectAtPackage(effect, m_upEff, scale: 2);

    /// <summary>
    /// Returns one action per row, which fills that row. The rows show the new level, the new maximum vigor if it has changed,
    /// the rewards, and the unlocked features.
    /// </summary>
    private static IEnumerable<Action<UI_PlayerLvUp>> GetPlayerRowActions(string? playerName, int beforeLevel, int afterLevel)
    {
        string level = Localize(Texts.LvOfPlayer);
        yield return row =>
        {
            row.ShowChange(title: "", level + beforeLevel, level + afterLevel);
            // The title is the player's name. It has to be plain text, because it could contain markup.
            row.m_Attribute1.PlainText = playerName ?? "";
        };

        if (ConfigDataMgr.Instance.PlayerLevelUpConfigs.Value is not { } levels) yield break;

        int? oldVigor = levels[beforeLevel]?.StaminaTop;
        int? newVigor = levels[afterLevel]?.StaminaTop;
        bool hasVigorChanged = oldVigor != null && newVigor != null && oldVigor != newVigor;
        if (hasVigorChanged)
        {
            int vipBonus = PlayerContext.Instance.vipData.PVEStaminaExtraTop;
            string title = Localize(Texts.VigorLimit) + "<img src='ui://CommonIcon/Icon_000000003' width='30' height='30' />";
            yield return row => row.ShowChange(title, $"{oldVigor + vipBonus}", $"{newVigor + vipBonus}");
        }

        // Like the required experience, the reward for a new level is in the row of the level before it.
        string rewards = DescribeRewards(levels.Values.Where(row => row.Level >= beforeLevel && row.Level < afterLevel));
        if (rewards != "")
            yield return row => row.ShowUnlocked(Localize(Texts.LevelUpGift), rewards);

        PlayerLevelUpConfig[] reached = [.. levels.Values.Where(row => row.Level > beforeLevel && row.Level <= afterLevel)];
        string features = DescribeNewFeatures(reached);
        if (features != "")
            yield return row => row.ShowUnlocked(Localize(Texts.NewFeatures), features);
    }

    /// <summary>Returns the total rewards for completing the levels, as icons with amounts.</summary>
    private static string DescribeRewards(IEnumerable<PlayerLevelUpConfig> levels)
    {
        IEnumerable<string> rewards =
            from level in levels
            from reward in CityUtil.GetIntInt(level.UpAward)
            group reward.m_Value by reward.m_Key into amounts
            select $"<img src='{PathUtil.GetIconURLById(amounts.Key)}' width='30' height='30' /> {amounts.Sum()}";
        return string.Join("   ", rewards);
    }

    /// <summary>Returns the names of the features that the levels unlock, one per line.</summary>
    private static string DescribeNewFeatures(PlayerLevelUpConfig[] levels)
    {
        const string nothing = "0";
        IEnumerable<string> names =
            from level in levels
            where level.UnlockFunction != nothing
            from id in CityUtil.GetInt(level.UnlockFunction)
            where !IsOver(id)
            let feature = ConfigDataMgr.Instance.FunctionUnlockListConfigs.Value?[id]
            where feature != null
            // A name may consist of several texts, which are separated by this character.
            select StringUtil.Concate(feature.Name, ComDef.SpliteChar0);
        return string.Join('\n', names);

        // The event for new players is the only feature that ends.
        static bool IsOver(int id) =>
            id == RookieActivityModel.FunctionId && PlayerContext.Instance.rookieActivityModel.IsOver;
    }
}

public partial class UI_PlayerLvUp
{
    public void ShowChange(string title, string before, string after)
    {
        m_Attribute1.Text = title;
        m_Before.Text = before;
        m_After.Text = after;
        m_DoubleProp.Visible = true;
        m_UnlockedStr.Visible = false;
    }

    public void ShowUnlocked(string title, string names)
    {
        m_Attribute1.Text = title;
        m_UnlockedStr.Text = names;
        m_DoubleProp.Visible = false;
        m_UnlockedStr.Visible = true;
    }
}
