/*
 * Opens rings of buttons on plots and buildings, and asks for confirmation before something is
 * built or upgraded. A tap on a ring's button closes the ring and then runs its action. For a new
 * building, the path leads from OfferBuildings through AskToBuild to the price question in
 * AskForPrice, and on agreement to OnClickStartBuild. AskToUpgrade uses the same question, but
 * checks the requirements first.
 */
using Common;
using static VelkGame.EMBuildingBuildState;

namespace VelkGame;

// As long as there are no screens about buildings, rings of buttons offer what they would.
public sealed partial class CityModel
{
    /// <summary>
    /// The order here is also the order of the buttons in the ring.
    /// </summary>
    private static readonly EMBuildingType[] Buildable = [EMBuildingType.Farmland, EMBuildingType.Mine, EMBuildingType.Citizenhouse];

    /// <summary>Offers the buildings that the castle still allows on an empty plot.</summary>
    private void OfferBuildings(AreaItem plot)
    {
        // With 3 farms and a limit of 4, the farm gets a button; with 4 of 4 it's left out.
        RingButton[] buttons =
        [
            .. from type in Buildable
               where City.GetBuildingNumByType(type) < City.GetBuildingLimitByType(type)
               let picture = ConfigDataMgr.Instance.GetBuildingPrefabNameByID((int)type)
               select new RingButton(ComDef.FunctionBtnBG_Common, picture, NameOf(type), () => AskToBuild(plot, type), symbolScale: 0.75f),
        ];
        if (buttons.Length == 0) TipsUtil.OpenTips("PrefabText489");
        else m_CityView?.OpenRing(plot, buttons);
        // Runs with or without a ring, so the plot comes into view even when just the message
        // appears.
        m_CameraCtrl?.MoveTo(plot);
    }

    /// <summary>Offers what else can be done with a building: to move it, to remove it, to stop its job.</summary>
    private void OfferChanges(BuildingItem item)
    {
        BuildingData building = item.m_Data;
        // A running upgrade or removal can just be cancelled. Moving and removing are for resource
        // buildings in the normal state; everything else gets an empty list, and so no ring, but
        // still its description.
        RingButton[] buttons = building switch
        {
            { m_BuildingBuildState: InUpgrading } => [Button("do-remove", RemoveCancel, OnClickUpgradeCancel)],
            { m_BuildingBuildState: InRemoving } => [Button("do-remove", RemoveCancel, OnClickRemoveCancel)],
            { m_BuildingBuildState: Normal } when CityRules.IsResourceBuilding(building.m_BuildingType) =>
                [Button("do-move", "CityMove", OnClickMoveBuilding), Button("do-remove", "CityRemove", OnClickRemoveBuilding)],
            _ => [],
        };
        if (buttons.Length > 0) m_CityView?.OpenRing(item.Area, buttons);
        TipsUtil.OpenTips(building.m_BuildingDesc);

        RingButton Button(string symbol, string name, Action<BuildingData> action) =>
            new(ComDef.FunctionBtnBG_Common, symbol, name, () =>
            {
                // The ring goes first, since the action may change the building's state, and the
                // buttons were chosen for the old one.
                CloseAllItemFunctionBtn();
                action(building);
            });
    }

    private void AskToBuild(AreaItem plot, EMBuildingType type)
    {
        CloseAllItemFunctionBtn();
        // Without a configured first level there is no price to show, so the ring closes and
        // nothing else happens.
        if (FirstLevel(type) is not { } row) return;
        List<IntInt> price = CityRules.Reduce(row.UpConsume, City.Bonuses.BuildingCost);
        int seconds = CityRules.Reduce(row.UpTime, City.Bonuses.BuildingTime);
        // The preview stays on the plot while the question is open. ClearPreviewBuilding is passed
        // along to remove it, whether the player agrees or not.
        plot.PreViewBuilding(type);
        AskForPrice($"{NameOf(type)} 1", price, seconds, "CityBuild", () => OnClickStartBuild(plot.m_Area, type), plot.ClearPreviewBuilding);
    }

    private void AskToUpgrade(BuildingData building)
    {
        // Finds the first building type whose level is too low. If level 5 is needed, level 4 is
        // reported and level 5 passes. This check precedes BuildingCanUpgrade because its message
        // can name the building and the level.
        IntInt? missing = CityUtil.GetIntInt(building.m_NextLevelConfig?.UpCondition)
            .Find(need => City.GetBuildingLevelByType(need.m_Key) < need.m_Value);
        if (missing != null)
            TipsUtil.OpenTips(Words("PrefabText946", NameOf((EMBuildingType)missing.m_Key), missing.m_Value));
        else if (!building.BuildingCanUpgrade)
            TipsUtil.OpenTips("PrefabText1042");
        else
            AskForPrice($"{building.m_BuildingName} {building.m_Level + 1}", building.m_UpgradeResourcesNeeds,
                building.m_FixedUpgradeTotalTime, "PrefabText590", () => OnClickUpgradeBuilding(building));
    }

    /// <summary>
    /// Shows the price and duration, and runs agreed if the player confirms. The optional ended is
    /// for cleaning up, and is handed over for confirming, cancelling and closing alike.
    /// </summary>
    private static void AskForPrice(
        string title, List<IntInt> price, int seconds, string ok, Action agreed, Action? ended = null)
    {
        IEnumerable<string> amounts = from need in price
                                      let icon = ConfigDataMgr.Instance.GetItemIconByID(need.m_Key)
                                      let amount = CityUtil.GetFixedResourcesNum(need.m_Value)
                                      select $"<img src='ui://CommonIcon/{icon}' width='36' height='36'/> {amount}";
        string time = $"<img src='icon-clock' width='36' height='36'/> {CityUtil.GetFixedTimeAddUnits(seconds)}";
        // The time comes last, after the resources. With an empty price it stands alone.
        string message = string.Join("   ", amounts.Append(time));
        PopUpUtil.OpenPopUp(false, title, message, MessageBoxStyleType.OK_CANCLE, ok, () =>
        {
            // Cleaning up comes before agreed, so that the preview is gone by the time the
            // construction is requested.
            ended?.Invoke();
            agreed();
        }, Cancel, ended, closeAction: ended);
    }

    /// <summary>
    /// A type without a configured name gives an empty string, so callers can put the result into
    /// titles and labels without checking for null.
    /// </summary>
    private static string NameOf(EMBuildingType type) => ConfigDataMgr.Instance.GetBuildingNameByID((int)type) ?? "";
}
