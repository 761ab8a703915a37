/*
 * Plays through the skald's stage in a running game, from the tap that starts a song to the reward
 * and the cooldown. StartSong opens the screen through the city model, and FinishSong steps past
 * the end until the stage reports its cooldown, so a test calls them in that order. Results are
 * read from the shared city data, the player's balances and the visible panels.
 */
using UIPrefab;

namespace VelkGame.Tests;

/// <summary>Tests the skald's stage, where players get a reward for listening to a song.</summary>
[Collection("Game")]
public sealed class SkaldTests : CityScreens
{
    private const double MoreThanASong = 6;

    private static AdvBuildingData Stage => City.m_AdvBuildingData!;

    [Fact]
    public void Players_who_leave_before_the_song_ends_get_no_reward()
    {
        StartSong().m_btnClose.Press();
        Game.App.Step(MoreThanASong);
        Assert.Equal(EMAdvColdDownState.CanWatch, Stage.m_ColdDownState);
    }

    [Fact]
    public void Players_who_listen_to_the_whole_song_get_a_reward()
    {
        UI_Canvas_AdvBuilding screen = StartSong();
        Assert.Equal(
            ["Coins", "Food", "Ore", "Diamonds"],
            screen.m_propItemContent.Children.Cast<UI_PanelPropItem>().Select(item => item.m_Name.Text));

        int[] before = GetAllResources();
        FinishSong();
        // Single fails unless exactly one balance has changed, so a reward that pays nothing or
        // pays two kinds of resource breaks the test here.
        int reward = GetAllResources().Zip(before, (now, old) => now - old).Single(change => change != 0);
        Assert.Contains($"{reward}", Panel<Common.UI_ObtainingItems>(ComDef.ObtainingItems).VisibleText());
    }

    [Fact]
    public void Info_screen_shows_the_actual_cooldown_between_songs()
    {
        StartSong();
        FinishSong();
        Assert.DoesNotContain(Stage.GetFunctionBtnData(), button => button.m_Type == EMFunctionBtnType.WatchAdv);

        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.InAdvColdDown, Stage);
        Game.App.Step(0.5);
        Assert.StartsWith("Again in 7h 9m", MainScreenGame.Tip);

        // Rounds up to whole minutes, as the info screen is expected to: 61 seconds give (61 + 59)
        // / 60 = 2 minutes, and exactly 60 give 1.
        int minutesLeft = (Stage.m_ColdDownTimeEvent!.m_Time + 59) / 60;
        Model.ShowBuildingInfo(Stage);
        List levels = Panel<UI_Canvas_BuildingInfo>(ComDef.BuildingInfoUITask).m_BuildingInfoItemGroup;
        // Levels count from 1 and rows from 0, so level 3 is in row 2.
        var currentLevel = (UI_BuildingInfoItem)levels.Item(Stage.m_Level - 1)!;
        Assert.Equal(Duration.Full(60 * minutesLeft), currentLevel.m_Value2.Text);
    }

    private UI_Canvas_AdvBuilding StartSong()
    {
        Model.OnClickBuildingFunctionBtn(EMFunctionBtnType.WatchAdv, Stage);
        var screen = Panel<UI_Canvas_AdvBuilding>(ComDef.AdvBuildingUITask);
        // The second tap mustn't start another song.
        screen.m_btnWatchAdv.Press();
        screen.m_btnWatchAdv.Press();
        Assert.True(screen.m_Anim.Visible);
        return screen;
    }

    private void FinishSong()
    {
        Game.App.Step(MoreThanASong);
        Assert.False(IsOpen(ComDef.AdvBuildingUITask));
        WaitUntil(() => Stage.m_ColdDownState == EMAdvColdDownState.InColdDown);
    }

    private static int[] GetAllResources() =>
        [.. Enum.GetValues<EMResourcesType>().Select(type => PlayerContext.Instance.GetCurrencyNumById((int)type))];
}
