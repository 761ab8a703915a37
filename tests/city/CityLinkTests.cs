/*
 * Follows links with VelkUtil.Goto and checks which screen, selection or tip they lead to. A link
 * is a string with a link code and a building type, which Follow assembles from the constants and
 * the enum. Depending on the building's state, the same code can open a screen, merely select the
 * building or show a tip, so several tests first lock the building or start an upgrade.
 */
using UIPrefab;
using VelkGame.UI;
using static VelkGame.EMBuildingType;

namespace VelkGame.Tests;

/// <summary>Tests links from missions and other screens to places in the city.</summary>
[Collection("Game")]
public sealed class CityLinkTests : CityScreens
{
    /// <summary>
    /// Codes for the first part of a link. They are constants because attributes such as InlineData
    /// accept nothing else.
    /// </summary>
    private const int ToFunction = 20, ToUpgrade = 21, ToConstruction = 22;

    [Fact]
    public void Construction_link_selects_the_building_to_construct()
    {
        Follow(ToConstruction, Mine);
        var screen = Panel<UI_Canvas_ResourcesBuilding>(ComDef.CreateBuildingUITask);
        Assert.Equal("chosen", screen.m_state.SelectedPage);
        Assert.True(screen.m_btnMineBuild.Selected);
    }

    [Fact]
    public void Upgrade_link_opens_the_upgrade_screen_of_the_building()
    {
        Follow(ToUpgrade, Warehouse);
        Assert.Equal("Warehouse", Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask).m_txtTitleName.Text);
    }

    [Fact]
    public void Upgrade_link_without_a_building_opens_the_suggested_upgrade()
    {
        Follow(ToUpgrade, None);
        Assert.Equal(
            City.GetSuggestUpgradeBuilding()!.m_BuildingName,
            Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask).m_txtTitleName.Text);
    }

    [Theory]
    [InlineData(ToUpgrade, Warehouse)]
    [InlineData(ToConstruction, Mine)]
    public void Link_opens_nothing_if_the_player_has_moved_on_before_the_camera_arrives(int link, EMBuildingType type)
    {
        Follow(link, type);
        // After 0.3 seconds the camera is still on its way. The tap opens the backpack, and the
        // two seconds that follow give the camera time to arrive, when the link must no longer
        // open its own screen.
        Game.App.Step(0.3);
        Game.Tap(Game.MainPanel.m_MainBoard.m_BtnTeam1.m_Goods);
        Game.App.Step(2);
        Assert.Equal(ComDef.BackPackUI, UIManager.Instance.CurrentScreen?.Name);

        Game.App.Press(Key.Escape).Step(1);
        // The abandoned link must not leave the camera zoomed in once the backpack is closed.
        Assert.False(Model.m_CameraCtrl!.m_IsInEnlarge);
    }

    [Fact]
    public void Training_link_selects_the_camp_instead_of_opening_it_during_an_upgrade()
    {
        Follow(ToFunction, HeroTrainingCamp);
        // Getting the panel shows that the link opens the camp while it's idle. It's closed again
        // so that the check after the second link can't find it still open.
        Panel<UI_Canvas_Training>(ComDef.TrainingUITask).m_btnTrainingBack.Press();

        City.m_HeroCampData!.StartUpgrade(total: 2000, rest: 1900);
        Follow(ToFunction, HeroTrainingCamp);
        Assert.False(IsOpen(ComDef.TrainingUITask));
        Assert.Same(City.m_HeroCampData, View.Selected?.m_Data);
    }

    [Theory]
    [InlineData(ToFunction, Arena)]
    [InlineData(ToUpgrade, Market)]
    public void Link_to_a_locked_building_shows_the_required_castle_level(int link, EMBuildingType type)
    {
        // Single also requires that the city has exactly one building of this type.
        BuildingData building = City.GetBuildingsByType(type).Single();
        building.SetLockState(EMBuildingLockState.Locked);
        Follow(link, type);
        Game.App.Step(1);
        Assert.Equal($"{building.m_BuildingName} opens at castle level {building.m_UnlockLevel}.", MainScreenGame.Tip);
        Assert.True(UIManager.Instance.IsShowMainUI(true));
    }

    [Theory]
    [InlineData(ToFunction, Warehouse)]
    [InlineData(ToFunction, SoldierTrainingCamp)]
    [InlineData(ToUpgrade, SoldierTrainingCamp)]
    public void Link_that_selects_a_building_closes_all_screens_above_the_city(int link, EMBuildingType type)
    {
        // The upgrade keeps the soldier camp busy, so both of its links select it. The warehouse
        // is selected without one.
        City.m_SoldierCampData!.StartUpgrade(total: 2000, rest: 1900);
        UIManager.Instance.Open(ComDef.BackPackUI, push: true);
        UIManager.Instance.Open(ComDef.FunctionalMissionsUI, push: true);
        Game.App.Step(1);
        // Unlike Follow, this names the screen that contains the link, which lies on top of the
        // backpack. Both have to close.
        VelkUtil.Goto($"{link};{(int)type}", ComDef.FunctionalMissionsUI);
        Game.App.Step(1);
        Assert.True(UIManager.Instance.IsShowMainUI(true));
        Assert.Equal(type, View.Selected?.m_Data.m_BuildingType);
    }

    /// <summary>
    /// The cast writes the type as a number, since the enum's name would otherwise end up in the
    /// string.
    /// </summary>
    private static void Follow(int link, EMBuildingType type) => VelkUtil.Goto($"{link};{(int)type}");
}
