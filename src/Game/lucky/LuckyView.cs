using Common;

namespace UIPrefab;

/// <summary>The first page of the lucky draw: banners of featured heroes, and the pools that players can draw from.</summary>
public partial class UI_LuckyView
{
    private const double SecondsPerBanner = 5;

    private Pager? _pager;

    /// <summary>Called with the pool that the player taps.</summary>
    internal Action<LuckyData> OnPoolSelected { get; set; } = _ => { };

    /// <summary>Whether the list contains pools, so that the tutorial can point at one.</summary>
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

    /// <summary>Shows the list of pools and the first banner.</summary>
    public void Open()
    {
        Visible = true;
        Refresh();
        _pager!.SetPagePos(index: 0);
    }

    public void Refresh()
    {
        // Setting the number of rows updates all of them, even if the number stays the same.
        m_LuckyItemList.ItemCount = Pools.Count;

        int bannerCount = Banners.Count;
        bool hasChanged = bannerCount != m_myListComponent.ItemCount;
        m_myListComponent.ItemCount = bannerCount;

        // Show a dot for each banner, unless there's only one banner.
        List dots = m_toggleListComponent;
        dots.ItemCount = bannerCount > 1 ? bannerCount : 0;
        if (hasChanged) _pager!.SetPagePos(index: 0);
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
        LuckyDrawConfig config = pool.configData;
        m_Bg.Icon = PathUtil.GetCommonIconURL(config.Banner);
        FXManager.ShowEffectAtPackage(config.BannerEffect, m_Effect, scale: 1.6f);
        m_PoolName.Text = config.Name;

        // Most pools contain all elements.
        bool hasSingleElement = config.Element > 0;
        m_ElementIcon.Visible = hasSingleElement;
        if (hasSingleElement) m_ElementIcon.Icon = ElementLook.GetIcon(config.Element);

        ShowDescription(Localize(config.Describe));
        ShowTime();
    }

    /// <summary>Shows the description of a pool. The text can contain an icon, such as "4_l" in "Heroes up to {4_l}".</summary>
    private void ShowDescription(string text)
    {
        string[] parts = text.Split('{', '}');
        bool hasIcon = parts.Length > 1;
        m_DescBefore.Text = parts[0];
        m_SSRIcon.Visible = hasIcon;
        if (hasIcon)
            m_SSRIcon.Icon = PathUtil.GetCommonIconURL(parts[1]);
        m_DescAfter.Text = parts.ElementAtOrDefault(2) ?? "";
    }

    public void ShowTime()
    {
        if (_pool == null) return;

        int freeDraws = _pool.GetFreeTimes();
        m_RedDot.Visible = freeDraws > 0;
        m_Text.Text = $"{freeDraws}";
        m_Free.Visible = _pool.IsFree;

        bool isWeekly = _pool.type == LuckyPool.Weekly;
        int secondsLeft = isWeekly ? _pool.specialCardCd : _pool.free_cd;
        string label = Localize(isWeekly ? Texts.EndsIn : Texts.FreeDrawIn);
        m_FreeBg.Visible = secondsLeft > 0;
        m_TimeText.Text = label + " " + Duration.Short(secondsLeft);
    }
}

public partial class UI_ClockPointer
{
    protected override void OnBuilt() => App.Current.Every(seconds: 1, () => m_Pointer.Rotation += 90, Scope);
}

public partial class UI_LuckyBannerItem
{
    /// <summary>
    /// The first part of links that open a hero's card. For example, "1;25" opens the card of the hero with the ID 25.
    /// </summary>
    private const string ShowHeroCommand = "1";

    public void Show(DynamicLuckyDrawOutputConfig banner)
    {
        int heroId = GetHeroId(banner);
        m_Bg.Icon = PathUtil.GetCommonIconURL(banner.Banner);
        m_Hero.Url = PathUtil.GetIconURLById(heroId);
        m_HeroName.Text = ConfigDataMgr.Instance.GetItemNameByID(heroId) ?? "";
        Clicked.Set(() => OpenCard(heroId));
    }

    /// <summary>Returns the ID of the hero whose card a banner opens, or 0 if the banner opens something else.</summary>
    private static int GetHeroId(DynamicLuckyDrawOutputConfig banner)
    {
        string[] link = banner.ClickFeedback.Split(';');
        if (link is [ShowHeroCommand, var id] && int.TryParse(id, out int heroId)) return heroId;
        return 0;
    }

    private static void OpenCard(int heroId)
    {
        string hint = Localize(Texts.FeaturedHint);
        if (PlayerContext.Instance.m_DevelopData.GetHero4RoleId(heroId, out HeroDevelopData? ownedHero))
            CardTips.UI_CardTipsPanel.Open(ownedHero, hint, null);
        else if (heroId > 0)
            CardTips.UI_CardTipsPanel.Open(heroId, EMCardType.hero, hint);
    }
}
