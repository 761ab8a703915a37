/*
 * Compares what the upgrade screen, the info screen and the level-up pop-up say about the same
 * building, so that a level is described alike wherever it appears. The tests set levels directly
 * on the city's data, open a screen through Model and read its controls. OpenInfoAndGetLevel finds
 * a row of the info screen, and ReadEffects and ReadUnlocks turn differently built rows into
 * comparable strings. GetChanges describes a level that has already been reached, so the screens
 * are read first and m_Level is raised afterwards.
 */
using System.Text.RegularExpressions;
using Common;
using UIPrefab;
using VelkGame.UI;
using static VelkGame.EMBuildingType;

namespace VelkGame.Tests;

/// <summary>Tests what the screens say about a building's levels.</summary>
[Collection("Game")]
public sealed class CityLevelTests : CityScreens
{
    [Fact]
    public void Info_screen_marks_the_current_level_and_includes_bonuses()
    {
        WarehouseData warehouse = City.m_WarehouseData!;
        int[] values = ReadValues(warehouse);
        UI_BuildingInfoItem currentLevel = OpenInfoAndGetLevel(warehouse, warehouse.m_Level);
        Assert.True(currentLevel.m_Here.Visible);
        Assert.Equal(string.Join(' ', values), $"{currentLevel.m_Value2.Text} {currentLevel.m_Value3.Text}");
    }

    [Fact]
    public void All_screens_show_the_same_effects_for_a_building_level()
    {
        // Puts all Development technologies at level 0, so that none of their levels can affect
        // the texts compared below.
        City.GetResearchDataListByType(EMResearchType.Development).ForEach(technology => technology.m_Level = 0);
        // Each building has to start at level 5, because CheckLevelUpPopup expects the step from
        // "Lv.5" to "Lv.6".
        BuildingData[] buildings =
        [
            City.m_MarketData!, City.m_AdvBuildingData!, City.m_AllianceHallData!, City.m_WarehouseData!,
            AddBuilding(Farmland, level: 5), AddBuilding(Citizenhouse, level: 5),
        ];
        foreach (BuildingData building in buildings)
        {
            Model.OnClickOpenUpgrade(building);
            var screen = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask);
            // Checking the name also proves that the panel no longer shows the building of the
            // previous round.
            Assert.Equal((building.m_BuildingName, "more"), (screen.m_txtTitleName.Text, screen.m_gains.SelectedPage));

            string current = RemoveTags(screen.m_txtCurrLevelData.Text);
            string next = RemoveTags(screen.m_txtNextLevelData.Text);
            CheckInfoScreen(building, screen.m_txtNextLevelInfo.Text, current, next);
            // Has to come last in the round: it raises m_Level, from which CheckInfoScreen derives
            // the current and the next row.
            CheckLevelUpPopup(building, current, next);
        }
    }

    private void CheckInfoScreen(BuildingData building, string titles, string currentEffects, string nextEffects)
    {
        Assert.Equal(currentEffects, ReadEffects(OpenInfoAndGetLevel(building, building.m_Level)));
        Assert.Equal(nextEffects, ReadEffects(OpenInfoAndGetLevel(building, building.m_Level + 1)));
        var screen = Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask);
        // Trim removes the line break that remains if the second column is empty: "A" and "" give
        // "A", not "A\n". ReadEffects does the same with the values.
        Assert.Equal(titles, $"{screen.m_Title2.Text}\n{screen.m_Title3.Text}".Trim());

        static string ReadEffects(UI_BuildingInfoItem level) => $"{level.m_Value2.Text}\n{level.m_Value3.Text}".Trim();
    }

    /// <summary>Upgrades a building from level 5, and checks the pop-up that announces level 6.</summary>
    private static void CheckLevelUpPopup(BuildingData building, string oldEffects, string newEffects)
    {
        // GetChanges takes only the building, so the new level must already be set. At level 6 it
        // reports the step from 5 to 6.
        building.m_Level++;
        List<BuildingLvUpPopupItem> changes = BuildingLvUpPopupItem.GetChanges(building);
        Assert.Equal(new(building.m_BuildingName, "Lv.5", "Lv.6"), changes[0]);
        // For the alliance hall, the pop-up uses a different format.
        if (building is AllianceHallData) return;

        // Row 0 holds the name and the two levels. Without it, each remaining row is one effect,
        // and the joined rows match the upgrade screen line by line.
        changes.RemoveAt(0);
        Assert.Equal(oldEffects, string.Join('\n', changes.Select(row => row.Before)));
        Assert.Equal(newEffects, string.Join('\n', changes.Select(row => row.After)));
    }

    [Fact]
    public void Market_and_warehouse_limits_match_their_upgrade_screens()
    {
        Assert.Equal(ReadValues(City.m_MarketData!)[0], City.m_MarketData!.m_DailyExchangeLimit);
        Assert.Equal(ReadValues(City.m_WarehouseData!)[0], City.m_WarehouseData!.GetTotalLimitByType(EMResourcesType.Mineral));
    }

    [Fact]
    public void All_screens_describe_arena_buffs_in_the_same_way()
    {
        ArenaData arena = City.m_ArenaData!;
        int nextLevel = arena.m_Level + 1;
        Model.OnClickOpenUpgrade(arena);
        string description = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask).m_txtNextLevelInfo.VisibleText();
        Assert.Equal(description, OpenInfoAndGetLevel(arena, nextLevel).m_Value2.Text);

        arena.m_Level = nextLevel;
        // Row 0 is the level change, so the description is in row 1. It is read from Before
        // although it belongs to the level just reached.
        Assert.Equal(description, BuildingLvUpPopupItem.GetChanges(arena)[1].Before);
    }

    [Fact]
    public void Every_arena_upgrade_increases_the_damage_bonus()
    {
        ArenaData arena = City.m_ArenaData!;
        int previousBonus = 0;
        for (int level = 1; level <= arena.m_TopLevel; level++)
        {
            string description = OpenInfoAndGetLevel(arena, level).m_Value2.Text;
            // The lookahead leaves the percent sign out of the match, so "15%" yields "15". A
            // description without a percentage yields an empty string, and int.Parse then fails
            // the test.
            int bonus = int.Parse(Regex.Match(description, "[0-9]+(?=%)").Value);
            Assert.True(bonus > previousBonus, $"Level {level} adds nothing");
            previousBonus = bonus;
        }
    }

    [Fact]
    public void All_screens_list_the_same_unlocks_for_a_building_level()
    {
        (BuildingData Building, int Level, string Unlocks)[] cases =
        [
            (City.m_MainCastleData!, 5, "Arena"),
            (City.m_HeroCampData!, 6, "Call of the Sun"),
            (City.m_ResearchInstituteData!, 5, "Fell the Leaf, Dim the Sun, Tame the Tide, High Shelves"),
        ];
        foreach ((BuildingData building, int level, string unlocks) in cases)
        {
            // All cases start at level 4. The hero camp's next unlock is at level 6, so its
            // upgrade screen has to look beyond level 5.
            building.m_Level = 4;
            Model.OnClickOpenUpgrade(building);
            var upgrade = Panel<UI_Canvas_Upgrade>(ComDef.UpgradeBuildingUITask);
            Assert.Equal($"Unlocks at level {level}", upgrade.m_txtUnlockLevel.Text);
            Assert.Equal(unlocks, ReadUnlocks(upgrade));
            Assert.Equal(unlocks, ReadUnlocks(building, OpenInfoAndGetLevel(building, level)));

            building.m_Level = level;
            string announced = BuildingLvUpPopupItem.GetChanges(building)[1].Before;
            // Removes the tag and the space in front of each name, then turns the line breaks into
            // the commas that JoinNames uses.
            Assert.Equal(unlocks, Regex.Replace(announced, "<.*?> ", "").Replace("\n", ", "));
        }
    }

    private static string ReadUnlocks(UI_Canvas_Upgrade screen) =>
        JoinNames(screen.m_UnlockItemGroup.Children.Cast<UI_UnlockItem>().Select(item => item.m_Name));

    /// <summary>Returns what a row of the info screen lists as unlocked. Only the castle's rows contain icons.</summary>
    private static string ReadUnlocks(BuildingData building, UI_BuildingInfoItem row) => building is MainCastleData
        ? JoinNames(row.m_ValueLvInfo.Children.Cast<UI_BuildingInfoUnlock>().Select(item => item.m_Name))
        : row.m_Value2.Text.Replace("\n", ", ");

    private static string JoinNames(IEnumerable<Text> names) => string.Join(", ", names.Select(name => name.Text));

    /// <summary>Opens a building's info screen, and returns the row of a level.</summary>
    private UI_BuildingInfoItem OpenInfoAndGetLevel(BuildingData building, int level)
    {
        Model.ShowBuildingInfo(building);
        List levels = Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask).m_BuildingInfoItemGroup;
        // Levels count from 1 and list items from 0, so level 5 is item 4.
        return (UI_BuildingInfoItem)levels.Item(level - 1)!;
    }
}
