using System.Text.RegularExpressions;
using Common;
using UIPrefab;
using VelkGame.UI;
using static VelkGame.EMBuildingType;

namespace VelkGame.Tests;

/// <summary>
/// Base class for tests of the city's buttons and screens. The player has plenty of everything, and most buildings can be
/// upgraded.
/// </summary>
public abstract class CityScreens : IDisposable
{
    protected const int FirstPlot = 101, SharpBlades = 101;

    /// <summary>The currencies that can be spent in the city.</summary>
    protected static readonly CURRENCY_TYPE[] Currencies =
    [
        CURRENCY_TYPE.CURRENCY_TYPE_FOOD, CURRENCY_TYPE.CURRENCY_TYPE_ORE, CURRENCY_TYPE.CURRENCY_TYPE_POPULACE,
        CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND,
    ];

    protected CityScreens()
    {
        Game.App.App.Root.AddAt(new CityScene(), 0);
        Game.App.Step();
    }

    protected MainScreenGame Game { get; } = new(server =>
    {
        foreach (CURRENCY_TYPE currency in Currencies) server.Give(currency, 60_000 - server.Amount(currency));
        foreach (Building building in server.Save.City.Buildings)
            building.level = building.buildingId == (int)MainCastle ? 6 : 5;

        server.Save.City.Technologies[SharpBlades] = 4;
        // Give neighboring technologies different levels, so that mixing them up would change the results.
        for (int place = 1; place <= 15; place++) server.Save.City.Technologies[200 + place] = place % 10 + 1;

        foreach (ItemListConfig item in server.Config.ItemListConfigs.Value!.Values)
            if (item is { Type: >= (int)EMPropType.CommonSpeedupProp and <= (int)EMPropType.ResearchSpeedupProp, Value: "300" })
                server.GiveItem(item.ItemID, 4);
    });

    protected static CityModel Model => PlayerContext.Instance.cityModel;
    protected static CityData City => PlayerContext.Instance.cityData;
    protected static CityView View => ConstructionController.Instance!.m_CityView;

    /// <summary>The player's amounts of <see cref="Currencies"/>.</summary>
    protected static int[] Balances => [.. Currencies.Select(PlayerContext.Instance.GetCurrencyNumById)];

    /// <summary>The buildings in which <see cref="StartAllJobs"/> starts something.</summary>
    protected static BuildingData[] WorkingBuildings =>
        [City.m_WarehouseData!, City.m_HeroCampData!, City.m_SoldierCampData!, City.m_ResearchInstituteData!];

    /// <summary>The buttons around the selected building.</summary>
    protected static IEnumerable<UI_FunctionButton> RingButtons =>
        View.FindDeep("FunctionRing")!.Children.Select(button => (UI_FunctionButton)button.ChildAt(0));

    public void Dispose() => Game.Dispose();

    protected void WaitUntil(Func<bool> condition) => Game.Online.WaitUntil(condition);

    /// <summary>Advances the time on the server. The client's clock follows with the next reply.</summary>
    protected void AdvanceTime(int seconds)
    {
        Game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        Game.Online.Send<Server.GetPlayerBuildingInfoReply>(new() { getPlayerBuildingInfo = new() });
        Game.App.Step(1);
    }

    /// <summary>Sets the amount of a currency on both server and client.</summary>
    protected void SetAmount(CURRENCY_TYPE currency, int amount)
    {
        Game.Online.Server.Edit(server => server.Give(currency, amount - server.Amount(currency)));
        PlayerContext.Instance.UpdateCurrencyManager4Server(
            new CurrencyManager { currency = { new Currency { type = currency, num = amount } } });
    }

    /// <summary>Builds something instantly, and sets its level on both server and client.</summary>
    protected BuildingData AddBuilding(EMBuildingType type, int level)
    {
        int count = City.GetBuildingNumByType(type);
        Model.OnClickInstantBuild(City.GetFreeArea()!, type);
        WaitUntil(() => City.GetBuildingNumByType(type) > count);

        BuildingData building = City.GetBuildingsByType(type)[^1];
        Game.Online.Server.Edit(server =>
            server.Save.City.Buildings.Single(saved => saved.id == building.m_InstanceID).level = level);
        building.m_Level = level;
        return building;
    }

    /// <summary>Starts an upgrade, training in both camps, and research.</summary>
    protected void StartAllJobs()
    {
        Model.OnClickUpgradeBuilding(City.m_WarehouseData!);
        foreach (TrainingCampData camp in WorkingBuildings.OfType<TrainingCampData>())
            Model.OnClickStartTrain(camp.m_BuildingType, GetFirstUnit(camp));
        Model.OnClickResearch(City.GetResearchConfigByID(SharpBlades)!);
        WaitUntil(() => Array.TrueForAll(WorkingBuildings, building => building.CurrentJob != null));
    }

    protected static int GetFirstUnit(TrainingCampData camp) => camp.m_TrainDataDic.Values.First().m_Config.TrainingItem;

    /// <summary>Taps a building, and returns the names of the buttons around it.</summary>
    protected string Select(BuildingData building)
    {
        Model.OnTap(View.FindItem(building));
        Game.App.Step(0.5);
        return string.Join(", ", RingButtons.Select(button => button.m_Name.Text));
    }

    /// <summary>Presses one of the buttons around the selected building.</summary>
    protected static void PressButton(string name) => RingButtons.Single(button => button.m_Name.Text == name).Press();

    /// <summary>Returns a bubble or label of a building by its name, such as "Free" or "Collect".</summary>
    protected static Node GetBubble(BuildingData building, string name) => View.FindItem(building)!.Area.FindDeep(name)!;

    protected static bool IsOpen(string screen) => UIManager.Instance.IsUIShow(screen);

    /// <summary>Waits until a screen is open, and returns its panel.</summary>
    protected T Panel<T>(string screen) where T : Component
    {
        WaitUntil(() => UIManager.Instance.GetTaskBaseByName(screen) is { mWindow: not null, IsShow: true });
        return Panels.Panel<T>(screen);
    }

    /// <summary>Checks the text of the message box, and confirms it.</summary>
    protected void Confirm(string question)
    {
        Game.App.Step(1);
        Assert.Equal(question, RemoveTags(BootedGame.Message ?? ""));
        BootedGame.MessageBox.m_Btn_ok.Press();
    }

    /// <summary>Confirms a price in diamonds.</summary>
    protected void ConfirmPrice(string price)
    {
        UI_PopUpWithSkip question = Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask);
        Assert.Contains($"]{price}[", question.m_msg.Text);
        question.m_Btn_ok.Press();
    }

    /// <summary>Returns what the player has spent since an earlier balance, such as "Food 600, Ore -300, ".</summary>
    protected static string DescribeSpending(int[] before) => string.Concat(
        from change in Currencies.Zip(before, Balances)
        where change.Second != change.Third
        select $"{ConfigDataMgr.Instance.GetItemNameByID((int)change.First)} {change.Second - change.Third}, ");

    /// <summary>Returns the values that the upgrade screen shows for a building's current level, including bonuses.</summary>
    protected int[] ReadValues(BuildingData building)
    {
        Model.OnClickOpenUpgrade(building);
        string text = RemoveTags(Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask).m_txtCurrLevelData.Text);
        UIManager.Instance.CloseAllAboveMainScreen();
        return [.. text.Split('\n').Select(line => line.Split('+').Sum(int.Parse))];
    }

    protected static string RemoveTags(string text) => Regex.Replace(text.Replace("[br]", "\n"), @"\[.*?\]|\u00A0", "");
}
