using Common;

namespace UIPrefab;

/// <summary>The list of pools, below the banners of the featured heroes.</summary>
public partial class UI_LuckyView
{
    private const double SecondsPerBanner = 5;

    private Pager? _pager;

    /// <summary>Called with the pool that the player taps.</summary>
    internal Action<LuckyData> OnPoolSelected { get; set; } = _ => { };

    /// <summary>Whether the pools are listed, so that the tutorial can point at one.</summary>
    public bool IsLuckyItemReady => m_LuckyItemList.ItemCount > 0;

    protected override void OnBuilt()
    {
        m_myListComponent.SetRowRenderer<UI_LuckyBannerItem>((index, row) => row.Show(Banners[index]));
        m_LuckyItemList.SetRowRenderer<UI_LuckyItem>((index, row) =>
        {
            LuckyData pool = Pools[index];
            row.Show(pool);
            row.Clicked.Set(() => OnPoolSelected(pool));
        });
        _pager = new(m_myListComponent) { OnPageChanged = (_, page) => m_toggleListComponent.SelectedIndex = page };
        _pager.TurnAutomatically(SecondsPerBanner, Scope);
    }

    /// <summary>The pools in a fixed order, because the tutorial refers to them by position.</summary>
    private static List<LuckyData> Pools => [.. PlayerContext.Instance.luckyModel.datas.OrderBy(pool => pool.type)];

    private static List<DynamicLuckyDrawOutputConfig> Banners => PlayerContext.Instance.luckyModel.lucktBanners;

    /// <summary>Shows the view, starting with the first banner.</summary>
    public void Open()
    {
        Visible = true;
        Refresh();
        _pager!.SetPagePos(0);
    }

    public void Refresh()
    {
        m_LuckyItemList.ItemCount = Pools.Count;
        int banners = Banners.Count;
        bool areNew = banners != m_myListComponent.ItemCount;
        m_myListComponent.ItemCount = banners;
        m_toggleListComponent.ItemCount = banners > 1 ? banners : 0;
        if (areNew) _pager!.SetPagePos(0);
    }

    /// <summary>Updates the countdowns. Called once a second.</summary>
    public void Tick()
    {
        foreach (UI_LuckyItem pool in m_LuckyItemList.Children.Cast<UI_LuckyItem>()) pool.ShowTime();
    }
}

public partial class UI_LuckyItem
{
    private LuckyData? _pool;

    public void Show(LuckyData pool)
    {
        _pool = pool;
        LuckyDrawConfig row = pool.configData;
        m_Bg.Icon = PathUtil.GetCommonIconURL(row.Banner);
        FXManager.ShowEffectAtPackage(row.BannerEffect, m_Effect, scale: 1.6f);
        m_PoolName.Text = row.Name;
        m_ElementIcon.Icon = ElementLook.GetIcon(row.Element);
        // The text can contain the name of an icon in braces.
        string[] words = Localize(row.Describe).Split('{', '}');
        m_DescBefore.Text = words[0];
        m_SSRIcon.Visible = words.Length > 1;
        if (words.Length > 1) m_SSRIcon.Icon = PathUtil.GetCommonIconURL(words[1]);
        m_DescAfter.Text = words.ElementAtOrDefault(2) ?? "";
        ShowTime();
    }

    public void ShowTime()
    {
        if (_pool == null) return;
        int free = _pool.GetFreeTimes();
        m_RedDot.Visible = free > 0;
        m_Text.Text = $"{free}";
        bool isWeekly = _pool.type == LuckyPool.Weekly;
        int rest = isWeekly ? _pool.specialCardCd : _pool.free_cd;
        m_Free.Visible = _pool.IsFree;
        m_FreeBg.Visible = rest > 0;
        m_TimeText.Text = Localize(isWeekly ? Texts.EndsIn : Texts.FreeDrawIn) + " " + Duration.Short(rest);
    }
}

public partial class UI_ClockPointer
{
    protected override void OnBuilt() => App.Current.Every(1, () => m_Pointer.Rotation += 90, Scope);
}

public partial class UI_LuckyBannerItem
{
    private const string ShowHeroCommand = "1";

    public void Show(DynamicLuckyDrawOutputConfig banner)
    {
        int role = banner.ClickFeedback.Split(';') is [ShowHeroCommand, var id] && int.TryParse(id, out int hero) ? hero : 0;
        m_Bg.Icon = PathUtil.GetCommonIconURL(banner.Banner);
        m_Hero.Url = PathUtil.GetIconURLById(role);
        m_HeroName.Text = ConfigDataMgr.Instance.GetItemNameByID(role) ?? "";
        Clicked.Set(() =>
        {
            string praise = Localize(Texts.FeaturedHint);
            if (PlayerContext.Instance.m_DevelopData.GetHero4RoleId(role, out HeroDevelopData? owned))
                CardTips.UI_CardTipsPanel.Open(owned, praise, null);
            else if (role > 0)
                CardTips.UI_CardTipsPanel.Open(role, EMCardType.hero, praise);
        });
    }
}
