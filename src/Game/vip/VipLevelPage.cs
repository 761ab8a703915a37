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
        if (Config.GetVIPLevelConfigByLevel(level) is not { } row) return;
        bool isTop = level == Player.vipData.m_TopVipLevel;
        m_CurrLevel.Text = $"VIP {level}";
        m_NextLevel.Text = isTop ? Texts.ComingSoon : $"VIP {level + 1}";

        List<Privilege> privileges = Privilege.GetAll(row, isTop ? null : Config.GetVIPLevelConfigByLevel(level + 1));
        m_InfoItemList.SetRowRenderer<UI_VIPInfoItem>((index, line) => line.Show(privileges[index]));
        m_InfoItemList.ItemCount = privileges.Count;

        IntInt state = Player.vipData.m_VIPChestState.GetValueOrDefault(level) ?? new(VIPDataMgr.Locked, VIPDataMgr.Locked);
        ShowPaidChest(level, row, state.m_Key);
        ShowFreeChest(level, row, state.m_Value);
    }

    private void ShowPaidChest(int level, VipPrivilegeConfig row, int state)
    {
        m_LeftLevelInfo.Text = LocalizeWithLevel(Texts.PremiumChestForVip, level);
        ShowChest(row.PayBox, state, m_LeftChest, m_LeftPopup, m_LeftTrueValue);
        bool isShort = PlayerContext.UserBase.Diamond < row.PayBoxPrice;
        m_BtnLeftBuy.Title = $"[color=#{(isShort ? UnaffordableColor : AffordableColor)}]{row.PayBoxPrice}[/color]";
        m_BtnLeftBuy.Visible = state != VIPDataMgr.Claimed;
        UpdateLock(level, m_BtnLeftBuy, state);
        m_BtnLeftBuy.m_Lock.Visible = state == VIPDataMgr.Locked;
        m_BtnLeftBuy.Clicked.Set(() =>
        {
            if (PlayerContext.CheckDiamonds(row.PayBoxPrice)) Player.vipModel.GetBuyChest(level, row.PayBoxPrice);
        });
        UpdateDoneButton(m_BtnLeftFinished, Texts.Bought, state);
    }

    private void ShowFreeChest(int level, VipPrivilegeConfig row, int state)
    {
        m_RightLevelInfo.Text = LocalizeWithLevel(Texts.DailyChestForVip, level);
        ShowChest(row.EverydayBox, state, m_RightChest, m_RightPopup, m_RightTrueValue);
        m_BtnRightBuy.Visible = state != VIPDataMgr.Claimed;
        UpdateLock(level, m_BtnRightBuy, state);
        m_BtnRightBuy.m_Lock.Visible = state == VIPDataMgr.Locked;
        m_BtnRightBuy.Clicked.Set(() => Player.vipModel.GetFreeChest(level));
        if (state == VIPDataMgr.Unlocked) FXManager.ShowEffectAtPackage("fx_UI_VIP_anniu", m_BtnRightBuy.m_graph);
        else FXManager.HideEffectAtPackage(m_BtnRightBuy.m_graph);
        UpdateDoneButton(m_BtnRightFinished, Texts.Claimed, state);
    }

    /// <summary>
    /// Locks a chest's button unless the chest can be opened. Players only get the daily chest of their own level, so those of
    /// lower levels are locked, too.
    /// </summary>
    private static void UpdateLock(int level, Button button, int state) => button.SetLockReason(state == VIPDataMgr.Unlocked ? null : () =>
    {
        int own = Player.vipData.m_VIPLevel;
        TipsUtil.OpenTips(Localize(level > own ? Texts.Needs : Texts.VipOwnChest, $"VIP {Math.Max(level, own)}"));
        if (level > own) VelkUtil.Goto(VipProgress.PointShopJump);
    });

    /// <summary>Shows a chest, and the best item in it.</summary>
    private static void ShowChest(int chestId, int state, UI_ButtonChest chestButton, UI_ButtonPopup bestItem, Text description)
    {
        ItemListConfig? config = Config.GetItemListConfig(chestId);
        chestButton.m_Icon.Url = PathUtil.GetIconURLById(chestId);
        description.Text = config?.Describe ?? "";
        bool isClaimed = state == VIPDataMgr.Claimed;
        if (isClaimed) FXManager.HideEffectAtPackage(chestButton.m_graph);
        else FXManager.ShowEffectAtPackage(GetGlowEffect(config?.Icon), chestButton.m_graph, scale: 1.5f);

        int suggested = Config.GetChestOutputSuggestByItemID(chestId);
        bestItem.Visible = suggested > 0 && !isClaimed;
        bestItem.Icon = PathUtil.GetIconURLById(suggested);
        bestItem.m_IsFragment.Visible = Config.GetItemListConfig(suggested)?.IsFragment == 1;
        Action look = () => UIManager.Instance.Open(ComDef.VipUI, push: false, ("ChestInfo", chestId), ("HasGet", isClaimed));
        chestButton.Clicked.Set(look);
        bestItem.Clicked.Set(look);
    }

    private static void UpdateDoneButton(UI_DisableBtn button, string title, int state)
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
/// <param name="NextValue">The value at the next level; empty if there's none.</param>
/// <param name="IsNew">Whether the next level unlocks it.</param>
internal sealed record Privilege(string Name, string Value, string NextValue, bool IsNew, bool IsChanged)
{
    private const int Percentage = 1, Switch = 2;

    /// <summary>
    /// Returns the privileges of a level. Those that the next level unlocks come first. At the highest level, this includes
    /// privileges that have no effect.
    /// </summary>
    public static List<Privilege> GetAll(VipPrivilegeConfig row, VipPrivilegeConfig? next)
    {
        ILookup<int, int> later = CityUtil.GetIntIntInt(next?.ShowList).ToLookup(entry => entry.m_Key1, entry => entry.m_Value);
        List<Privilege> lines = [];
        foreach (IntIntInt entry in CityUtil.GetIntIntInt(row.ShowList))
        {
            int value = entry.m_Value, then = later[entry.m_Key1].FirstOrDefault(value);
            if (ConfigDataMgr.Instance.GetVIPDescConfigByIndex(entry.m_Key1) is not { } label) continue;
            if (next != null && value == 0 && then == 0) continue;
            lines.Add(new(
                label.Describe, FormatValue(entry.m_Key2, value), next == null ? "" : FormatValue(entry.m_Key2, then),
                IsNew: next != null && value == 0, IsChanged: value != then));
        }
        return [.. lines.OrderBy(line => !line.IsNew)];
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
    internal void Show(Privilege privilege)
    {
        m_New.Visible = m_None.Visible = privilege.IsNew;
        m_Point.Visible = m_Curr.Visible = !privilege.IsNew;
        m_Name.Text = privilege.Name;
        m_Name.Color = Theme.Color(privilege.IsNew ? "cream" : "quiet");
        m_Curr.Text = privilege.Value;
        m_UpGroup.Visible = privilege.IsChanged;
        m_NextNoChange.Visible = !privilege.IsChanged;
        m_NextChange.Text = m_NextNoChange.Text = privilege.NextValue;
    }
}
