namespace VIP;

/// <summary>The page of a VIP level: its privileges compared with the next level's, and its two chests.</summary>
public partial class UI_VIPInfoPanelItem
{
    private const string UnaffordableColor = "E84955", AffordableColor = "FFFFFF";

    private static PlayerContext Player => PlayerContext.Instance;
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    protected override void OnBuilt() => m_InfoItemList.Appeared.Add(() => m_InfoItemList.ScrollToTop());

    public void Show(int level)
    {
        VipPrivilegeConfig? config = Config.GetVIPLevelConfigByLevel(level);
        if (config == null) return;

        bool isTopLevel = level == Player.vipData.m_TopVipLevel;
        m_CurrLevel.Text = $"VIP {level}";
        m_NextLevel.Text = isTopLevel ? Texts.ComingSoon : $"VIP {level + 1}";

        VipPrivilegeConfig? nextConfig = isTopLevel ? null : Config.GetVIPLevelConfigByLevel(level + 1);
        List<Privilege> privileges = Privilege.GetAll(config, nextConfig);
        m_InfoItemList.SetRowRenderer<UI_VIPInfoItem>((index, line) => line.Show(privileges[index]));
        m_InfoItemList.ItemCount = privileges.Count;

        IntInt? chestStates = Player.vipData.m_VIPChestState.GetValueOrDefault(level);
        int paidChestState = chestStates?.m_Key ?? VIPDataMgr.Locked;
        int freeChestState = chestStates?.m_Value ?? VIPDataMgr.Locked;
        ShowPaidChest(level, config, paidChestState);
        ShowFreeChest(level, config, freeChestState);
    }

    private void ShowPaidChest(int level, VipPrivilegeConfig config, int state)
    {
        m_LeftLevelInfo.Text = LocalizeWithLevel(Texts.PremiumChestForVip, level);
        ShowChest(config.PayBox, state, m_LeftChest, m_LeftPopup, m_LeftTrueValue);

        int price = config.PayBoxPrice;
        bool isAffordable = PlayerContext.UserBase.Diamond >= price;
        string priceColor = isAffordable ? AffordableColor : UnaffordableColor;
        m_BtnLeftBuy.Title = $"[color=#{priceColor}]{price}[/color]";
        m_BtnLeftBuy.Visible = state != VIPDataMgr.Claimed;
        m_BtnLeftBuy.m_Lock.Visible = state == VIPDataMgr.Locked;
        m_BtnLeftBuy.Clicked.Set(() =>
        {
            if (PlayerContext.CheckDiamonds(price)) Player.vipModel.GetBuyChest(level, price);
        });
        UpdateLock(level, m_BtnLeftBuy, state);
        UpdateFinishedButton(m_BtnLeftFinished, Texts.Bought, state);
    }

    private void ShowFreeChest(int level, VipPrivilegeConfig config, int state)
    {
        m_RightLevelInfo.Text = LocalizeWithLevel(Texts.DailyChestForVip, level);
        ShowChest(config.EverydayBox, state, m_RightChest, m_RightPopup, m_RightTrueValue);

        m_BtnRightBuy.Visible = state != VIPDataMgr.Claimed;
        m_BtnRightBuy.m_Lock.Visible = state == VIPDataMgr.Locked;
        m_BtnRightBuy.Clicked.Set(() => Player.vipModel.GetFreeChest(level));
        if (state == VIPDataMgr.Unlocked)
            FXManager.ShowEffectAtPackage("fx_UI_VIP_anniu", m_BtnRightBuy.m_graph);
        else
            FXManager.HideEffectAtPackage(m_BtnRightBuy.m_graph);
        UpdateLock(level, m_BtnRightBuy, state);
        UpdateFinishedButton(m_BtnRightFinished, Texts.Claimed, state);
    }

    /// <summary>
    /// Locks a chest's button unless the player can open the chest. The daily chests of lower levels are locked, too, because
    /// players only get the daily chest of their own level.
    /// </summary>
    private static void UpdateLock(int level, Button button, int state)
    {
        button.SetLockReason(state == VIPDataMgr.Unlocked ? null : ExplainLock);

        void ExplainLock()
        {
            int playerLevel = Player.vipData.m_VIPLevel;
            if (level > playerLevel)
            {
                TipsUtil.OpenTips(Localize(Texts.Needs, $"VIP {level}"));
                VelkUtil.Goto(VipProgress.PointShopJump);
            }
            else
            {
                TipsUtil.OpenTips(Localize(Texts.VipOwnChest, $"VIP {playerLevel}"));
            }
        }
    }

    /// <summary>Shows a chest and the best item in it.</summary>
    private static void ShowChest(int chestId, int state, UI_ButtonChest chestButton, UI_ButtonPopup bestItem, Text description)
    {
        ItemListConfig? config = Config.GetItemListConfig(chestId);
        chestButton.m_Icon.Url = PathUtil.GetIconURLById(chestId);
        description.Text = config?.Describe ?? "";

        bool isClaimed = state == VIPDataMgr.Claimed;
        if (isClaimed)
            FXManager.HideEffectAtPackage(chestButton.m_graph);
        else
            FXManager.ShowEffectAtPackage(GetGlowEffect(config?.Icon), chestButton.m_graph, scale: 1.5f);

        int bestItemId = Config.GetChestOutputSuggestByItemID(chestId);
        ItemListConfig? bestItemConfig = Config.GetItemListConfig(bestItemId);
        bestItem.Visible = bestItemId > 0 && !isClaimed;
        bestItem.Icon = PathUtil.GetIconURLById(bestItemId);
        bestItem.m_IsFragment.Visible = bestItemConfig?.IsFragment == 1;

        chestButton.Clicked.Set(OpenChestContents);
        bestItem.Clicked.Set(OpenChestContents);

        void OpenChestContents() =>
            UIManager.Instance.Open(ComDef.VipUI, push: false, ("ChestInfo", chestId), ("HasGet", isClaimed));
    }

    private static void UpdateFinishedButton(UI_DisableBtn button, string title, int state)
    {
        button.Visible = state == VIPDataMgr.Claimed;
        button.Enabled = false;
        button.Title = title;
    }

    private static string GetGlowEffect(string? chestIcon) => chestIcon switch
    {
        "chest-gold" => "fx_UI_BoxGlow03",
        "chest-silver" => "fx_UI_BoxGlow04",
        "chest-dragon" => "fx_UI_BoxGlow05",
        _ => "fx_UI_BoxGlow01",
    };

    private static string LocalizeWithLevel(string key, int level) => Localize(key, $"[color=#e7c13f]{level}[/color]");
}

/// <summary>A privilege of a VIP level, compared with the next level.</summary>
/// <param name="NextValue">The value at the next level; empty if there's no next level.</param>
/// <param name="IsNew">Whether the next level unlocks the privilege.</param>
internal sealed record Privilege(string Name, string Value, string NextValue, bool IsNew, bool IsChanged)
{
    /// <summary>Kinds of values that aren't shown as plain numbers.</summary>
    private const int Percentage = 1, Switch = 2;

    /// <summary>
    /// Returns the privileges of a level, starting with those that the next level unlocks. Privileges without an effect are only
    /// listed at the highest level.
    /// </summary>
    public static List<Privilege> GetAll(VipPrivilegeConfig config, VipPrivilegeConfig? nextConfig)
    {
        List<IntIntInt> nextEntries = CityUtil.GetIntIntInt(nextConfig?.ShowList);
        List<Privilege> privileges = [];
        foreach (IntIntInt entry in CityUtil.GetIntIntInt(config.ShowList))
        {
            int id = entry.m_Key1;
            int kind = entry.m_Key2;
            int value = entry.m_Value;
            string? name = ConfigDataMgr.Instance.GetVIPDescConfigByIndex(id)?.Describe;
            if (name == null) continue;

            string shownValue = FormatValue(kind, value);
            if (nextConfig == null)
            {
                // At the highest level, there's nothing to compare the value with.
                privileges.Add(new Privilege(name, shownValue, NextValue: "", IsNew: false, IsChanged: false));
                continue;
            }

            int nextValue = nextEntries.Find(next => next.m_Key1 == id)?.m_Value ?? value;
            bool hasEffect = value != 0 || nextValue != 0;
            if (!hasEffect) continue;

            string shownNextValue = FormatValue(kind, nextValue);
            privileges.Add(new Privilege(name, shownValue, shownNextValue, IsNew: value == 0, IsChanged: value != nextValue));
        }
        return [.. privileges.OrderByDescending(privilege => privilege.IsNew)];
    }

    private static string FormatValue(int kind, int value) => kind switch
    {
        Percentage => $"{value / 100.0:0.##}%",
        Switch => value != 0 ? Texts.Yes : Texts.No,
        _ => $"{value}",
    };
}

public partial class UI_VIPInfoItem
{
    /// <summary>Shows the current value of a privilege, and the next level's value. An arrow marks values that change.</summary>
    internal void Show(Privilege privilege)
    {
        bool isNew = privilege.IsNew;
        m_Name.Text = privilege.Name;
        m_Name.Color = Theme.Color(isNew ? "cream" : "quiet");
        m_New.Visible = isNew;
        m_Point.Visible = !isNew;

        // New privileges have a dash instead of a current value.
        m_None.Visible = isNew;
        m_Curr.Visible = !isNew;
        m_Curr.Text = privilege.Value;

        m_UpGroup.Visible = privilege.IsChanged;
        m_NextChange.Text = privilege.NextValue;
        m_NextNoChange.Visible = !privilege.IsChanged;
        m_NextNoChange.Text = privilege.NextValue;
    }
}
