/*
 * Boots the game with a local server and checks how tutorials start, advance, get skipped and end
 * while the player, other screens, fights or building jobs interfere. A test typically edits the
 * save on the server, lets TutorialPlayer tap its way to the point of interest, and then sends its
 * own input or looks at the state. Progress is read from the guide's record string, whose entries
 * look like "route;tutorial;point" and are separated by |; the point 99 marks a finished route.
 * Route 0 is the introduction, and the other routes belong to single features. The helpers at the
 * end prepare saves, set off tutorials and find them by their targets.
 */
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>
/// The tests share singletons such as GuideManager.Instance. xUnit doesn't run tests of the same
/// collection in parallel, so they can't disturb each other's game.
/// </summary>
[Collection("Game")]
public class TutorialTests
{
    /// <summary>
    /// Warehouse is an address in the city, which is baseId in the save and m_AddressNumber in the
    /// client. It isn't a building type.
    /// </summary>
    private const int Warehouse = 10, FirstDungeon = 201010001, Askel = 2016;

    /// <summary>ID of the tutorial about upgrading the castle.</summary>
    private const int CastleUpgrade = 1014;

    /// <summary>
    /// These properties read the singleton again on each access, so a test has to create its game
    /// before it uses them.
    /// </summary>
    private static GuideManager Guide => GuideManager.Instance;
    private static PlayerContext Player => PlayerContext.Instance;
    private static UIManager Screens => UIManager.Instance;
    private static IEnumerable<GuideParagraphConfig> Tutorials => ConfigDataMgr.Instance.GuideParagraphConfigs.Value!.Values;

    /// <summary>
    /// The intervals make the taps fall at different moments of the game's animations: after 1.2
    /// seconds, a player has tapped about three times at 0.4, but twice at 0.6.
    /// </summary>
    [Theory]
    [InlineData(0.4)]
    [InlineData(0.6)]
    [InlineData(0.7)]
    public void New_player_can_finish_the_introduction_by_following_the_tutorial(double tapInterval)
    {
        using var game = new BootedGame(isNew: true);
        // Wait in real time, because the game is still loading.
        game.WaitUntil(Guide.HasWorkingGuide);
        new TutorialPlayer(game, tapInterval).FollowUntil(() => IsRouteFinished(0));

        Assert.True(Player.cityData.GetBuildingNumByType(EMBuildingType.Farmland) > 0);
        // The list also has entries for empty slots, which aren't positive and so don't count as
        // heroes.
        Assert.Equal(4, Player.formationModel.GetDefaultFormationData().heroList.Count(hero => hero > 0));
        Assert.Equal(2, Player.cityData.m_MainCastleData!.m_Level);
        // TutorialPlayer confirms the choice of the fight mode with Sure0 without picking another
        // option, which results in Slide.
        Assert.Equal(EmOperation.Slide, PlayerContext.UserBase.fightOperation);
    }

    /// <summary>
    /// Each case saves a tutorial as unfinished although the building it's about already has the
    /// level it would lead to. With "0;1005;0", for example, a farm of level 1 already stands at
    /// address 101.
    /// </summary>
    [Theory]
    [InlineData("0;1005;0", 101, EMBuildingType.Farmland, 1)]
    [InlineData("0;1013;0", 1, EMBuildingType.MainCastle, 2)]
    [InlineData("0;1014;0", 1, EMBuildingType.MainCastle, 2)]
    public void Introduction_continues_if_a_construction_has_finished_while_the_player_was_away(
        string progress, int address, EMBuildingType type, int level)
    {
        using var game = new BootedGame(isNew: true);
        game.Server.Edit(player =>
        {
            player.Save.User.newbieHelpConfigId = progress;
            List<Common.Building> buildings = player.Save.City.Buildings;
            // Clear the address first, or else it could hold two buildings, such as the old castle
            // and the one of level 2.
            buildings.RemoveAll(building => building.baseId == address);
            buildings.Add(new() { id = player.NewId(), baseId = address, buildingId = (int)type, level = level });
        });
        game.WaitUntilPlayable();

        new TutorialPlayer(game).FollowUntil(Guide.HasWorkingGuide);
        // The saved tutorial must have been passed over, because its building will not be finished
        // a second time.
        Assert.DoesNotContain(progress, Guide.GetRecordString());
        // A changed record alone doesn't show that the introduction goes on, so wait until it asks
        // for something again.
        game.WaitUntil(() => TutorialPlayer.IsPointing);
    }

    [Fact]
    public void Tutorial_progress_is_kept_after_tutorials_have_been_added_or_removed()
    {
        using var game = new PlayerGame();
        // This progress mentions a tutorial (500) and a route (77) that don't exist, but not the new route 2.
        Guide.InitCurrentCompleteID(userId: 7, "0;500;99|1;1016;99|77;1;99");
        // Route 0 falls back to its first tutorial because 500 is unknown, route 1 keeps its
        // finished state, and route 2 is added at its beginning. The rest of the string isn't
        // compared, so further routes can be added without breaking this test.
        Assert.StartsWith("0;1001;0|1;1016;99|2;1017;0|", Guide.GetRecordString());
    }

    [Fact]
    public void Introduction_does_not_wait_for_a_fight_that_has_already_been_won()
    {
        using var game = new BootedGame(isNew: true);
        game.Server.Edit(player =>
        {
            player.Save.User.newbieHelpConfigId = "0;1012;0";
            player.GetDungeonProgress(FirstDungeon).Stars.Add(3);
        });
        game.WaitUntilPlayable();
        // Nobody taps during these three seconds, so the guide has to move on from 1012 to 1013 by
        // itself.
        game.App.Step(3);
        Assert.StartsWith("0;1013;0", Guide.GetRecordString());
    }

    [Fact]
    public void Introduction_does_not_require_a_paid_lucky_draw_if_the_game_was_closed_after_the_free_one()
    {
        // Both games use this folder, so the second one finds the progress that the first one has
        // saved.
        string folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
        // The block disposes the first game before the second one opens the same folder.
        using (BootedGame game = StartTutorialAt("0;1009;0", folder))
        {
            // FollowUntil checks the condition before each action, so the game is closed while the
            // drawn cards are still showing.
            new TutorialPlayer(game).FollowUntil(() => Screens.IsUIShow(ComDef.LuckyObtainTipsUITask));
        }
        using (var restarted = new BootedGame(folder, isNew: true))
        {
            restarted.WaitUntil(Guide.HasWorkingGuide);
            // The record must already have left 1009, since repeating that tutorial would ask for
            // another draw when the free one is used up.
            Assert.StartsWith("0;1010;", Guide.GetRecordString());
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Introduction_can_be_finished_in_tap_mode()
    {
        using BootedGame game = StartTutorialAt("0;1010;0");
        var player = new TutorialPlayer(game);
        // Stop as soon as the dialog is open. If the player went on, it would press Sure0 itself
        // and the test couldn't pick the other mode.
        player.FollowUntil(() => Screens.IsUIShow(ComDef.GuideFightModeSelect));
        var dialog = Panel<Guide.UI_GuideSelect>(ComDef.GuideFightModeSelect);
        dialog.m_Model1.Click();
        dialog.m_Sure0.Click();

        // Tutorial 1013 follows the one that waits for the first fight, so reaching it shows that
        // the fight can be won in the chosen mode.
        player.FollowUntil(() => Guide.GetRecordString().StartsWith("0;1013;"));
        Assert.Equal(EmOperation.Click, PlayerContext.UserBase.fightOperation);
    }

    [Fact]
    public void Double_tap_skips_only_one_text_of_the_tutorial()
    {
        using var game = new BootedGame(isNew: true);
        // The fight of this tutorial can't be resumed, so the introduction starts over.
        game.Server.Edit(player => player.Save.User.newbieHelpConfigId = "0;1003;0");
        game.WaitUntil(() => Screens.IsUIShow(ComDef.SceneDialogue) && !GameSceneMgr.AreCloudsClosed);
        game.App.Step(1);

        // The first double tap shows the rest of the narration, the second one closes it.
        DoubleTap(pause: 0.5);
        // If both taps had counted, the first would have completed the text and the second would
        // have closed the screen.
        Assert.True(Screens.IsUIShow(ComDef.SceneDialogue));
        DoubleTap(pause: 1.5);
        // The narration is closed and the first text is showing. Had the second tap counted too,
        // this would be "lesson-arrival-2".
        Assert.Equal("lesson-arrival-1", GetText());
        DoubleTap(pause: 1.5);
        Assert.Equal("lesson-arrival-2", GetText());

        // Taps the same place twice, 0.1 seconds apart. The pause afterwards gives the next text
        // time to appear before the test reads it or taps again.
        void DoubleTap(double pause)
        {
            game.App.Click(375, 667).Step(0.1);
            game.App.Click(375, 667).Step(pause);
        }

        // Reads the key of the current text from the parameter that the guide screen was opened
        // with, so the result doesn't depend on the displayed language.
        static string GetText()
        {
            var intent = (UIIntentCustom)Screens.GetTaskBaseByName(ComDef.GuideUI)!.Intent!;
            return intent.GetClassParam<GuideUIParam>("param")!.m_Config.GuideDescription;
        }
    }

    [Fact]
    public void Screen_stays_dark_between_two_texts_of_the_tutorial()
    {
        using var game = new BootedGame(isNew: true);
        new TutorialPlayer(game).FollowUntil(() => TutorialPlayer.IsPointing);
        game.App.Step(1);
        game.App.Click(375, 667);
        // Look right after the tap, without another step. A gap between two texts would be short,
        // and a later check would miss it.
        Assert.True(TutorialPlayer.IsPointing);
    }

    [Fact]
    public void Player_cannot_open_other_screens_before_a_dialogue_in_the_city_begins()
    {
        using BootedGame game = StartTutorialAt("0;1004;0");
        // The guide is already working at this point, but its dialogue hasn't opened yet. This is
        // the gap in which the tap has to be blocked.
        game.WaitUntil(Guide.HasWorkingGuide);
        Node bag = Screens.MainUITask!.mWindow!.FindDeep("Goods")!;
        (float x, float y) = bag.LocalToGlobal(bag.Width / 2, bag.Height / 2);
        game.App.Click(x, y).Step(2);
        // Two seconds have passed, so the bag would be open by now if the tap had reached its
        // button.
        Assert.False(Screens.IsUIShow(ComDef.BackPackUI));
        Assert.True(Screens.IsUIShow(ComDef.PlotDialogue));
    }

    [Theory]
    [InlineData(ComDef.PlotDialogue)]
    [InlineData(ComDef.SceneDialogue)]
    public void Dialogue_ends_after_a_tap_on_the_last_line(string screen)
    {
        using var game = new MainScreenGame();
        // A counter also reveals if the callback runs twice, which a flag would hide.
        int endings = 0;
        Component dialogue = OpenDialogue(screen, onEnd: () => endings++);

        game.App.Step(1);
        game.Tap(dialogue.FindDeep("Next")!);
        game.App.Step(0.3);
        // OpenDialogue passes two lines, so the first tap must not end the dialogue yet.
        Assert.Equal(0, endings);
        Assert.True(Screens.IsUIShow(screen));

        // Let the second line settle, so that the next tap counts as a separate one and can end
        // the dialogue.
        game.App.Step(1);
        game.Tap(dialogue.FindDeep("Next")!);
        game.App.Step(0.3);
        Assert.Equal(1, endings);
        Assert.False(Screens.IsUIShow(screen));
    }

    [Theory]
    [InlineData(ComDef.PlotDialogue)]
    [InlineData(ComDef.SceneDialogue)]
    public void Dialogue_can_be_skipped(string screen)
    {
        using var game = new MainScreenGame();
        int endings = 0;
        Component dialogue = OpenDialogue(screen, onEnd: () => endings++);

        game.App.Step(1);
        game.Tap(dialogue.FindDeep("Skip")!);
        game.App.Step(0.3);
        // One tap on Skip must end the dialogue although its second line hasn't been shown, and it
        // must report the end just once.
        Assert.Equal(1, endings);
        Assert.False(Screens.IsUIShow(screen));
    }

    [Fact]
    public void Tap_that_began_before_the_target_was_highlighted_does_not_end_the_tutorial_step()
    {
        using BootedGame game = StartTutorialAt("0;1008;0");
        // The player keeps tapping at its interval, so a tap can coincide with the moment at which
        // a target gets highlighted. If the step ended without its target being used, the tutorial
        // would get stuck, and FollowUntil would fail after 25 seconds without a new action.
        new TutorialPlayer(game).FollowUntil(() => !Guide.GetRecordString().StartsWith("0;1008;"));
    }

    [Fact]
    public void Skipping_the_construction_of_a_building_also_skips_the_tutorials_that_wait_for_it()
    {
        using BootedGame game = StartTutorialAt("0;1004;0");
        var player = new TutorialPlayer(game);
        player.FollowUntil(() => TutorialPlayer.IsPointing);
        player.SkipTutorial();
        game.WaitUntil(() => !Guide.GetRecordString().StartsWith("0;1004;"));
        // The record jumps from 1004 to 1008. It must not stop at 1005, for example, which waits
        // for the farm that was never built.
        Assert.StartsWith("0;1008;0", Guide.GetRecordString());
    }

    [Fact]
    public void Tutorial_about_a_finished_building_waits_until_the_player_returns_to_the_city()
    {
        const int farmPlot = 101;
        using BootedGame game = StartTutorialAt("0;1006;0");
        AreaData plot = Player.cityModel.m_CityView!.GetAreaItemByAddress(farmPlot)!.m_Area;
        // Start the construction directly, without a tutorial that leads to it.
        Player.cityModel.OnClickStartBuild(plot, EMBuildingType.Farmland);
        // The mailbox covers the city, so the player counts as being elsewhere when the farm is
        // finished.
        Screens.Open(ComDef.MailBoxUI, push: true);
        game.WaitUntil(() => Player.cityData.m_BuildingDataDic.Values.Any(IsFinishedFarm));
        game.App.Step(1);
        // The farm has been finished for a second, but the tutorial must not point at a city that
        // is hidden.
        Assert.False(Guide.HasWorkingGuide());

        Screens.CloseUI(ComDef.MailBoxUI);
        game.WaitUntil(() => TutorialPlayer.IsPointing);

        // A building without a job is neither under construction nor being upgraded.
        static bool IsFinishedFarm(BuildingData building) => building is { m_AddressNumber: farmPlot, Job: null };
    }

    [Fact]
    public void Tutorial_about_an_upgrade_starts_as_soon_as_the_upgrade_screen_closes()
    {
        using BootedGame game = StartWithAllFeatures(warehouseLevel: 5);
        new TutorialPlayer(game).GoToCity();
        // With start: false, the tutorial is only made ready and waits for its trigger, which is
        // the upgrade started below.
        Guide.TestStartByID(FindTutorial("10|ByName|UpgradeSpeedupByItem").ParagraphID, start: false);
        Screens.Open(ComDef.UpgradeBuildingUITask, push: true, ("Open", FindBuilding(Warehouse)));
        game.App.Step(1);
        Panel<Component>(ComDef.UpgradeBuildingUITask).FindDeep("btnStartUpgrade")!.Press();
        game.App.Step(1);
        // One second has to be enough. This tutorial must not wait for the long break that
        // Next_tutorial_starts_after_a_break_in_the_city measures.
        Assert.True(Guide.HasWorkingGuide());
    }

    [Fact]
    public void Castle_upgrade_that_the_tutorial_has_paused_continues_when_the_tutorial_is_skipped()
    {
        using var game = new BootedGame();
        game.WaitUntilPlayable();
        BuildingData castle = SkipCastleUpgradeTutorial(game);
        int secondsLeft = castle.m_UpgradeRestTime;
        // The remaining time shrinks only while the job is running, so this condition can't be met
        // if the upgrade is still paused.
        game.WaitUntil(() => castle.m_UpgradeRestTime < secondsLeft);
        Assert.False(Guide.HasWorkingGuide());
    }

    [Fact]
    public void Only_the_castle_upgrade_in_the_tutorial_can_be_finished_for_free()
    {
        using var game = new BootedGame();
        game.WaitUntilPlayable();
        BuildingData castle = SkipCastleUpgradeTutorial(game);
        CityView city = Player.cityModel.m_CityView!;
        Node freeButton = city.GetAreaItemByAddress(castle.m_AddressNumber)!.FindDeep("Free")!;
        Assert.True(freeButton.Visible);

        // End the upgrade that belongs to the tutorial, so that the same castle can begin an
        // ordinary one. With 10,000 seconds left, that one is far from its end.
        castle.SpeedUpToFinish();
        castle.StartUpgrade(total: 10_000, rest: 10_000);
        // Update the building's view by hand, so that the button shows the state of the new job
        // when it's checked.
        city.FindItem(castle)!.Refresh();
        Assert.False(freeButton.Visible);
    }

    [Fact]
    public void Tutorial_does_not_pause_jobs_that_cost_diamonds_to_finish()
    {
        using var game = new BootedGame();
        game.WaitUntilPlayable();
        Guide.TestStartByID(CastleUpgrade, start: false);
        BuildingData castle = Player.cityData.m_MainCastleData!;
        castle.StartUpgrade(total: 10_000, rest: 10_000);
        // StartUpgrade was called on the data directly, so the test itself sends the event that
        // the tutorial waits for.
        EventManager.Brocast(EventNameConstant.EventBuildUpgrading, castle.m_AddressNumber);
        game.App.Step(5);
        Assert.True(Guide.HasWorkingGuide());
        // About 9,995 seconds are left after 5 seconds, and the limit allows one second of
        // tolerance. A paused job would still have about 10,000.
        Assert.InRange(castle.m_UpgradeRestTime, 1, 9_996);
    }

    [Fact]
    public void Tutorial_about_the_castle_does_not_start_for_other_buildings()
    {
        using var game = new BootedGame();
        game.WaitUntilPlayable();
        Guide.TestStartByID(CastleUpgrade, start: false);
        // The event is the right one, but it carries the warehouse's address instead of the
        // castle's.
        EventManager.Brocast(EventNameConstant.EventBuildUpgrading, Warehouse);
        Assert.False(Guide.HasWorkingGuide());
    }

    [Fact]
    public void Tap_on_the_rim_of_the_highlighted_area_is_ignored()
    {
        using var game = new BootedGame();
        var player = new TutorialPlayer(game);
        player.GoToCity();
        Guide.TestStartByID(1013, start: true);
        // Wait for both conditions: the ring of buttons has to exist, and the tutorial has to
        // highlight something.
        player.FollowUntil(() => Player.cityModel.m_CityView!.FindDeep("FunctionRing") != null && TutorialPlayer.IsPointing);

        // Without the overlay, this tap would close the buttons above the building.
        SkiaSharp.SKRect hole = Screens.GetTaskBaseByName(ComDef.GuideUI)!.mWindow!.FindDeep("Hole")!.GlobalRect;
        // Half a unit from the left edge is still inside the rectangle, so this tests the rim and
        // not the dark area around it.
        game.App.Click(hole.Left + 0.5f, hole.MidY).Step(1);
        Assert.True(TutorialPlayer.IsPointing);
    }

    [Fact]
    public void Escape_does_not_close_the_screen_that_a_tutorial_points_at()
    {
        using BootedGame game = StartWithAllFeatures(warehouseLevel: 6);
        var player = new TutorialPlayer(game);
        player.GoToCity();
        Guide.TestStartByID(FindTutorial("HeroInfoUITask|SkillAdd|0").ParagraphID, start: true);
        player.FollowUntil(() => Screens.IsUIShow(ComDef.HeroInfoUITask) && TutorialPlayer.IsPointing);

        // The highlighted control is on this screen, so closing it would leave the tutorial
        // without a target.
        game.App.Press(Key.Escape).Step(1);
        Assert.True(Screens.IsUIShow(ComDef.HeroInfoUITask));
        Assert.True(TutorialPlayer.IsPointing);
    }

    [Fact]
    public void Tap_between_the_parts_of_a_hero_card_does_not_count_as_a_tap_on_the_hero()
    {
        using var game = new BootedGame();
        game.WaitUntilPlayable();
        Screens.Open(ComDef.DevelopUITask, push: true);
        // The last piece selects one card of the list by the hero's ID.
        var target = new GuideTarget(GuideUITargetType.UI, $"DevelopUITask|HeroItem|{Askel}");
        game.WaitUntil(() => target.FindArea() != null);
        // The cards ignore taps until they have slid in.
        game.App.Step(0.5);

        // Scroll the card into view first, because IsHit looks up nodes by their position on the
        // screen.
        var card = (Develop.UI_HeroCard)Panel<Develop.UI_TeamPanel>(ComDef.DevelopUITask).ScrollToHero(Askel)!;
        SkiaSharp.SKRect picture = card.m_HeroCard.GlobalRect;
        SkiaSharp.SKRect button = card.m_BtnCompose.GlobalRect;
        Assert.True(IsHit(picture.MidY));
        Assert.True(IsHit(button.MidY));
        // This is the middle of the gap: if the picture ends at 200 and the button begins at 220,
        // the tap is at 210.
        Assert.False(IsHit((picture.Bottom + button.Top) / 2));

        // Finds the topmost node at a height, as a tap would, and asks the target whether that
        // node belongs to it. The button's centre serves as x for all three points.
        bool IsHit(float y) => target.IsHitBy(App.Current.Root.NodeAt(button.MidX, y)!);
    }

    [Fact]
    public void Tutorial_does_not_point_at_the_board_while_the_list_of_elements_covers_it()
    {
        using BootedGame game = StartTutorialAt("0;1012;0");
        PveFights.Enter(PveFights.ForNode(WorldMap.Instance.GetNodeById(FirstDungeon, 1)!.config));
        new TutorialPlayer(game).FollowUntil(() => FightUtil.Session.Model.gridType == EMGridType.Roll_Ing);

        // The player opens the list before the enemies arrive.
        UIPrefab.UI_FightView fight = FightUtil.FightContr.View!;
        fight.m_restrainBg.Click();
        // Leave enough time for the enemies to arrive, so that the list is the only thing that
        // holds the tutorial back.
        game.App.Step(5);
        Assert.False(TutorialPlayer.IsPointing);

        // A tap on the list closes it. The tutorial must then appear, which shows that it was
        // delayed and not dropped.
        fight.m_elementTips.Click();
        game.App.Step(1);
        Assert.True(TutorialPlayer.IsPointing);
    }

    [Fact]
    public void Tapping_repeatedly_during_the_lucky_draw_does_not_close_the_cards_before_the_tutorial_points_at_them()
    {
        using BootedGame game = StartTutorialAt("0;1009;0");
        // FollowUntil returns before the player taps the cards, so the taps in the loop are the
        // first ones on this screen.
        new TutorialPlayer(game).FollowUntil(() => Screens.IsUIShow(ComDef.LuckyObtainTipsUITask));
        for (int i = 0; i < 30; i++) game.App.Click(60, 700).Step(0.3);
        // The taps went on for about 9 seconds. If one of them had closed the cards, their step
        // would have lost its target.
        Assert.True(TutorialPlayer.IsPointing);
    }

    [Fact]
    public void Escape_does_not_close_the_screen_that_the_next_step_needs()
    {
        using BootedGame game = StartTutorialAt("0;1008;0");
        new TutorialPlayer(game).FollowUntil(() => Screens.IsUIShow(ComDef.LuckyObtainTipsUITask));
        // The new hero's card covers the list of heroes. Pressing the key again must not close the list as well.
        for (int i = 0; i < 60; i++) game.App.Press(Key.Escape).Step(0.1);
        // After about 6 seconds of key presses, the list must still be there for the tutorial to
        // point at.
        Assert.True(TutorialPlayer.IsPointing);
    }

    [Fact]
    public void Tutorial_can_add_a_hero_and_a_soldier_to_the_team()
    {
        const int role = 2005, soldier = 104001102, slot = 4;
        using var game = new PlayerGame(prepare: player =>
        {
            player.GiveHero(role);
            player.GiveSoldier(soldier, 1);
            FormationData team = FormationData.Create(player.Save.Teams[0]);
            // The hero is in the team from the start, so the commands have to move it. Teams store
            // heroId, the ID of the player's own copy, whereas mHeroId tells which hero it is.
            team.UpdateHelpHeroByIndex(0, player.Save.Heroes.Find(hero => hero.mHeroId == role)!.heroId);
            player.Save.Teams[0] = team.Team;
        });
        // Command 10 places a hero and 11 a soldier. The hero goes to slot 3 and then to slot 4,
        // where the soldier joins it.
        GuideManager.ProcessEndType($"10;{slot - 1};{role}|10;{slot};{role}|11;{slot};{soldier}");
        // The server replies in order, so the teams have been saved when this reply arrives.
        game.Online.Send<Server.GetHeroSkillCdInfoReply>(new Client.ClientMessage { getHeroSkillCdInfo = new() });

        game.Online.Server.Edit(player =>
        {
            FormationData team = FormationData.Create(player.Save.Teams[0]);
            int hero = team.heroList[slot];
            Assert.Equal(role, player.FindHero(hero)?.mHeroId);
            // The hero has been at index 0 and in slots 3 and 4, but only the last place may
            // remain.
            Assert.Single(team.heroList, other => other == hero);
            Assert.Equal(soldier, player.Save.Soldiers.Find(other => other.warriorId == team.soldierList[slot])?.mWarriorId);
        });
    }

    [Fact]
    public void All_tutorials_about_features_can_be_finished_without_a_refusal()
    {
        using BootedGame game = StartWithAllFeatures(warehouseLevel: 6);
        var player = new TutorialPlayer(game);
        player.GoToCity();
        // If the game or the server refuses what a tutorial asks for, a message says why.
        HashSet<string> messages = [];
        // Look after each step, because a message can disappear again before the route is
        // finished.
        game.App.Stepped += () =>
        {
            if (MainScreenGame.Tip is { } message) messages.Add(message);
        };

        // The introduction has its own tests and needs a new player, so route 0 is left out.
        foreach (GuideParagraphConfig tutorial in Tutorials.Where(tutorial => tutorial.ParagraphRoute != 0))
        {
            TriggerTutorial(tutorial);
            player.FollowUntil(() => IsRouteFinished(tutorial.ParagraphRoute));
            // A tutorial that starts with a wave can end in the middle of the fight, so leave the
            // fight before going home.
            bool isInFight = tutorial.Type == (int)GuideTriggerType.PveWaveStarted;
            if (isInFight) FightUtil.FightContr.ExitFight(bStayFight: false);
            // The next tutorial is triggered from the city, so each round has to end there.
            player.GoToCity();
        }
        Assert.Empty(messages);
    }

    [Fact]
    public void Tutorial_is_skipped_if_the_player_taps_its_target_first()
    {
        const string target = "MainUITask|ByName|Task";
        using var game = new BootedGame();
        new TutorialPlayer(game).GoToCity();
        GuideParagraphConfig tutorial = FindTutorial(target);
        Guide.TestStartByID(tutorial.ParagraphID, start: false);
        // The tutorial is ready but hasn't begun to point, so the player can get ahead of it.
        game.App.Step(1);
        Assert.False(IsRouteFinished(tutorial.ParagraphRoute));

        SkiaSharp.SKRect button = new GuideTarget(GuideUITargetType.UI, target).FindArea()!.Value;
        game.App.Click(button.MidX, button.MidY);
        // No step follows the click, so the tap itself has to complete the route.
        Assert.True(IsRouteFinished(tutorial.ParagraphRoute));
    }

    [Fact]
    public void Tutorial_about_a_building_is_skipped_if_the_player_opens_the_building_through_a_link()
    {
        using var game = new BootedGame();
        new TutorialPlayer(game).GoToCity();
        GuideParagraphConfig tutorial = FindTutorial("8|ByName|SoldierCampTrain");
        Guide.TestStartByID(tutorial.ParagraphID, start: false);
        Assert.False(IsRouteFinished(tutorial.ParagraphRoute));

        // The link leads to the building at address 8, the one in the tutorial's target, without a
        // tap on the building.
        VelkUtil.Goto("20;8");
        Assert.True(IsRouteFinished(tutorial.ParagraphRoute));
    }

    [Fact]
    public void Tutorial_does_not_start_while_a_building_is_selected()
    {
        using BootedGame game = StartWithAllFeatures(warehouseLevel: 6);
        new TutorialPlayer(game).GoToCity();
        Guide.TestStartByID(FindTutorial("MainUITask|ByName|Task").ParagraphID, start: false);
        Player.cityModel.SelectBuilding(FindBuilding(Warehouse));
        // This is longer than the break before a tutorial, which is over after 50 seconds at the
        // latest. So it's the selection that prevents the start.
        game.App.Step(60);
        Assert.False(Guide.HasWorkingGuide());

        Player.cityModel.ClearSelection();
        // The break has already passed, so a few seconds are enough once nothing is selected.
        game.App.Step(4);
        Assert.True(Guide.HasWorkingGuide());
    }

    [Fact]
    public void Next_tutorial_starts_after_a_break_in_the_city()
    {
        using BootedGame game = StartWithAllFeatures(warehouseLevel: 6);
        var player = new TutorialPlayer(game);
        player.GoToCity();
        GuideParagraphConfig missions = FindTutorial("MainUITask|ByName|Task");
        Guide.TestStartByID(missions.ParagraphID, start: true);
        player.FollowUntil(() => IsRouteFinished(missions.ParagraphRoute));

        Guide.TestStartByID(FindTutorial("MainUITask|ByName|Mail").ParagraphID, start: false);
        // The first tutorial has led the player to the missions, away from the city. Time spent
        // there must not count towards the break.
        game.App.Step(60);
        player.GoToCity();
        game.App.Step(40);
        // The break is counted from the return to the city: 40 seconds are too short, and 50 are
        // enough.
        Assert.False(Guide.HasWorkingGuide());
        game.App.Step(10);
        Assert.True(Guide.HasWorkingGuide());
    }

    [Fact]
    public void Tutorial_ends_if_its_target_does_not_appear()
    {
        using BootedGame game = StartWithAllFeatures(warehouseLevel: 6);
        var player = new TutorialPlayer(game);
        player.GoToCity();
        Guide.TestStartByID(FindTutorial("HeroInfoUITask|SkillAdd|0").ParagraphID, start: true);
        player.FollowUntil(() => Screens.IsUIShow(ComDef.DevelopUITask));
        // The way to the hero's details leads through this screen, so the next target can't appear
        // any more.
        Screens.CloseUI(ComDef.DevelopUITask);

        // The guide must still be patient after 20 seconds, in case a screen is slow to open, but
        // it has to give up within 40.
        game.App.Step(20);
        Assert.True(Guide.HasWorkingGuide());
        game.App.Step(20);
        Assert.False(Guide.HasWorkingGuide());
    }

    [Fact]
    public void Tutorial_about_speeding_up_jobs_does_not_start_if_the_job_can_be_finished_for_free()
    {
        using BootedGame game = StartWithAllFeatures(warehouseLevel: 1);
        new TutorialPlayer(game).GoToCity();
        BuildingData warehouse = FindBuilding(Warehouse);
        TriggerTutorial(Tutorials.First(tutorial => tutorial.Value1 == $"{Warehouse};1"));
        // The job has become short enough to be finished for free, so there is no reason to
        // explain how to speed it up.
        game.WaitUntil(() => warehouse.IsFreeToFinish);
        Assert.False(Guide.HasWorkingGuide());

        Player.cityModel.OnClickFreeBtn(warehouse.m_InstanceID);
        game.WaitUntil(() => warehouse.Job == null);
        Player.cityModel.OnClickInstantUpgrade(warehouse);
        // The level rises from 1 to 2 with the free finish and to 3 with the instant upgrade.
        // Neither may set off the tutorial.
        game.WaitUntil(() => warehouse.m_Level == 3);
        Assert.False(Guide.HasWorkingGuide());
    }

    [Fact]
    public void Pop_ups_wait_for_the_end_of_a_tutorial()
    {
        using BootedGame game = StartWithAllFeatures(warehouseLevel: 6);
        var player = new TutorialPlayer(game);
        player.GoToCity();
        // This tutorial only shows text.
        GuideParagraphConfig tutorial = Tutorials.First(tutorial => tutorial.Value1 == "15");
        TriggerTutorial(tutorial);

        bool isPopUpOpened = false;
        // The action is added while the tutorial is running, so it has to be kept for later.
        // Returning null means that it opens no screen of its own.
        Screens.AddMainPopupAction(() =>
        {
            isPopUpOpened = true;
            return null;
        });
        Assert.False(isPopUpOpened);

        player.FollowUntil(() => IsRouteFinished(tutorial.ParagraphRoute));
        game.App.Step(1);
        Assert.True(isPopUpOpened);
    }

    /// <param name="progress">The route, the tutorial's ID, and the point from which to resume it, such as "0;1003;0".</param>
    private static BootedGame StartTutorialAt(string progress, string? folder = null)
    {
        var game = new BootedGame(folder, isNew: true);
        // Change the save before waiting, so that the client finds this progress when it loads the
        // player.
        game.Server.Edit(player => player.Save.User.newbieHelpConfigId = progress);
        return game.WaitUntilPlayable();
    }

    /// <summary>Starts the game for a player who has played for a month.</summary>
    private static BootedGame StartWithAllFeatures(int warehouseLevel)
    {
        var game = new BootedGame();
        game.Server.Edit(player =>
        {
            player.SimulateProgress(days: 30);
            // Set the level after the simulation, which could otherwise overwrite it.
            player.Save.City.Buildings.Find(building => building.baseId == Warehouse)!.level = warehouseLevel;
        });
        // Skip the daily greeting, because it would cover the main screen.
        App.Current.Store.SetInt(PlayerPrefsKey.VipLogin, (int)EngineUtil.GetSystemTime());
        // The game may still be loading here. The callers go to the city first, which waits for
        // it.
        return game;
    }

    /// <summary>
    /// Opens the dialogue with the first two lines of the table that belongs to its screen, which
    /// is the least that has both a line to continue from and a last one.
    /// </summary>
    private static Component OpenDialogue(string screen, Action onEnd)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        IEnumerable<int> lines = screen == ComDef.PlotDialogue
            ? config.GuideStoryTalkConfigs.Value!.Keys
            : config.GuideSceneTalkConfigs.Value!.Values.Where(line => line.HeroID > 0).Select(line => line.ID);
        // The dialogue has to close itself at the end, because the tests check that its screen is
        // gone.
        var dialogue = new DialogueUIParam([.. lines.Take(2)], onEnd, m_NotCloseSelf: false);
        Screens.Open(screen, push: false, ("param", dialogue));
        return Panel<Component>(screen);
    }

    /// <summary>Starts an upgrade of the castle and skips the tutorial that explains it.</summary>
    private static BuildingData SkipCastleUpgradeTutorial(BootedGame game)
    {
        BuildingData castle = Player.cityData.m_MainCastleData!;
        // Make the tutorial ready before the upgrade begins, or it would miss its trigger. The
        // returned castle is still being upgraded.
        Guide.TestStartByID(CastleUpgrade, start: false);
        Player.cityModel.OnClickUpgradeBuilding(castle);
        new TutorialPlayer(game).SkipTutorial();
        return castle;
    }

    /// <summary>Does what triggers a tutorial, such as upgrading a building or entering a fight.</summary>
    private static void TriggerTutorial(GuideParagraphConfig tutorial)
    {
        var type = (GuideTriggerType)tutorial.Type;
        int[] condition = CellParser.ParseInts(tutorial.Value1);
        bool needsUpgrade = type == GuideTriggerType.BuildUpgrading;
        // The type is compared first, so condition[1] isn't read for tutorials whose condition has
        // a single number, such as "15".
        bool isInFirstDungeon = type is GuideTriggerType.PveAfterLoad or GuideTriggerType.PveShowWinResult
            && condition[1] == FirstDungeon;
        bool needsFight = type == GuideTriggerType.PveWaveStarted || isInFirstDungeon;

        // Without an upgrade or a fight to set it off, the tutorial starts right here. Otherwise
        // it's only made ready, and the action that follows triggers it.
        Guide.TestStartByID(tutorial.ParagraphID, start: !needsUpgrade && !needsFight);
        if (needsUpgrade) Player.cityModel.OnClickUpgradeBuilding(FindBuilding(condition[0]));
        if (needsFight) PveFights.Enter(PveFights.ForNode(WorldMap.Instance.GetNodeById(condition[1], condition[2])!.config));
    }

    /// <summary>Returns the tutorial that ends by pointing at this target.</summary>
    private static GuideParagraphConfig FindTutorial(string target)
    {
        int step = ConfigDataMgr.Instance.GuideForcedClickConfigs.Value!.Values.First(row => row.Target == target).ForcedID;
        // The semicolon makes the whole ID count: step 57 matches content that ends with ";57",
        // but not with ";157". First throws if there is no such tutorial.
        return Tutorials.First(tutorial => tutorial.GuideContent.EndsWith($";{step}"));
    }

    private static BuildingData FindBuilding(int address) =>
        Player.cityData.m_BuildingDataDic.Values.First(building => building.m_AddressNumber == address);

    /// <summary>
    /// In "0;1013;0|1;1016;99", route 1 is finished and route 0 isn't. The semicolon after the
    /// number keeps route 1 from matching route 10.
    /// </summary>
    private static bool IsRouteFinished(int route) =>
        Guide.GetRecordString().Split('|').Any(record => record.StartsWith($"{route};") && record.EndsWith(";99"));
}
