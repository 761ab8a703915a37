using Common;

namespace UIPrefab;

/// <summary>Shows a single pool of the lucky draw, with buttons for one and ten draws, below a starry sky.</summary>
public partial class UI_LuckyTakeView
{
    private LuckySky? _sky;

    /// <summary>Called with the number of draws when the player taps one of the buttons.</summary>
    internal Action<int> OnDrawTapped { get; set; } = _ => { };

    private static LuckyModel Model => PlayerContext.Instance.luckyModel;

    protected override void OnBuilt()
    {
        _sky = new(m_Turntable);
        m_PreViewBtn.Clicked.Set(() => UIManager.Instance.Open(ComDef.LuckyPreUITask, push: false));
        m_BuyBtn1.IgnoresHastyClicks = true;
        m_BuyBtn10.IgnoresHastyClicks = true;
        m_BuyBtn1.Clicked.Set(() => OnDrawTapped(1));
        m_BuyBtn10.Clicked.Set(() => OnDrawTapped(10));
        m_SkipToggle.Selected = Model.isSkip;
        m_SkipToggle.Clicked.Add(() => Model.isSkip = m_SkipToggle.Selected);
    }

    public void Show()
    {
        Visible = true;

        // Undo what the drawing animation has changed. If the server has refused the draw, the animation may still be running.
        m_Mask.Visible = false;
        m_Back.Visible = true;
        m_Turntable.Visible = true;
        m_LuckyConstellationGom.Visible = false;
        m_charge.Stop();
        m_rest.Play();

        _sky!.FaceRandomConstellation();
        Refresh();
    }

    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        _sky!.UpdateView(seconds);
        m_Wheel.Rotation = -_sky.Yaw;
    }

    /// <summary>Shows the current prices and the number of draws until a special reward is guaranteed.</summary>
    public void Refresh()
    {
        LuckyData? pool = Model.currData;
        if (pool == null) return;

        m_PoolTitle.Text = pool.configData.Name;
        m_Buy1TextDesc.Text = Localize(pool.configData.SpecialDescribe, pool.num);
        m_Buy10TextDesc.Text = pool.configData.TenDescribe;

        m_FreeIcon.Visible = pool.IsFree;
        m_ConsumeIcon_1.Visible = !pool.IsFree;
        m_ConsumeText_1.Visible = !pool.IsFree;
        ShowPrice(pool.GetDiscount(draws: 1), m_ConsumeIcon_1, m_ConsumeText_1);
        ShowPrice(pool.GetDiscount(draws: 10), m_ConsumeIcon_10, m_ConsumeText_10);
    }

    /// <summary>Plays the drawing animation. The cards appear afterwards.</summary>
    public void PlayDrawAnimation(Action onFinished)
    {
        m_Mask.Visible = true;
        m_Back.Visible = false;
        m_Turntable.Visible = false;

        // The animation moves a copy of the constellation at the center of the view.
        UI_LuckyConstellation nearest = _sky!.NearestConstellation;
        UI_LuckyConstellation copy = m_LuckyConstellationGom;
        copy.Visible = true;
        copy.m_icon.Icon = nearest.m_icon.Icon;
        copy.m_text.Text = nearest.m_text.Text;
        m_charge.Play(onFinished);
    }

    /// <summary>Shows a price, in a warning color if the player doesn't have enough.</summary>
    internal static void ShowPrice(UVector2 price, Image icon, Text amount)
    {
        icon.Icon = PathUtil.GetIconURLById(price.x);
        string number = CityUtil.GetFixedResourcesNum(price.y);
        bool isPayable = PlayerContext.Instance.IsCanBuy(price.x, price.y);
        amount.Text = isPayable ? number : ColorUtil.AddColorF(number, DevelopTexts.NotEnoughColor);
    }
}
