namespace VIP;

/// <summary>The page of a VIP level: its privileges compared with the next level's, and its two chests.</summary>
public partial class UI_VIPInfoPanelItem
{
    private const string Short = "E84955", Enough = "FFFFFF";

    private static PlayerContext Player => PlayerContext.Instance;
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    protected override void OnBuilt() => m_InfoItemList.Appeared.Add(() => m_InfoItemList.ScrollToTop());

    public void Show(int level)
    {
        if (Config.GetVIPLevelConfigByLevel(level) is not { } row) return;
        bool isTop = level == Player.vipData.m_TopVipLevel;
        m_CurrLevel.Text = $"VIP {level}";
        m_NextLevel.Text = isTop ? Texts.ComingSoon : $"VIP {level + 1}";

        List<Privilege> privileges = Privilege.Of(row, isTop ? null : Config.GetVIPLevelConfigByLevel(level + 1));
        m_InfoItemList.SetRowRenderer<UI_VIPInfoItem>((index, line) => line.Show(privileges[index]));
        m_InfoItemList.ItemCount = privileges.Count;

        IntInt state = Player.vipData.m_VIPChestState.GetValueOrDefault(level) ?? new(VIPDataMgr.Locked, VIPDataMgr.Locked);
        ShowPaidChest(level, row, state.m_Key);
        ShowFreeChest(level, row, state.m_Value);
    }

    private void ShowPaidChest(int level, VipPrivilegeConfig row, int state)
    {
        m_LeftLevelInfo.Text = OfLevel(Texts.PremiumChestForVip, level);
        ShowChest(row.PayBox, state, m_LeftChest, m_LeftPopup, m_LeftTrueValue);
        bool isShort = PlayerContext.UserBase.Diamond < row.PayBoxPrice;
        m_BtnLeftBuy.Title = $"[color=#{(isShort ? Short : Enough)}]{row.PayBoxPrice}[/color]";
        m_BtnLeftBuy.Visible = state != VIPDataMgr.Claimed;
        LockUntil(level, m_BtnLeftBuy, state);
        m_BtnLeftBuy.m_Lock.Visible = state == VIPDataMgr.Locked;
        m_BtnLeftBuy.Clicked.Set(() =>
        {
            if (PlayerContext.CheckDiamonds(row.PayBoxPrice)) Player.vipModel.GetBuyChest(level, row.PayBoxPrice);
        });
        ShowDone(m_BtnLeftFinished, Texts.Bought, state);
    }

    private void ShowFreeChest(int level, VipPrivilegeConfig row, int state)
    {
        m_RightLevelInfo.Text = OfLevel(Texts.DailyChestForVip, level);
        ShowChest(row.EverydayBox, state, m_RightChest, m_RightPopup, m_RightTrueValue);
        m_BtnRightBuy.Visible = state != VIPDataMgr.Claimed;
        LockUntil(level, m_BtnRightBuy, state);
        m_BtnRightBuy.m_Lock.Visible = state == VIPDataMgr.Locked;
        m_BtnRightBuy.Clicked.Set(() => Player.vipModel.GetFreeChest(level));
        if (state == VIPDataMgr.Open) FXManager.ShowEffectAtPackage("fx_UI_VIP_anniu", m_BtnRightBuy.m_graph);
        else FXManager.HideEffectAtPackage(m_BtnRightBuy.m_graph);
        ShowDone(m_BtnRightFinished, Texts.Claimed, state);
    }

    /// <summary>
    /// Locks a chest's button unless the chest can be opened. Players only get the daily chest of their own level, so those of
    /// lower levels are locked, too.
    /// </summary>
    private static void LockUntil(int level, Button open, int state) => open.SetLockReason(state == VIPDataMgr.Open ? null : () =>
    {
        int own = Player.vipData.m_VIPLevel;
        TipsUtil.OpenTips(Localize(level > own ? Texts.Needs : Texts.VipOwnChest, $"VIP {Math.Max(level, own)}"));
        if (level > own) VelkUtil.Goto(VipProgress.PointShopJump);
    });

    /// <summary>Shows a chest, and the best item in it.</summary>
    private static void ShowChest(int item, int state, UI_ButtonChest chest, UI_ButtonPopup best, Text describe)
    {
        ItemListConfig? config = Config.GetItemListConfig(item);
        chest.m_Icon.Url = PathUtil.GetIconURLById(item);
        describe.Text = config?.Describe ?? "";
        bool isClaimed = state == VIPDataMgr.Claimed;
        if (isClaimed) FXManager.HideEffectAtPackage(chest.m_graph);
        else FXManager.ShowEffectAtPackage(LightOf(config?.Icon), chest.m_graph, scale: 1.5f);

        int suggested = Config.GetChestOutputSuggestByItemID(item);
        best.Visible = suggested > 0 && !isClaimed;
        best.Icon = PathUtil.GetIconURLById(suggested);
        best.m_IsFragment.Visible = Config.GetItemListConfig(suggested)?.IsFragment == 1;
        Action look = () => UIManager.Instance.Open(ComDef.VipUI, push: false, ("ChestInfo", item), ("HasGet", isClaimed));
        chest.Clicked.Set(look);
        best.Clicked.Set(look);
    }

    private static void ShowDone(UI_DisableBtn done, string title, int state)
    {
        done.Visible = state == VIPDataMgr.Claimed;
        done.Enabled = false;
        done.Title = title;
    }

    private static string LightOf(string? chest) => chest switch
    {
        "chest-gold" => "fx_UI_BoxGlow03",
        "chest-silver" => "fx_UI_BoxGlow04",
        "chest-dragon" => "fx_UI_BoxGlow05",
        _ => "fx_UI_BoxGlow01",
    };

    private static string OfLevel(string key, int level) => Localize(key, $"[color=#e7c13f]{level}[/color]");
}

/// <summary>A privilege of a VIP level, compared with the next level.</summary>
/// <param name="Next">The value at the next level; empty if there's none.</param>
/// <param name="IsNew">Whether the next level unlocks it.</param>
internal sealed record Privilege(string Name, string Value, string Next, bool IsNew, bool Changes)
{
    private const int Rate = 1, Switch = 2;

    /// <summary>
    /// Returns the privileges of a level. Those that the next level unlocks come first. At the highest level, this includes
    /// privileges that have no effect.
    /// </summary>
    public static List<Privilege> Of(VipPrivilegeConfig row, VipPrivilegeConfig? next)
    {
        ILookup<int, int> later = CityUtil.GetIntIntInt(next?.ShowList).ToLookup(entry => entry.m_Key1, entry => entry.m_Value);
        List<Privilege> lines = [];
        foreach (IntIntInt entry in CityUtil.GetIntIntInt(row.ShowList))
        {
            int value = entry.m_Value, then = later[entry.m_Key1].FirstOrDefault(value);
            if (ConfigDataMgr.Instance.GetVIPDescConfigByIndex(entry.m_Key1) is not { } label) continue;
            if (next != null && value == 0 && then == 0) continue;
            lines.Add(new(
                label.Describe, Shown(entry.m_Key2, value), next == null ? "" : Shown(entry.m_Key2, then),
                IsNew: next != null && value == 0, Changes: value != then));
        }
        return [.. lines.OrderBy(line => !line.IsNew)];
    }

    private static string Shown(int kind, int value) => kind switch
    {
        Rate => $"{value / 100.0:0.##}%",
        Switch => value != 0 ? Texts.Yes : Texts.No,
        _ => $"{value}",
    };
}

public partial class UI_VIPInfoItem
{
    internal void Show(Privilege line)
    {
        m_New.Visible = m_None.Visible = line.IsNew;
        m_Point.Visible = m_Curr.Visible = !line.IsNew;
        m_Name.Text = line.Name;
        m_Name.Color = Theme.Color(line.IsNew ? "cream" : "quiet");
        m_Curr.Text = line.Value;
        m_UpGroup.Visible = line.Changes;
        m_NextNoChange.Visible = !line.Changes;
        m_NextChange.Text = m_NextNoChange.Text = line.Next;
    }
}
