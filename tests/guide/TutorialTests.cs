using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public class TutorialTests
{
    private const int Warehouse = 10, FirstDungeon = 201010001, Askel = 2016;

    private static GuideManager Guide => GuideManager.Instance;
    private static PlayerContext Player => PlayerContext.Instance;

    [Theory]
    [InlineData(0.4)]
    [InlineData(0.6)]
    [InlineData(0.7)]
    public void A_new_player_learns_the_first_steps_by_tapping_where_Tuva_points(double beat)
    {
        using var game = new BootedGame(isNew: true);
        // Loading takes real time, which a busy machine stretches.
        game.WaitUntil(Guide.HasWorkingGuide);
        new Pupil(game, beat).FollowUntil(() => HasLearned(0));
        Assert.True(Player.cityData.GetBuildingNumByType(EMBuildingType.Farmland) > 0);
        Assert.Equal(4, Player.formationModel.GetDefaultFormationData().heroList.Count(hero => hero > 0));
        Assert.Equal(2, Player.cityData.m_MainCastleData!.m_Level);
        // He has left the way to fight as it was proposed.
        Assert.Equal(EmOperation.Slide, PlayerContext.UserBase.fightOperation);
    }

    /// <summary>Work that was to be told ends while the player is away.</summary>
    [Theory]
    [InlineData("0;1005;0", 101, EMBuildingType.Farmland, 1)]
    [InlineData("0;1013;0", 1, EMBuildingType.MainCastle, 2)]
    [InlineData("0;1014;0", 1, EMBuildingType.MainCastle, 2)]
    public void The_first_steps_go_on_when_work_has_ended_meanwhile(string record, int plot, EMBuildingType type, int level)
    {
        using var game = new BootedGame(isNew: true);
        game.Server.Edit(player =>
        {
            player.Save.User.newbieHelpConfigId = record;
            List<Common.Building> buildings = player.Save.City.Buildings;
            buildings.RemoveAll(building => building.baseId == plot);
            buildings.Add(new() { id = player.NewId(), baseId = plot, buildingId = (int)type, level = level });
        });
        game.WaitUntilPlayable();
        new Pupil(game).FollowUntil(() => Guide.HasWorkingGuide());
        Assert.DoesNotContain(record, Guide.GetRecordString());
        game.WaitUntil(() => UIManager.Instance.GetTaskBaseByName(ComDef.GuideUI) is GuideUITask { IsPointing: true });
    }

    /// <summary>Of the lessons that were there when he last played, one is gone and others have come.</summary>
    [Fact]
    public void A_player_goes_on_where_he_stopped_though_the_lessons_have_changed()
    {
        using var game = new PlayerGame();
        Guide.InitCurrentCompleteID(7, "0;500;99|1;1016;99|77;1;99");
        Assert.StartsWith("0;1001;0|1;1016;99|2;1017;0|", Guide.GetRecordString());
    }

    [Fact]
    public void The_first_steps_dont_wait_for_a_fight_that_is_won()
    {
        using var game = new BootedGame(isNew: true);
        game.Server.Edit(player =>
        {
            player.Save.User.newbieHelpConfigId = "0;1012;0";
            player.GetDungeonProgress(FirstDungeon).Stars.Add(3);
        });
        game.WaitUntilPlayable();
        game.App.Step(3);
        Assert.StartsWith("0;1013;0", Guide.GetRecordString());
    }

    /// <summary>The second time he would have to pay.</summary>
    [Fact]
    public void Who_closes_the_game_during_his_free_draw_isnt_led_to_another_one()
    {
        string folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
        using (var game = new BootedGame(folder, isNew: true))
        {
            game.Server.Edit(player => player.Save.User.newbieHelpConfigId = "0;1009;0");
            game.WaitUntilPlayable();
            new Pupil(game).FollowUntil(() => UIManager.Instance.IsUIShow(ComDef.LuckyObtainTipsUITask));
        }
        using (var again = new BootedGame(folder, isNew: true))
        {
            again.WaitUntil(Guide.HasWorkingGuide);
            Assert.StartsWith("0;1010;", Guide.GetRecordString());
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Who_chooses_to_tap_in_fights_isnt_asked_to_slide()
    {
        using var game = new BootedGame(isNew: true);
        game.Server.Edit(player => player.Save.User.newbieHelpConfigId = "0;1010;0");
        game.WaitUntilPlayable();
        var pupil = new Pupil(game);
        pupil.FollowUntil(() => UIManager.Instance.IsUIShow(ComDef.GuideFightModeSelect));
        var choice = Panel<Guide.UI_GuideSelect>(ComDef.GuideFightModeSelect);
        choice.m_Model1.Click();
        choice.m_Sure0.Click();
        pupil.FollowUntil(() => Guide.GetRecordString().StartsWith("0;1013;"));
        Assert.Equal(EmOperation.Click, PlayerContext.UserBase.fightOperation);
    }

    [Fact]
    public void Two_quick_taps_take_only_the_words_that_the_player_has_read()
    {
        using var game = new BootedGame(isNew: true);
        // Who has left the game in his very first fight begins anew.
        game.Server.Edit(player => player.Save.User.newbieHelpConfigId = "0;1003;0");
        game.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.SceneDialogue) && !GameSceneMgr.AreCloudsClosed);
        game.App.Step(1);
        // All words are there at once, so he soon goes on.
        TapTwice(0.5);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.SceneDialogue));
        TapTwice();
        Assert.Equal("lesson-arrival-1", Spoken());
        TapTwice();
        Assert.Equal("lesson-arrival-2", Spoken());

        void TapTwice(double rest = 1.5)
        {
            game.App.Click(375, 667).Step(0.1);
            game.App.Click(375, 667).Step(rest);
        }

        static string Spoken() => ((UIIntentCustom)UIManager.Instance.GetTaskBaseByName(ComDef.GuideUI)!.Intent!)
            .GetClassParam<GuideUIParam>("param")!.m_Config.GuideDescription;
    }

    [Theory]
    [InlineData(ComDef.PlotDialogue)]
    [InlineData(ComDef.SceneDialogue)]
    public void A_tap_on_the_last_words_of_a_talk_ends_it_and_lets_go_on_what_waited(string screen)
    {
        using var game = new MainScreenGame();
        ConfigDataMgr config = ConfigDataMgr.Instance;
        int[] lines = screen == ComDef.PlotDialogue ? [.. config.GuideStoryTalkConfigs.Value!.Keys.Take(2)]
            : [.. config.GuideSceneTalkConfigs.Value!.Values.Where(line => line.HeroID > 0).Select(line => line.ID).Take(2)];
        int ends = 0;
        Node talk = Begin();
        foreach (int ended in (int[])[0, 1])
        {
            game.App.Step(1);
            game.Tap(talk.FindDeep("Next")!);
            game.App.Step(0.3);
            Assert.Equal((ended, ended == 0), (ends, UIManager.Instance.IsUIShow(screen)));
        }

        // Who has no time for it needn't read any.
        talk = Begin();
        game.App.Step(1);
        game.Tap(talk.FindDeep("Skip")!);
        game.App.Step(0.3);
        Assert.Equal((2, false), (ends, UIManager.Instance.IsUIShow(screen)));

        Node Begin()
        {
            var param = new DialogueUIParam(lines, () => ends++, false);
            UIManager.Instance.Open(screen, push: false, ("param", param));
            return Panel<Component>(screen);
        }
    }

    /// <summary>The finger of this player comes down while the screen is still blocked, and leaves when Tuva points.</summary>
    [Fact]
    public void A_tap_that_began_too_early_ends_no_step()
    {
        using var game = new BootedGame(isNew: true);
        game.Server.Edit(player => player.Save.User.newbieHelpConfigId = "0;1008;0");
        game.WaitUntilPlayable();
        new Pupil(game).FollowUntil(() => !Guide.GetRecordString().StartsWith("0;1008;"));
    }

    [Fact]
    public void Who_skips_how_to_build_is_taught_all_the_rest()
    {
        using var game = new BootedGame(isNew: true);
        game.Server.Edit(player => player.Save.User.newbieHelpConfigId = "0;1004;0");
        var pupil = new Pupil(game);
        game.WaitUntilPlayable();
        pupil.FollowUntil(() => UI.UIManager.Instance.GetTaskBaseByName(ComDef.GuideUI) is GuideUITask { IsPointing: true });
        pupil.Skip();
        game.WaitUntil(() => !Guide.GetRecordString().StartsWith("0;1004;"));
        Assert.StartsWith("0;1008;0", Guide.GetRecordString());
    }

    [Fact]
    public void Work_that_a_lesson_holds_up_goes_on_when_the_player_skips_it()
    {
        using var game = new BootedGame();
        var pupil = new Pupil(game);
        game.WaitUntilPlayable();
        Guide.TestStartByID(1014, start: false);
        BuildingData castle = Player.cityData.m_MainCastleData!;
        Player.cityModel.OnClickUpgradeBuilding(castle);
        pupil.Skip();
        int rest = castle.m_UpgradeRestTime;
        game.WaitUntil(() => castle.m_UpgradeRestTime < rest);
        Assert.False(Guide.HasWorkingGuide());

        // What the lesson offered for nothing isn't offered for the next job.
        Node offer = Player.cityModel.m_CityView!.GetAreaItemByAddress(castle.m_AddressNumber)!.FindDeep("Free")!;
        Assert.True(offer.Visible);
        castle.SpeedUpToFinish();
        castle.StartUpgrade(total: 10_000, rest: 10_000);
        Player.cityModel.m_CityView.ItemOf(castle)!.Refresh();
        Assert.False(offer.Visible);
    }

    [Fact]
    public void Work_that_costs_diamonds_goes_on_though_a_lesson_would_end_it_for_nothing()
    {
        using var game = new BootedGame();
        game.WaitUntilPlayable();
        Guide.TestStartByID(1014, start: false);
        BuildingData castle = Player.cityData.m_MainCastleData!;
        // It is about the castle only.
        EventManager.Brocast(EventNameConstant.EventBuildUpgrading, Warehouse);
        Assert.False(Guide.HasWorkingGuide());
        castle.StartUpgrade(total: 10_000, rest: 10_000);
        EventManager.Brocast(EventNameConstant.EventBuildUpgrading, castle.m_AddressNumber);
        game.App.Step(5);
        Assert.True(Guide.HasWorkingGuide());
        Assert.InRange(castle.m_UpgradeRestTime, 1, 9_996);
    }

    /// <summary>Such a tap would close the buttons over the building, and end the lesson with them.</summary>
    [Fact]
    public void A_tap_on_the_rim_of_a_lessons_opening_leads_nowhere()
    {
        using var game = new BootedGame();
        var pupil = new Pupil(game);
        pupil.GoHome();
        Guide.TestStartByID(1013, start: true);
        pupil.FollowUntil(() => PlayerContext.Instance.cityModel.m_CityView!.FindDeep("FunctionRing") != null && IsPointing());
        SkiaSharp.SKRect opening = UIManager.Instance.GetTaskBaseByName(ComDef.GuideUI)!.mWindow!.FindDeep("Hole")!.GlobalRect;
        game.App.Click(opening.Left + 0.5f, opening.MidY).Step(1);
        Assert.True(IsPointing());

        static bool IsPointing() => UIManager.Instance.GetTaskBaseByName(ComDef.GuideUI) is GuideUITask { IsPointing: true };
    }

    /// <summary>Else the lesson would go on without the hero whom it needs next.</summary>
    [Fact]
    public void A_tap_that_falls_between_the_parts_of_a_card_is_no_answer()
    {
        using var game = new BootedGame();
        game.WaitUntilPlayable();
        UIManager.Instance.Open(ComDef.DevelopUITask, push: true);
        var target = new GuideTarget(GuideUITargetType.UI, $"DevelopUITask|HeroItem|{Askel}");
        game.WaitUntil(() => target.Find() != null);
        // The cards take touches when they have come in.
        game.App.Step(0.5);
        var panel = Panel<Develop.UI_TeamPanel>(ComDef.DevelopUITask);
        var card = (Develop.UI_HeroCard)panel.ScrollToHero(Askel)!;
        SkiaSharp.SKRect picture = card.m_HeroCard.GlobalRect, button = card.m_BtnCompose.GlobalRect;
        Assert.Equal((true, false, true), (IsHit(picture.MidY), IsHit((picture.Bottom + button.Top) / 2), IsHit(button.MidY)));

        bool IsHit(float y) => target.IsHit(App.Current.Root.NodeAt(button.MidX, y)!);
    }

    [Fact]
    public void A_lesson_puts_a_hero_and_his_soldier_into_the_team_that_goes_into_fights()
    {
        const int role = 2005, soldier = 104001102, place = 4;
        using var game = new PlayerGame(prepare: player =>
        {
            player.GiveHero(role);
            player.GiveSoldier(soldier, 1);
            FormationData team = FormationData.Create(player.Save.Teams[0]);
            team.UpdateHelpHeroByIndex(0, player.Save.Heroes.Find(hero => hero.mHeroId == role)!.heroId);
            player.Save.Teams[0] = team.Team;
        });
        GuideManager.ProcessEndType($"10;{place - 1};{role}|10;{place};{role}|11;{place};{soldier}");
        // A question that nobody else asks: its answer comes after the teams were saved.
        game.Online.Send<Server.GetHeroSkillCdInfoReply>(new Client.ClientMessage { getHeroSkillCdInfo = new() });
        game.Online.Server.Edit(player =>
        {
            FormationData team = FormationData.Create(player.Save.Teams[0]);
            Assert.Equal(role, player.FindHero(team.heroList[place])?.mHeroId);
            Assert.Single(team.heroList, hero => hero == team.heroList[place]);
            Assert.Equal(soldier, player.Save.Soldiers.Find(held => held.warriorId == team.soldierList[place])?.mWarriorId);
        });
    }

    [Fact]
    public void Every_later_lesson_finds_what_it_points_at()
    {
        using BootedGame game = Grown(warehouse: 6);
        var pupil = new Pupil(game);
        pupil.GoHome();
        foreach (GuideParagraphConfig lesson in ConfigDataMgr.Instance.GuideParagraphConfigs.Value!.Values)
        {
            if (lesson.ParagraphRoute == 0) continue;
            Begin(lesson);
            pupil.FollowUntil(() => HasLearned(lesson.ParagraphRoute));
            if (lesson.Type == (int)GuideTriggerType.PveWaveStarted) FightUtil.FightContr.ExitFight(false);
            pupil.GoHome();
        }
    }

    [Fact]
    public void What_a_player_finds_alone_is_taught_no_more()
    {
        using var game = new BootedGame();
        new Pupil(game).GoHome();
        GuideParagraphConfig missions = LessonOf("MainUITask|ByName|Task");
        Guide.TestStartByID(missions.ParagraphID, start: false);
        game.App.Step(1);
        Assert.False(HasLearned(missions.ParagraphRoute));
        SkiaSharp.SKRect button = new GuideTarget(GuideUITargetType.UI, "MainUITask|ByName|Task").Find()!.Value;
        game.App.Click(button.MidX, button.MidY);
        Assert.True(HasLearned(missions.ParagraphRoute));

        GuideParagraphConfig camp = LessonOf("8|ByName|SoldierCampTrain");
        Guide.TestStartByID(camp.ParagraphID, start: false);
        Assert.False(HasLearned(camp.ParagraphRoute));
        // Missions lead there without the button over the camp.
        VelkUtil.Goto("20;8");
        Assert.True(HasLearned(camp.ParagraphRoute));
    }

    [Fact]
    public void A_lesson_comes_when_the_player_has_had_time_for_himself_and_lets_go_of_his_building()
    {
        using BootedGame game = Grown(warehouse: 6);
        var pupil = new Pupil(game);
        pupil.GoHome();
        GuideParagraphConfig missions = LessonOf("MainUITask|ByName|Task"), mail = LessonOf("MainUITask|ByName|Mail");
        Guide.TestStartByID(missions.ParagraphID, start: false);
        Player.cityModel.SelectBuilding(BuildingAt(Warehouse));
        game.App.Step(60);
        Assert.False(Guide.HasWorkingGuide());
        Player.cityModel.ClearSelection();
        game.App.Step(4);
        Assert.True(Guide.HasWorkingGuide());

        pupil.FollowUntil(() => HasLearned(missions.ParagraphRoute));
        Guide.TestStartByID(mail.ParagraphID, start: false);
        game.App.Step(60);
        pupil.GoHome();
        game.App.Step(40);
        Assert.False(Guide.HasWorkingGuide());
        game.App.Step(10);
        Assert.True(Guide.HasWorkingGuide());
    }

    [Fact]
    public void A_lesson_whose_target_is_gone_ends_by_itself()
    {
        using BootedGame game = Grown(warehouse: 6);
        var pupil = new Pupil(game);
        pupil.GoHome();
        Guide.TestStartByID(LessonOf("HeroInfoUITask|SkillAdd|0").ParagraphID, start: true);
        pupil.FollowUntil(() => UIManager.Instance.IsUIShow(ComDef.DevelopUITask));
        UIManager.Instance.CloseUI(ComDef.DevelopUITask);
        game.App.Step(20);
        Assert.True(Guide.HasWorkingGuide());
        game.App.Step(20);
        Assert.False(Guide.HasWorkingGuide());
    }

    [Fact]
    public void Tuva_keeps_quiet_about_saving_time_while_a_building_is_done_at_once()
    {
        using BootedGame game = Grown(warehouse: 1);
        new Pupil(game).GoHome();
        Begin(ConfigDataMgr.Instance.GuideParagraphConfigs.Value!.Values.First(lesson => lesson.Value1 == $"{Warehouse};1"));
        game.WaitUntil(() => BuildingAt(Warehouse).IsFreeToFinish);
        Assert.False(Guide.HasWorkingGuide());
        Player.cityModel.OnClickFreeBtn(BuildingAt(Warehouse).m_InstanceID);
        game.WaitUntil(() => BuildingAt(Warehouse).Job == null);
        Player.cityModel.OnClickInstantUpgrade(BuildingAt(Warehouse));
        game.WaitUntil(() => BuildingAt(Warehouse).m_Level == 3);
        Assert.False(Guide.HasWorkingGuide());
    }

    [Fact]
    public void News_that_comes_during_a_lesson_shows_after_it()
    {
        using BootedGame game = Grown(warehouse: 6);
        var pupil = new Pupil(game);
        pupil.GoHome();
        // Tuva only talks about heirs.
        GuideParagraphConfig lesson = ConfigDataMgr.Instance.GuideParagraphConfigs.Value!.Values.First(row => row.Value1 == "15");
        Begin(lesson);
        bool isTold = false;
        UI.UIManager.Instance.AddMainPopupAction(() =>
        {
            isTold = true;
            return null;
        });
        pupil.FollowUntil(() => HasLearned(lesson.ParagraphRoute));
        game.App.Step(1);
        Assert.True(isTold);
    }

    /// <summary>A player after a month, to whom everything is open.</summary>
    private static BootedGame Grown(int warehouse)
    {
        var game = new BootedGame();
        game.Server.Edit(player =>
        {
            player.SimulateProgress(days: 30);
            player.Save.City.Buildings.Find(building => building.baseId == Warehouse)!.level = warehouse;
        });
        // The day's greeting would cover whatever is tapped.
        App.Current.Store.SetInt(PlayerPrefsKey.VipLogin, (int)EngineUtil.GetSystemTime());
        return game;
    }

    /// <summary>Brings the moment of a lesson about where it needs one: work on a building, or a fight.</summary>
    private static void Begin(GuideParagraphConfig lesson)
    {
        int[] moment = CellParser.ParseInts(lesson.Value1);
        bool isWork = lesson.Type == (int)GuideTriggerType.BuildUpgrading;
        bool isFight = lesson.Type == (int)GuideTriggerType.PveWaveStarted
            || lesson.Type is (int)GuideTriggerType.PveAfterLoad or (int)GuideTriggerType.PveShowWinResult
            && moment[1] == FirstDungeon;
        Guide.TestStartByID(lesson.ParagraphID, start: !isWork && !isFight);
        if (isWork) Player.cityModel.OnClickUpgradeBuilding(BuildingAt(moment[0]));
        if (isFight) PveFights.Enter(PveFights.ForNode(WorldMap.Instance.GetNodeById(moment[1], moment[2])!.config));
    }

    /// <summary>The lesson that ends by pointing at something.</summary>
    private static GuideParagraphConfig LessonOf(string target)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        int step = config.GuideForcedClickConfigs.Value!.Values.First(row => row.Target == target).ForcedID;
        return config.GuideParagraphConfigs.Value!.Values.First(row => row.GuideContent.EndsWith($";{step}"));
    }

    private static BuildingData BuildingAt(int plot) =>
        Player.cityData.m_BuildingDataDic.Values.First(building => building.m_AddressNumber == plot);

    private static bool HasLearned(int route) =>
        Guide.GetRecordString().Split('|').Any(item => item.StartsWith($"{route};") && item.EndsWith(";99"));
}
