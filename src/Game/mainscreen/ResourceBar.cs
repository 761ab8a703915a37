using Common;
using static Common.CURRENCY_TYPE;

namespace MainUI;

public partial class UI_ResourceLab
{
    private const int ItemCard = 1001, SoldierCard = 1002, HeroCard = 1003, SweepTicket = 1007, InheritCard = 1009;
    private const float RightEdge = 734;

    /// <summary>A resource in the right part of the resource bar.</summary>
    /// <param name="Item">ID of the resource's item; 0 for the daily mission score.</param>
    /// <param name="GetAmount">Returns the amount as text.</param>
    /// <param name="GetColumn">Reads this resource's column in a screen's table row: 1 if the screen shows the resource.</param>
    /// <param name="Icon">The icon; null for the item's own icon.</param>
    private sealed record Resource(
        int Item, Func<string> GetAmount, Func<ResourceLabListConfig, int> GetColumn, string? Icon = null);

    private static readonly Resource[] Resources =
    [
        new((int)CURRENCY_TYPE_VIGOR, () => Player.GetVigorText(Regeneration.Vigor), row => row.Energy),
        new((int)CURRENCY_TYPE_TITANS_VIGOR, () => Player.GetVigorText(Regeneration.TitanVigor), row => row.AllianceTicket),
        new((int)CURRENCY_TYPE_UNION_MONEY, () => CityUtil.GetFixedResourcesNum(User.AllianceCoin), row => row.AllianceCoin),
        new((int)CURRENCY_TYPE_ARENA_TICKET, () => Player.GetVigorText(Regeneration.ArenaTickets), row => row.ArenaPoint),
        new((int)CURRENCY_TYPE_PVP_MONEY, () => CityUtil.GetFixedResourcesNum(User.ArenaCoin), row => row.ArenaCoin),
        new(0, () => CityUtil.GetFixedResourcesNum(Player.MainScreenContent.MissionScore()), row => row.PointCoin, "icon-star"),
        new((int)CURRENCY_TYPE_MONEY, () => CityUtil.GetFixedResourcesNum(User.Coin), row => row.Gold),
        new((int)CURRENCY_TYPE_DIAMOND, () => CityUtil.GetFixedResourcesNum(User.Diamond), row => row.Diamond),
    ];

    private UI_ResItemBtn1[] _storedResources = [];

    private static PlayerContext Player => PlayerContext.Instance;
    private static UserBase User => PlayerContext.UserBase;

    /// <summary>Shows the current amounts of all resources, without counting up or down to them.</summary>
    public void OnStartUpdateView() => UpdateResources(isAnimated: false);

    /// <summary>Shows the resources that the current screen needs, and hides the others.</summary>
    public void UpdateResModeByCfg(ResourceLabListConfig row)
    {
        m_MainUIRes.m_resBtn0.Visible = row.Food == 1;
        m_MainUIRes.m_resBtn1.Visible = row.Ore == 1;
        m_MainUIRes.m_resBtn2.Visible = row.Populace == 1;
        m_TicketRes.m_TicketBtn0.Visible = row.ItemCard == 1;
        m_TicketRes.m_TicketBtn1.Visible = row.SoldierCard == 1;
        m_TicketRes.m_TicketBtn2.Visible = row.HeroCard == 1;
        m_Ticket.Visible = row.SwipTicket == 1;
        m_DevelopRes.Visible = row is { InheritCard: 1, RinseCoin: 1 };

        for (int i = 0; i < Resources.Length; i++) m_ResList.ChildAt(i).Visible = Resources[i].GetColumn(row) == 1;
        // Keep the list at the right edge, although its width depends on the number of visible resources.
        m_ResList.ResizeToFit();
        m_ResList.X = RightEdge - m_ResList.Width;
    }

    protected override void OnBuilt()
    {
        SetUpStoredResource(m_MainUIRes.m_resBtn0, CURRENCY_TYPE_FOOD);
        SetUpStoredResource(m_MainUIRes.m_resBtn1, CURRENCY_TYPE_ORE);
        SetUpStoredResource(m_MainUIRes.m_resBtn2, CURRENCY_TYPE_POPULACE);
        _storedResources = [m_MainUIRes.m_resBtn0, m_MainUIRes.m_resBtn1, m_MainUIRes.m_resBtn2];

        m_ResList.CollapsesInvisible = true;
        m_ResList.ItemCount = Resources.Length;
        for (int i = 0; i < Resources.Length; i++)
            SetUpResource((UI_Diamond)m_ResList.ChildAt(i), Resources[i].Item, Resources[i].Icon);
        SetUpResource(m_Ticket, SweepTicket);

        OpenTooltipOnClick(m_TicketRes.m_TicketBtn0, ItemCard);
        OpenTooltipOnClick(m_TicketRes.m_TicketBtn1, SoldierCard);
        OpenTooltipOnClick(m_TicketRes.m_TicketBtn2, HeroCard);
        OpenTooltipOnClick(m_DevelopRes.m_Btn0, InheritCard);
        OpenTooltipOnClick(m_DevelopRes.m_Btn1, (int)CURRENCY_TYPE_RINSE_POINTS);
        m_DevelopRes.m_Btn0.Icon = PathUtil.GetIconURLById(InheritCard);
        m_DevelopRes.m_Btn1.Icon = PathUtil.GetIconURLById((int)CURRENCY_TYPE_RINSE_POINTS);
    }

    private static void SetUpStoredResource(UI_ResItemBtn1 button, CURRENCY_TYPE kind)
    {
        button.Kind = kind;
        OpenTooltipOnClick(button, (int)kind, getNumber: () => GetAmountAndCapacity(kind));
    }

    private static void SetUpResource(UI_Diamond control, int item, string? icon = null)
    {
        control.m_Diamond.Url = icon ?? PathUtil.GetIconURLById(item);
        control.m_Add.Visible = false;

        Regeneration? regeneration = Regeneration.All.FirstOrDefault(kind => (int)kind.Currency == item);
        Func<string>? getNextPoint = regeneration == null ? null : () => Player.GetRegenerationText(regeneration);
        OpenTooltipOnClick(control.m_DiamondBtn, item, getNextPoint, anchor: control);
    }

    /// <summary>Makes a button open a tooltip about an item.</summary>
    /// <param name="getNumber">Returns an additional line with numbers.</param>
    /// <param name="anchor">Where the tooltip appears; null for the button itself.</param>
    private static void OpenTooltipOnClick(Button button, int item, Func<string>? getNumber = null, Node? anchor = null)
    {
        // The daily mission score isn't an item and has its own texts. The keys of all other texts begin with the item's ID,
        // written with nine digits.
        bool isMissionScore = item == 0;
        string name = isMissionScore ? Texts.MissionScoreName : $"{item:D9}ItemName";
        string text = isMissionScore ? Texts.MissionScoreText : $"{item:D9}ItemDescribe";
        button.Clicked.Set(() =>
        {
            string number = getNumber?.Invoke() ?? "";
            TipsUtil.OpenStringTips(name, text, number, fromPackage: true, bdownward: true, anchor ?? button);
        });
    }

    /// <summary>Returns the amount of a resource and the city's storage capacity, in red if the storage is full.</summary>
    private static string GetAmountAndCapacity(CURRENCY_TYPE kind)
    {
        long amount = Player.GetCurrencyNumById(kind);
        long limit = Player.cityData.m_WarehouseData?.GetTotalLimitByType(kind) ?? 0;
        string text = $"{CityUtil.GetFixedResourcesNum(amount)}/{CityUtil.GetFixedResourcesNum(limit)}";
        return amount < limit ? text : StringUtil.ColorPackageText("FF0000", text);
    }

    /// <summary>Shows the current amounts.</summary>
    /// <param name="isAnimated">Whether food and ore count up or down to their new amounts.</param>
    public void UpdateResources(bool isAnimated)
    {
        for (int i = 0; i < Resources.Length; i++)
            ((UI_Diamond)m_ResList.ChildAt(i)).m_Number3.Text = Resources[i].GetAmount();

        int rerollPoints = Player.GetCurrencyNumById(CURRENCY_TYPE_RINSE_POINTS);
        m_DevelopRes.m_Btn0.m_Number1.Text = $"{Player.GetItemNumByConfigID(InheritCard)}";
        m_DevelopRes.m_Btn1.m_Number1.Text = CityUtil.GetFixedResourcesNum(rerollPoints);
        m_TicketRes.m_TicketBtn0.m_Number1.Text = CityUtil.GetFixedResourcesNum(User.ItemluckyCard);
        m_TicketRes.m_TicketBtn1.m_Number1.Text = CityUtil.GetFixedResourcesNum(User.SoldierLuckyCard);
        m_TicketRes.m_TicketBtn2.m_Number1.Text = CityUtil.GetFixedResourcesNum(User.HeroLuckyCard);
        m_Ticket.m_Number3.Text = $"{Player.BackPackData.GetBackPackItemsCountByConfigId(SweepTicket)}";

        if (Player.cityData.m_WarehouseData is not { } warehouse) return;

        foreach (UI_ResItemBtn1 resource in _storedResources)
        {
            int amount = Player.GetCurrencyNumById(resource.Kind);
            bool canCount = resource.Kind != CURRENCY_TYPE_POPULACE;
            resource.Show(amount, warehouse.GetTotalLimitByType(resource.Kind), isAnimated && canCount);
        }
    }
}

public partial class UI_ResItemBtn1
{
    private const double CountingSeconds = 1.5;
    private const float CountingScale = 1.08f;

    private Tween? _counting;
    private long _shownAmount, _targetAmount, _limit;

    public CURRENCY_TYPE Kind { get; set; }

    /// <summary>Shows an amount and how full the storage is.</summary>
    /// <param name="isAnimated">Whether to count up or down from the number that's currently visible.</param>
    public void Show(long amount, long limit, bool isAnimated)
    {
        _limit = limit;
        bool isAlreadyCounting = amount == _targetAmount && _shownAmount != amount;
        if (isAnimated && isAlreadyCounting) return;

        _targetAmount = amount;
        _counting?.Dispose();
        bool mustCount = isAnimated && _shownAmount != amount;
        SetCounting(mustCount);
        if (mustCount)
            CountTo(amount);
        else
            ShowAmount(amount);
    }

    private void CountTo(long amount)
    {
        long start = _shownAmount;
        _counting = Tween.Run(CountingSeconds, ShowProgress).OwnedBy(Scope).OnComplete(() => SetCounting(false));

        void ShowProgress(float progress) => ShowAmount(start + (long)((amount - start) * (double)progress));
    }

    protected override void OnBuilt() => m_cScale.Changed.Add(UpdateScale);

    private void UpdateScale()
    {
        float scale = m_cScale.SelectedPage == "counting" ? CountingScale : 1;
        this.ScaleTo(scale, seconds: 0.12);
    }

    private void SetCounting(bool isCounting)
    {
        string page = isCounting ? "counting" : "idle";
        m_ValueBar.m_c2.SelectedPage = page;
        m_cScale.SelectedPage = page;
    }

    private void ShowAmount(long amount)
    {
        _shownAmount = amount;
        bool isFull = _limit > 0 && amount >= _limit;
        m_ValueBar.m_Number1.Text = CityUtil.GetFixedResourcesNum(amount);
        m_ValueBar.Value = _limit > 0 ? Math.Clamp(amount * 100.0 / _limit, 0, 100) : 0;
        m_ValueBar.m_c1.SelectedPage = isFull ? "full" : "not-full";
    }
}
