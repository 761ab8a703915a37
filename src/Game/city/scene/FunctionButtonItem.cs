using UIPrefab;
using static VelkGame.EMFunctionBtnType;

namespace VelkGame;

/// <summary>A button in the ring around a tapped building or plot.</summary>
public class RingButton : Node
{
    public RingButton(string background, string symbol, string name, Action clicked)
    {
        Parts.m_Ground.Icon = background;
        Parts.m_Symbol.Icon = symbol;
        Parts.m_Name.Text = name;
        Parts.m_Price.Visible = false;
        Parts.Clicked.Add(clicked);
        Add(Parts);
        SetSize(Parts.Width, Parts.Height);
        SetPivot(0.5f, 0.5f, asAnchor: true);
    }

    protected UI_FunctionButton Parts { get; } = UI_FunctionButton.CreateInstance();
}

/// <summary>A button for one of a building's functions. If it has a price or a countdown, it keeps that up to date.</summary>
public sealed class FunctionButtonItem : RingButton
{
    private const string CommonBackground = ComDef.FunctionBtnBG_Common, SpecialBackground = ComDef.FunctionBtnBG_Diamond;

    private readonly Func<int>? _price, _time;
    private int _shownValue = -1;

    public FunctionButtonItem(EMFunctionBtnType type, BuildingData building, Action<EMFunctionBtnType, BuildingData> callback)
        : this(type, GetLook(type), () => callback(type, building))
    {
        bool isPrice = type is BuildSpeedupByCoin or UpgradeSpeedupByCoin or RemoveSpeedupByCoin or HeroCampSpeedupByCoin
            or SoldierCampSpeedupByCoin or ResearchSpeedupByCoin;
        if (isPrice) _price = () => building.CurrentJob?.Price ?? 0;
        // Tapping may spend diamonds right away, and the ring may open under a finger that has just tapped the building.
        Parts.IgnoresHastyClicks = true;
        if (type == InIncreaseing) _time = () => (int)building.m_IncreaseRestTime;
        if (type == InAdvColdDown) _time = () => ((AdvBuildingData)building).m_ColdDownTimeEvent?.m_Time ?? 0;
        Parts.m_Price.Visible = _price != null || _time != null;
        Parts.m_Diamond.Visible = _price != null;
        Parts.m_Ground.Grayed = type == UpgradeFullLevel;
    }

    private FunctionButtonItem(EMFunctionBtnType type, (string Background, string Symbol, string Name) look, Action clicked)
        : base(look.Background, look.Symbol, look.Name, clicked) => Name = type.ToString();

    protected override void OnUpdate(float seconds)
    {
        int value = (_price ?? _time)?.Invoke() ?? 0;
        if (value == _shownValue) return;
        _shownValue = value;
        if (_time != null)
        {
            Parts.m_Amount.PlainText = Duration.Full(value);
            return;
        }
        Parts.m_Amount.Text = value == 0 ? Texts.Free : CityUtil.GetFixedResourcesNum(value);
        Parts.m_Amount.Color = PlayerContext.UserBase.Diamond < value ? ComDef.RequirementRedColor : ComDef.RequirementWhiteColor;
    }

    private static (string Background, string Symbol, string Name) GetLook(EMFunctionBtnType type) => type switch
    {
        Info => (CommonBackground, ComDef.FunctionBtn_Info, Texts.Info),
        Upgrade => (CommonBackground, ComDef.FunctionBtn_Upgrade, Texts.Upgrade),
        UpgradeFullLevel => (CommonBackground, ComDef.FunctionBtn_Upgrade, Texts.TopLevel),
        BuildSpeedupByCoin or UpgradeSpeedupByCoin or RemoveSpeedupByCoin or HeroCampSpeedupByCoin or SoldierCampSpeedupByCoin
            or ResearchSpeedupByCoin => (SpecialBackground, ComDef.FunctionBtn_SpeedupByCoin, Texts.FinishNow),
        BuildSpeedupByItem or UpgradeSpeedupByItem or RemoveSpeedupByItem or HeroCampSpeedupByItem or SoldierCampSpeedupByItem
            or ResearchSpeedupByItem => ("FunctionBtnBG_item", ComDef.FunctionBtn_SpeedupByItem, Texts.UseItems),
        Increase => (CommonBackground, ComDef.FunctionBtn_Increase, Texts.Boost),
        InIncreaseing => (CommonBackground, ComDef.FunctionBtn_Increase, Texts.Boosted),
        HeroCampTrain or SoldierCampTrain => (CommonBackground, ComDef.FunctionBtn_Train, Texts.Train),
        EMFunctionBtnType.Research => (CommonBackground, ComDef.FunctionBtn_Research, Texts.Research),
        MarketExchange => (CommonBackground, ComDef.FunctionBtn_MarketExchange, Texts.Exchange),
        WatchAdv => (CommonBackground, ComDef.FunctionBtn_WatchAdv, Texts.WatchForRewards),
        InAdvColdDown => (CommonBackground, ComDef.FunctionBtn_WatchAdv, Texts.CoolingDown),
        EMFunctionBtnType.AllianceHall => (CommonBackground, ComDef.FunctionBtn_Alliance, Texts.AllianceHall),
        EMFunctionBtnType.Arena => (CommonBackground, ComDef.FunctionBtn_Arena, Texts.Arena),
        _ => ("", "", ""),
    };
}
