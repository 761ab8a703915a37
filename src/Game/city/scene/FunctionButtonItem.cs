/*
 * Builds the buttons that FunctionRing arranges around a building or plot. RingButton fills a
 * UI_FunctionButton with a background, symbol, name and click action, and starts with the price
 * hidden. FunctionButtonItem looks up those values by function type and, for functions with a
 * price or countdown, keeps a delegate that reads the current amount from the building. On each
 * update it calls that delegate and rewrites the text only when the amount has changed.
 */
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
        // Makes the center the button's anchor, so that the coordinates FunctionRing computes
        // along its arc apply to the middle of the button, whatever its size.
        SetPivot(0.5f, 0.5f, asAnchor: true);
    }

    protected UI_FunctionButton Parts { get; } = UI_FunctionButton.CreateInstance();
}

/// <summary>
/// A button for one of a building's functions. Keeps the price or countdown up to date if the function has one.
/// </summary>
public sealed class FunctionButtonItem : RingButton
{
    private const string CommonBackground = ComDef.FunctionBtnBG_Common, SpecialBackground = ComDef.FunctionBtnBG_Diamond;

    /// <summary>Returns the price in diamonds or the seconds left; null if the function has neither.</summary>
    private readonly Func<int>? _getAmount;
    /// <summary>
    /// Decides how the amount is read: as diamonds if true, as seconds if false.
    /// </summary>
    private readonly bool _hasPrice;
    /// <summary>
    /// Starts at -1, so that a first amount of 0 still counts as a change and gets written.
    /// </summary>
    private int _shownAmount = -1;

    public FunctionButtonItem(EMFunctionBtnType type, BuildingData building, Action<EMFunctionBtnType, BuildingData> callback)
        : this(type, GetLook(type), () => callback(type, building))
    {
        // The ring may open under a finger that has just tapped the building. An accidental tap could spend diamonds.
        Parts.IgnoresHastyClicks = true;

        // GetLook has its own list of these types for the diamond background. Add a new type of
        // this kind to both, or its button gets the background without a price.
        _hasPrice = type is BuildSpeedupByCoin or UpgradeSpeedupByCoin or RemoveSpeedupByCoin or HeroCampSpeedupByCoin
            or SoldierCampSpeedupByCoin or ResearchSpeedupByCoin;
        // The delegates read the building again on each call, so they follow a job or event that
        // is replaced later. Without a job or cooldown event, the amount is 0. The cast to
        // AdvBuildingData runs only when the amount is read, and requires that InAdvColdDown is
        // used with such a building.
        if (_hasPrice)
            _getAmount = () => building.CurrentJob?.Price ?? 0;
        else if (type == InIncreaseing)
            _getAmount = () => (int)building.m_IncreaseRestTime;
        else if (type == InAdvColdDown)
            _getAmount = () => ((AdvBuildingData)building).m_ColdDownTimeEvent?.m_Time ?? 0;

        // Must come after the delegate has been chosen, because a missing delegate is what keeps
        // the price area hidden.
        Parts.m_Price.Visible = _getAmount != null;
        Parts.m_Diamond.Visible = _hasPrice;
        Parts.m_Ground.Grayed = type == UpgradeFullLevel;
    }

    /// <summary>
    /// Takes the look as one tuple, so that a single GetLook call can supply all three base
    /// arguments. FunctionRing.HasFunctions compares Name with the type names to tell whether the
    /// ring is up to date, so Name must remain the exact enum name.
    /// </summary>
    private FunctionButtonItem(EMFunctionBtnType type, (string Background, string Symbol, string Name) look, Action clicked)
        : base(look.Background, look.Symbol, look.Name, clicked) => Name = type.ToString();

    protected override void OnUpdate(float seconds)
    {
        if (_getAmount == null) return;

        int amount = _getAmount();
        if (amount == _shownAmount) return;

        _shownAmount = amount;
        if (_hasPrice)
            ShowPrice(amount);
        else
            Parts.m_Amount.PlainText = Duration.Full(amount);
    }

    /// <summary>
    /// Shows a price of 0 as the text for free. The color depends on the player's diamonds: with 30
    /// diamonds, a price of 30 is white and a price of 31 is red.
    /// </summary>
    private void ShowPrice(int diamonds)
    {
        bool canAfford = PlayerContext.UserBase.Diamond >= diamonds;
        Parts.m_Amount.Text = diamonds == 0 ? Texts.Free : CityUtil.GetFixedResourcesNum(diamonds);
        Parts.m_Amount.Color = canAfford ? ComDef.RequirementWhiteColor : ComDef.RequirementRedColor;
    }

    /// <summary>
    /// A type without an arm of its own gets three empty strings instead of an exception.
    /// </summary>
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
