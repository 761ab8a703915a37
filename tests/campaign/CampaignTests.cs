using Common;
using PVE;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The campaign map, its fights and the Daily Trials, with the local server behind them.</summary>
[Collection("Game")]
public sealed class CampaignTests : IDisposable
{
    private const CURRENCY_TYPE Vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, Experience = CURRENCY_TYPE.CURRENCY_TYPE_EXP;
    private const int VigorCost = 6;

    private readonly MainScreenGame _game = new(game =>
    {
        game.Give(Vigor, 100);
        game.GiveItem(CampaignRules.SweepTicket, 20);
        game.Save.User.level = TrialWindow.UnlockLevel;
        // All nodes of the first dungeon are won, except for the last.
        game.GetDungeonProgress(GetFirstDungeon(game.Config)).Stars.AddRange([3, 3, 2, 3, 3, 3]);
    });

    private static WorldMap Map => WorldMap.Instance;
    private static UIManager Screens => UIManager.Instance;
    private static int Dungeon => GetFirstDungeon(ConfigDataMgr.Instance);
    private HeadlessApp App => _game.App;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Victory_unlocks_the_next_dungeon_and_returns_to_the_map()
    {
        // Item sources load the nodes of a dungeon that's still locked.
        ItemSources.Instance.Load(new(1, Dungeon + 1, 1));
        SetAmount(Vigor, VigorCost);
        GoToMap();
        _game.Tap(GetTutorialTarget(ComDef.PVEUITask, "ListItem", "0"));
        _game.Online.WaitUntil(() => Panel<UI_NodeListPanel>(ComDef.NodeListPanel).GetListItem(6) != null);
        App.Step(1);
        _game.Tap(GetTutorialTarget(ComDef.NodeListPanel, "ListItemEnter", "6"));
        App.Step(1);
        Win(ComDef.NodeDetailPanel, stars: 2);
        _game.Online.WaitUntil(() => Map.GetDungeonById(Dungeon)!.star == 19 && Map.GetNodeById(Dungeon, 7)!.IsPassed);
        App.Step(3);
        _game.Tap(Panel<UI_PveWin>(ComDef.PveWinUITask).m_Again);
        App.Step(1);
        SetAmount(Vigor, VigorCost);
        Dictionary<int, int> before = GetBelongings();
        Win(ComDef.NodeDetailPanel);
        _game.Online.WaitUntil(() => Map.GetDungeonById(Dungeon)!.star == 20);

        App.Step(3);
        UI_PveWin result = Panel<UI_PveWin>(ComDef.PveWinUITask);
        Assert.Equal(
            GetChangesSince(before).Where(change => change.Id != (int)Experience && change.Count > 0)
                .Select(change => change.Count).Order(),
            result.m_ResList.Children.Cast<UI_ResCell>().Select(cell => int.Parse(cell.m_ShuLiang.Text))
                .Concat(GetItems(result.m_ItemList2.m_ItemList).Select(item => item.Count)).Order());
        Assert.Equal($"{GetChangesSince(before).Single(change => change.Id == (int)Experience).Count}", result.m_EmpiricalValue.Text);
        _game.Tap(Panel<UI_PveWin>(ComDef.PveWinUITask).m_Confirm);
        App.Step(1);
        Assert.False(Screens.IsUIShow(ComDef.NodeDetailPanel) || Screens.IsUIShow(ComDef.FightUITask));
        _game.Tap(Panel<UI_NodeListPanel>(ComDef.NodeListPanel).m_ButtonClose);
        App.Step(1);
        Assert.True(_game.MainPanel.m_MainBoard.m_BackHome.VisibleInTree);
        var won = (UI_DungeonBtn)GetTutorialTarget(ComDef.PVEUITask, "ListItem", "0");
        Assert.Equal(("20/21", false, true), (won.m_StarNumber.m_StarT.Text, won.m_Sward.Visible, won.m_TipRing.Visible));
        var next = (UI_DungeonBtn)GetTutorialTarget(ComDef.PVEUITask, "ListItem", "1");
        Assert.Equal((true, true, false), (
            next.VisibleInTree, next.m_Sward.Visible, next.m_TipRing.Visible || next.m_Unlock.Visible));
        _game.Tap(next);
        App.Step(2);
        Assert.False(((UI_Node)GetTutorialTarget(ComDef.NodeListPanel, "ListItem", "0")).m_Black.Visible);
    }

    [Fact]
    public void Star_chests_and_first_victories_bring_the_rewards_shown_and_only_once()
    {
        // Some servers leave it to the game to unlock the chests.
        _game.Online.Server.Faults.EditReply = answer =>
        {
            if (answer.getPveDungeonReply?.dungeonList[0] is { rewardLast: RECEIVE_STATUS.STATUS_RECEIVABLE } first)
                first.rewardLast = RECEIVE_STATUS.STATUS_UNRECEIVE;
        };
        GoToMap();
        _game.Tap(GetTutorialTarget(ComDef.PVEUITask, "ListItem", "0"));
        App.Step(1);
        UI_NodeListPanel list = Panel<UI_NodeListPanel>(ComDef.NodeListPanel);
        Text[] marks = [list.m_Star, list.m_StarMax, list.m_StarGreen, list.m_StarPurple, list.m_StarGold];
        Assert.Equal(["17", "/21", "4", "10", "21"], marks.Select(text => text.Text));
        UI_Node almost = list.GetListItem(2)!;
        Assert.Equal((true, true, false), (almost.m_Star1.Visible, almost.m_Star2.Visible, almost.m_Star3.Visible));
        _game.Tap(list.m_Chest2);
        UI_RewardBoard board = list.Children.OfType<UI_RewardBoard>().Single();
        Assert.Equal(("17", "/21"), (board.m_GetStar.Text, board.m_NeedStar.Text));
        (int, int)[] promised = GetItems(board.m_ItemList.m_ItemList);
        _game.Tap(board.m_CloseBlue);

        _game.Online.Server.Edit(game => game.GetDungeonProgress(Dungeon).Stars = [3, 3, 3, 3, 3, 3, 3]);
        PVEMessage.Instance.Send(Map.selectedChapterId, Dungeon);
        _game.Online.WaitUntil(() => list.m_Star.Text == "21");
        App.Step(1);
        Assert.Equal(promised, Claim(list.m_Chest2));
        UI_Chest[] chests = [list.m_Chest0, list.m_Chest1, list.m_Chest2];
        Assert.Equal([false, false, true], chests.Select(chest => chest.m_Box.m_Opened.Visible));
        Claim(list.m_Chest0);
        // The server has saved both claims.
        PVEMessage.Instance.Send(Map.selectedChapterId, Dungeon);
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        App.Step(1);
        Assert.Equal([true, false, true], chests.Select(chest => chest.m_Box.m_Opened.Visible));
        _game.Tap(list.m_Chest2);
        Assert.Equal(promised, GetItems(list.Children.OfType<UI_RewardBoard>().Single().m_ItemList.m_ItemList));
        _game.Tap(list.Children.OfType<UI_RewardBoard>().Single().m_CloseGray);

        UI_Node last = list.GetListItem(6)!;
        Assert.Equal("Claim", last.m_Get.Text);
        (int, int) award = GetItem(last.m_OneItem);
        Assert.Equal(award, Claim(last.m_OneItem)[0]);
        App.Step(1);
        Assert.Equal("Rare drop", last.m_Get.Text);
        // Nodes without attempts can be reset for diamonds.
        Map.GetNodeById(Dungeon, 7)!.time = 0;
        list.Refresh();
        _game.Tap(last.m_ResetBtn);
        App.Step(0.5);
        Assert.EndsWith(" 20", BootedGame.Message);
        _game.Tap(BootedGame.MessageBox.m_Btn_cancel);
        Map.GetNodeById(Dungeon, 7)!.time = 1;
        list.Refresh();
        App.Step(0.5);
        _game.Tap(last.m_GoBtn);
        App.Step(1);
        List drops = Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel).m_ItemList;
        Assert.Contains(last.m_OneItem._configId, drops.Children.Cast<UI_ItemCell>().Select(cell => cell._configId));
    }

    [Fact]
    public void Attempts_left_are_shown_in_the_node_list_and_on_the_detail_page()
    {
        NewSceneNodeListConfig place = Map.GetNodeById(Dungeon, 7)!.config;
        _game.Online.Server.Edit(game => game.PayForFights(place, times: 2));
        Map.selectedDungeonId = Dungeon;
        Screens.Open(ComDef.NodeListPanel, push: true);
        UI_NodeListPanel list = Panel<UI_NodeListPanel>(ComDef.NodeListPanel);
        _game.Online.WaitUntil(() => !list.IsLoading);
        App.Step(1);
        UI_Node last = list.GetListItem(6)!;
        Assert.Equal(last, Assert.Single(list.m_NodeList.Children.Cast<UI_Node>(), node => node.m_CurrentCheckpoint.Visible));
        Assert.Equal(
            ("7", "1", "/3", $"{VigorCost}"),
            (last.m_Number.Text, last.m_NumberOfTimes1.Text, last.m_NumberOfTimes2.Text, last.m_GoBtn.m_Count.Text));

        _game.Online.Server.Edit(game =>
        {
            game.PayForFights(place, times: 1);
            game.GetDungeonProgress(Dungeon).Stars.Add(3);
        });
        PVEMessage.Instance.Send(Map.selectedChapterId, Dungeon);
        _game.Online.WaitUntil(() => last.m_ResetBtn.Visible);
        App.Step(1);
        // Tests start at noon.
        Assert.Matches("^Resets in (12:00|11:59):", last.m_TimeTitock.Text);

        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 19);
        NodeDetails.Open(PveFights.ForNode(place));
        App.Step(1);
        UI_NodeDetailPanel page = Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel);
        Assert.EndsWith("0[/color]/3", page.m_Times.Text);
        Assert.EndsWith(" x20", page.m_SwapTimes.Text);
        Assert.Equal($"{place.SuggestFighting}", page.m_PowerNumber.Text);
        _game.Tap(page.m_Reset);
        App.Step(0.5);
        _game.Tap(BootedGame.MessageBox.m_Btn_ok);
        App.Step(0.5);
        Assert.Equal((Localize(Texts.NotEnoughDiamonds), 19), (MainScreenGame.Tip, PlayerContext.UserBase.Diamond));
    }

    [Fact]
    public void Sweeps_cost_and_bring_what_is_shown_until_no_attempts_are_left()
    {
        _game.Online.Server.Edit(game => game.GetDungeonProgress(Dungeon).Stars.Add(3));
        VelkUtil.Goto($"1;{Dungeon};7");
        UI_NodeDetailPanel page = Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel);
        _game.Online.WaitUntil(() => page.m_Double.Visible);
        App.Step(1);
        Assert.EndsWith("3[/color]/3", page.m_Times.Text);
        _game.Tap(page.m_Clean);
        App.Step(1);
        UI_SweepTip offer = Panel<UI_SweepTip>(ComDef.SweepTip);
        Sweep(offer.m_Single, offer.m_STCount, offer.m_SVCount, times: 1);
        SetAmount(Vigor, 2 * VigorCost);
        _game.Online.Server.Edit(game =>
            game.RemoveItem(CampaignRules.SweepTicket, game.ItemCount(CampaignRules.SweepTicket) - 2));
        PlayerContext.Instance.BackPackData.GetItemList();
        _game.Online.WaitUntil(() => PlayerContext.Instance.SweepTickets == 2);
        Sweep(offer.m_Multiple, offer.m_MTCount, offer.m_MVCount, times: 2);
        ItemSource way = ItemSources.Instance.Describe(new((int)JumpType.Node, Dungeon, 7))!;
        Assert.True(way.IsOpen && way.AttemptsLeft.EndsWith("0[/color]/3"));

        SetAmount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 20);
        _game.Tap(offer.m_Reset);
        App.Step(1);
        Assert.EndsWith(" 20", BootedGame.Message);
        _game.Tap(BootedGame.MessageBox.m_Btn_ok);
        _game.Online.WaitUntil(() => page.m_Times.Text.EndsWith("3[/color]/3"));
        Assert.Equal(0, PlayerContext.UserBase.Diamond);

        // Without tickets, the player is told where to get some. A monthly card makes them unnecessary.
        _game.Online.Server.Edit(game =>
        {
            game.Give(Vigor, 100);
            game.RemoveItem(CampaignRules.SweepTicket, game.ItemCount(CampaignRules.SweepTicket));
            game.Save.SweepCardUntil = game.Now + 1000;
        });
        SetAmount(Vigor, 2 * VigorCost);
        PlayerContext.Instance.BackPackData.GetItemList();
        _game.Online.WaitUntil(() => PlayerContext.Instance.SweepTickets == 0);
        _game.Tap(page.m_Clean);
        App.Step(1);
        _game.Tap(offer.m_Single);
        Assert.True(Screens.IsUIShow(ComDef.GetItemUITask));
        Screens.CloseUI(ComDef.GetItemUITask);
        _game.Tap(offer.m_Close);
        PlayerContext.Instance.SweepCardDays = () => 1;
        _game.Tap(page.m_Clean);
        App.Step(1);
        Assert.False(offer.m_STCount.Visible);
        Sweep(offer.m_Single, offer.m_STCount, offer.m_SVCount, times: 1);

        // A new level is announced after the results have been shown.
        _game.Online.Server.Edit(game => game.Give(
            Experience, game.Config.PlayerLevelUpConfigs.Value![TrialWindow.UnlockLevel]!.UpExp - 1 - game.Amount(Experience)));
        _game.Tap(offer.m_Single);
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.PlayerUpgradeUITask));
        Assert.True(Panel<UI_SweepAway>(ComDef.SweepAway).m_Finished.Visible);
        Screens.CloseUI(ComDef.PlayerUpgradeUITask);
        _game.Tap(Panel<UI_SweepAway>(ComDef.SweepAway).m_Sure);
        App.Step(1);
        // A refused sweep doesn't delay the announcement.
        SetAmount(Vigor, VigorCost);
        _game.Online.Server.Edit(game => game.Pay(Vigor, VigorCost));
        offer.m_Single.Click();
        _game.Online.WaitUntil(() => MainScreenGame.Tip == "Not enough resources.");
        PlayerContext.UserBase.Level++;
        App.Step(1);
        Assert.True(Screens.IsUIShow(ComDef.PlayerUpgradeUITask));

        // Without a daily limit, the player can sweep ten times at once.
        Screens.CloseUI(ComDef.PlayerUpgradeUITask);
        _game.Tap(offer.m_Close);
        VelkUtil.Goto($"1;{Dungeon};1");
        App.Step(1);
        Assert.False(page.m_Times.Visible);
        _game.Tap(page.m_Clean);
        App.Step(1);
        Assert.Equal($"{10 * VigorCost}", offer.m_MVCount.Text);

        void Sweep(Button button, Text tickets, Text vigor, int times)
        {
            Assert.Equal(($"{VigorCost * times}", $"{times}"), (vigor.Text, tickets.Text));
            Assert.Contains($"{times}", button.Title);
            (int Id, int Count)[] price =
                [((int)Vigor, -VigorCost * times), (CampaignRules.SweepTicket, tickets.Visible ? -times : 0)];
            Dictionary<int, int> before = GetBelongings();
            _game.Tap(button);
            _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.SweepAway));
            UI_SweepAway spoils = Panel<UI_SweepAway>(ComDef.SweepAway);
            _game.Online.WaitUntil(() => spoils.m_Finished.Visible);
            App.Step(2);
            UI_FightResult[] rows = [.. spoils.m_ResultLab.Children.Cast<UI_FightResult>()];
            Assert.Equal(times == 1 ? 1 : times + 1, rows.Length);
            Assert.All(rows.SelectMany(row => row.m_ItemList.Children), cell => Assert.Equal(1, cell.Alpha));
            (int Id, int Count)[] coins = [(2, int.Parse(((UI_ResCell)rows[^1].m_ResList.Item(0)!).m_ShuLiang.Text))];
            // The loot may contain sweep tickets.
            Assert.Equal(
                price.Concat(coins).Concat(GetItems(rows[^1].m_ItemList)).GroupBy(part => part.Id)
                    .Select(parts => (parts.Key, parts.Sum(part => part.Count))).Where(part => part.Item2 != 0).Order(),
                GetChangesSince(before).Where(change => change.Id != (int)Experience));
            _game.Tap(spoils.m_Sure);
            App.Step(1);
        }
    }

    [Fact]
    public void Completing_a_chapter_returns_to_the_map_and_reveals_the_next_one()
    {
        GoToMap();
        _game.Tap(GetTutorialTarget(ComDef.PVEUITask, "ListItem", "0"));
        App.Step(1);
        Chapter next = Map.chapterMap.Values.ElementAt(1);
        // The chapter list may be the first reply that contains the new chapter.
        _game.Online.Server.Edit(game =>
        {
            foreach (Dungeon dungeon in Map.GetDungeonListByChapterId(Map.selectedChapterId))
            {
                List<int> stars = game.GetDungeonProgress(dungeon.config.DungeonID).Stars;
                while (stars.Count < Map.GetNodeyListByDungeonId(dungeon.config.DungeonID).Count) stars.Add(1);
            }
        });
        PVEMessage.Instance.SendGetPveChapter();
        _game.Online.WaitUntil(() => next.unlocked);
        _game.Tap(Panel<UI_NodeListPanel>(ComDef.NodeListPanel).m_ButtonClose);
        App.Step(3);
        Assert.Equal((true, false), (MainScreenGame.MainScreen.Map!.ShowsOverview, next.isNew));

        MainScreenGame.MainScreen.GoToCity();
        _game.Online.WaitUntil(() => GameSceneMgr.CurState == GameSceneState.AtMain);
        Chapter third = Map.chapterMap.Values.ElementAt(2);
        third.isNew = third.unlocked = true;
        GoToMap();
        Assert.False(third.isNew);
        int far = Map.GetDungeonListByChapterId(next.config.ChapterID)[0].config.DungeonID;
        _game.Online.Server.Edit(game => game.GetDungeonProgress(far).Stars.Add(2));
        _game.Tap(GetTutorialTarget(ComDef.PVEUITask, "ChapterItem", "1"));
        App.Step(2);
        Assert.Equal(next.config.ChapterID, Map.selectedChapterId);
        Assert.StartsWith("2/", ((UI_DungeonBtn)GetTutorialTarget(ComDef.PVEUITask, "ListItem", "0")).m_StarNumber.m_StarT.Text);
        var afterNextStart = new WorldMap();
        afterNextStart.Initialize();
        Assert.Equal(next.config.ChapterID, afterNextStart.selectedChapterId);
        _game.Tap(_game.MainPanel.m_BtnMap);
        App.Step(2);
        _game.Tap(GetTutorialTarget(ComDef.PVEUITask, "ChapterItem", "0"));
        App.Step(2);
        Assert.Equal(Map.IndexToChapterId(0), Map.selectedChapterId);
        // Swords mark dungeons that aren't completed yet.
        int last = Map.GetDungeonListByChapterId(Map.selectedChapterId).Count - 1;
        Assert.False(((UI_DungeonBtn)GetTutorialTarget(ComDef.PVEUITask, "ListItem", $"{last}")).m_Sward.Visible);

        // A link without a chapter leads to the farthest one.
        VelkUtil.Goto("17");
        _game.Online.WaitUntil(() => Map.selectedChapterId == next.config.ChapterID);
    }

    [Fact]
    public void Clouds_open_again_if_the_server_refuses_a_fight()
    {
        NodeDetails.Open(PveFights.ForNode(Map.GetNodeById(Dungeon, 1)!.config));
        App.Step(1);
        _game.Online.Server.Edit(game => game.Pay(Vigor, game.Amount(Vigor)));
        Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel).m_SingleEnter.Click();
        Assert.True(GameSceneMgr.AreCloudsClosed);
        _game.Online.WaitUntil(() => !Screens.IsUIShow(ComDef.SwitchCloudUITask));
        Assert.Equal((true, false), (Screens.IsUIShow(ComDef.NodeDetailPanel), FightUtil.Session.isInFight));

        // Once the client knows that there isn't enough vigor, it offers to buy some.
        SetAmount(Vigor, 0);
        App.Step(5);
        Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel).m_SingleEnter.Click();
        Assert.Equal((false, true), (GameSceneMgr.AreCloudsClosed, Screens.IsUIShow(ComDef.PopUpPanel)));
    }

    [Fact]
    public void Team_editor_opens_with_the_selected_team_and_returning_selects_the_default_team()
    {
        FormationModel teams = PlayerContext.Instance.formationModel;
        NodeDetails.Open(PveFights.ForNode(Map.GetNodeById(Dungeon, 1)!.config));
        App.Step(1);
        UI_NodeDetailPanel page = Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel);
        Assert.Equal($"{teams.GetDefaultFormationData().power}", page.m_PowerNumber2.Text);
        page.m_TeamList.Page = 2;
        Assert.Equal("0", page.m_PowerNumber2.Text);
        _game.Tap(page.m_SingleEnter);
        App.Step(0.5);
        Assert.Contains("hero", BootedGame.Message);
        _game.Tap(BootedGame.MessageBox.m_Btn_okm);
        App.Step(0.5);
        _game.Tap(page.m_TeamEditor);
        App.Step(1);
        Assert.Equal(3, teams.currPageIndex);
        App.Press(Engine.Key.Escape);
        App.Step(1);
        Assert.Equal(teams.GetDefaultFormationData().teamId, page.m_TeamList.Page + 1);

        teams.GetFormationData(2).UpdateHeroByIndex(0, teams.GetDefaultFormationData().heroList.First(hero => hero > 0));
        page.m_TeamList.Page = 1;
        _game.Tap(page.m_SingleEnter);
        _game.Online.WaitUntil(() => FightUtil.Session.isInFight);
        Assert.Equal(2, FightUtil.Session.Setup.Team?.teamId);
    }

    [Fact]
    public void Links_open_the_right_place_and_close_screens_above_it()
    {
        VelkUtil.Goto($"1;{Dungeon + 1};1");
        Assert.False(Screens.IsUIShow(ComDef.NodeDetailPanel));
        foreach (string way in (string[])[$"18;{Dungeon + 1}", $"17;{Map.IndexToChapterId(1)}"])
        {
            App.Step(5);
            VelkUtil.Goto(way);
            Assert.Equal((way, Localize(Texts.AreaLocked)), (way, MainScreenGame.Tip));
        }
        Screens.Open(ComDef.BackPackUI, push: true);
        VelkUtil.Goto($"1;{Dungeon};3");
        App.Step(1);
        UI_NodeDetailPanel page = Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel);
        Assert.EndsWith(" 1-3", page.m_Name.Text);
        Component[] stars = [page.m_Star1, page.m_Star2, page.m_Star3];
        Assert.Equal([true, true, false], stars.Select(star => star.Child("Star")!.Visible));
        _game.Tap(page.m_Back);
        Assert.True(Screens.IsUIShow(ComDef.BackPackUI));

        VelkUtil.Goto($"18;{Dungeon}");
        _game.Online.WaitUntil(() => GameSceneMgr.CurState == GameSceneState.AtPve);
        Assert.Equal((false, true), (Screens.IsUIShow(ComDef.BackPackUI), Screens.IsUIShow(ComDef.NodeListPanel)));

        // Links to the source of an item work, too.
        ItemListConfig wanted = ConfigDataMgr.Instance.ItemListConfigs.Value!.Values
            .First(item => item.Output.Split('|').Contains($"1;{Dungeon};1"));
        PlayerContext.Instance.developModel.OpenGetItem(wanted.ItemID, 5);
        App.Step(1);
        _game.Tap(Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_GetItemList.Children
            .Cast<Develop.UI_AccessCell>().First(way => way.m_Desc.Text.EndsWith(" 1")).m_Goto);
        App.Step(1);
        Assert.EndsWith(" 1-1", Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel).m_Name.Text);
        // After a victory, the player can fight there again for more of the item.
        _game.Tap(Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel).m_SingleEnter);
        _game.Online.WaitUntil(() => FightUtil.FightContr.View != null);
        FightUtil.FightContr.Report(new FightOutcome(Won: true, Stars: 3, HasWithdrawn: false));
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.PveWinUITask));
        App.Step(3);
        _game.Tap(Panel<UI_PveWin>(ComDef.PveWinUITask).m_Confirm);
        App.Step(1);
        Assert.True(Screens.IsUIShow(ComDef.NodeDetailPanel));

        PlayerContext.UserBase.Level = TrialWindow.UnlockLevel - 1;
        VelkUtil.Goto("26");
        Assert.Equal("Reach player level 12", MainScreenGame.Tip);
        IntIntInt[] closed = [new((int)JumpType.Trials, 0, 0), new((int)JumpType.Node, Dungeon + 1, 1)];
        Assert.DoesNotContain(closed, way => ItemSources.Instance.Describe(way)!.IsOpen);
    }

    [Theory]
    [InlineData("2", GameSceneState.AtPve)]
    [InlineData("26", GameSceneState.AtDailyCopy)]
    public void Following_a_link_from_a_dungeon_keeps_the_way_home_open(string jump, GameSceneState place)
    {
        GoToMap();
        _game.Tap(GetTutorialTarget(ComDef.PVEUITask, "ListItem", "0"));
        App.Step(1);
        FollowLink(jump, place);
        Assert.Equal(place == GameSceneState.AtPve, _game.MainPanel.m_BtnMap.VisibleInTree);
        App.Press(Engine.Key.Escape);
        App.Step(2);
        Assert.Equal(place == GameSceneState.AtPve, MainScreenGame.MainScreen.Map != null);
        if (place != GameSceneState.AtPve) return;
        _game.Tap(_game.MainPanel.m_MainBoard.m_BackHome);
        App.Step(3);
        Assert.Equal(GameSceneState.AtMain, GameSceneMgr.CurState);
    }

    [Fact]
    public void Following_a_link_from_a_trial_keeps_its_gate_open()
    {
        FollowLink("26", GameSceneState.AtDailyCopy);
        Node gate = Gate();
        _game.Tap(gate);
        App.Step(2);
        _game.Tap(Panel<DailyCopy.UI_CopyNodeListPanel>(ComDef.CopyNodeListUITask).m_Middle.m_ChallengeList.Item(0)!);
        App.Step(1);
        VelkUtil.Goto($"1;{Dungeon};1");
        App.Step(1);
        _game.Tap(Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel).m_Back);
        App.Step(1);
        Assert.True(Screens.IsUIShow(ComDef.CopyNodeListUITask));
        _game.Tap(Panel<DailyCopy.UI_CopyNodeListPanel>(ComDef.CopyNodeListUITask).m_Middle.m_ChallengeList.Item(0)!);
        App.Step(1);
        FollowLink("2", GameSceneState.AtPve);
        Assert.False(Screens.IsUIShow(ComDef.DailyCopyUITask));
        FollowLink("26", GameSceneState.AtDailyCopy);
        Assert.True(Gate().Touchable);

        // The button for going home closes the list of nodes.
        _game.Tap(Gate());
        App.Step(2);
        Assert.True(Screens.IsUIShow(ComDef.CopyNodeListUITask));
        _game.Tap(_game.MainPanel.m_MainBoard.m_BackHome);
        App.Step(3);
        Assert.Equal((GameSceneState.AtMain, false), (GameSceneMgr.CurState, Screens.IsUIShow(ComDef.CopyNodeListUITask)));

        static Node Gate() => Panel<UIPrefab.UI_Canvas_DailyCopy>(ComDef.DailyCopyUITask).FindDeep(
            $"Gate{PlayerContext.Instance.DailyCopyMgr.AllDatas.Find(copy => copy.IsOpen)!.m_Config.DungeonType}")!;
    }

    [Fact]
    public void Map_shows_an_unlocked_chapter_after_starting_over()
    {
        Map.SaveChapterIndexToLocal(3);
        _game.Online.Send<Server.GetPveLastLogReply>(new Client.ClientMessage { getPveLastLog = new() });
        Assert.Equal((0, Map.IndexToChapterId(0)), (Map.selectedChapterIndex, Map.selectedChapterId));
    }

    [Fact]
    public void Locked_chapter_says_why_and_the_back_button_shows_the_whole_map()
    {
        // The clouds open even if the dungeons can't be loaded.
        _game.Online.Server.Faults.EditReply = answer => answer.getPveDungeonReply?.result = RESULT.RESULT_FAIL;
        GoToMap();
        _game.Online.Server.Faults.EditReply = null;
        Assert.False(MainScreenGame.MainScreen.Map!.ShowsOverview);
        _game.Tap(_game.MainPanel.m_BtnMap);
        App.Step(2);
        Assert.True(MainScreenGame.MainScreen.Map!.ShowsOverview);

        _game.Tap(GetTutorialTarget(ComDef.PVEUITask, "ChapterItem", "1"));
        Assert.Equal("Finish the previous chapter first.", MainScreenGame.Tip);
        _game.Tap(GetTutorialTarget(ComDef.PVEUITask, "ChapterItem", "0"));
        App.Step(2);
        Assert.True(GetTutorialTarget(ComDef.PVEUITask, "ListItem", "0").VisibleInTree);
        _game.Tap(GetTutorialTarget(ComDef.PVEUITask, "ListItem", "1"));
        Assert.Equal((Localize(Texts.AreaLocked), false), (MainScreenGame.Tip, Screens.IsUIShow(ComDef.NodeListPanel)));
        // The list doesn't contain dungeons of other chapters.
        int dungeons = CampaignRules.GetDungeons(ConfigDataMgr.Instance).Count(row => row.ChapterID == Map.selectedChapterId);
        Assert.Null(Screens.GetTaskBaseByName(ComDef.PVEUITask)!.GetUIByFunc("ListItem", $"{dungeons}"));

        // All buttons of the city are visible again after returning home.
        Assert.False(_game.MainPanel.m_MainBoard.m_BtnTeam.VisibleInTree);
        _game.Tap(_game.MainPanel.m_MainBoard.m_BackHome);
        App.Step(3);
        Assert.True(_game.MainPanel.m_MainBoard.m_BtnTeam.VisibleInTree);
        Assert.False(_game.MainPanel.m_BtnMap.VisibleInTree);
    }

    [Fact]
    public void Tutorial_can_open_a_chapter()
    {
        GoToMap();
        _game.Tap(_game.MainPanel.m_BtnMap);
        App.Step(2);
        var step = new GuideForcedClickConfig { Target = "PVEUITask|ChapterItem|0" };
        Screens.Open(ComDef.GuideUI, push: false, ("param", new GuideUIParam(step, null)));
        App.Step(1);
        _game.Tap(Panel<Guide.UI_GuideMain>(ComDef.GuideUI).m_Hole);
        App.Step(2);
        Assert.True(GetTutorialTarget(ComDef.PVEUITask, "ListItem", "0").VisibleInTree);
    }

    [Fact]
    public void Winning_a_trial_unlocks_its_next_node()
    {
        VelkUtil.Goto("26");
        _game.Online.WaitUntil(() => GameSceneMgr.CurState == GameSceneState.AtDailyCopy);
        // All trials are closed for at most two hours.
        if (!PlayerContext.Instance.DailyCopyMgr.AllDatas.Exists(copy => copy.IsOpen))
        {
            _game.Online.AdvanceTime(TimeSpan.FromHours(2));
        }
        _game.Online.WaitUntil(() => Gate() != null);
        App.Step(1);
        _game.Tap(Gate()!);
        App.Step(2);
        string price = Row(0).m_Number1.Text;
        SetAmount(Vigor, 0);
        _game.Tap(Row(0));
        App.Step(0.5);
        _game.Tap(BootedGame.MessageBox.m_Btn_cancel);
        App.Step(0.5);
        _game.Online.Server.Edit(game => game.Give(Vigor, 100));
        SetAmount(Vigor, int.Parse(price));
        string enemies = Row(0).m_Number2.Text;
        string[] promised = [.. Row(0).m_Drops.Children.Cast<DailyCopy.UI_DropCell>().Select(drop => drop.m_Number.Text)];
        Dictionary<int, int> before = GetBelongings();
        _game.Tap(Rows().Item(0)!);
        App.Step(1);
        Assert.Equal(
            Panel<DailyCopy.UI_CopyNodeListPanel>(ComDef.CopyNodeListUITask).m_Middle.m_Name.Text,
            Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel).m_Name.Text);
        Assert.Equal(enemies, Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel).m_PowerNumber.Text);
        Win(ComDef.NodeDetailPanel);
        Assert.Equal($"-{price}", $"{GetChangesSince(before).Single(change => change.Id == (int)Vigor).Count}");
        Assert.Empty(promised.Except(GetChangesSince(before).Select(change => CityUtil.GetFixedResourcesNum(change.Count))));
        App.Step(3);
        _game.Tap(Panel<UI_PveWin>(ComDef.PveWinUITask).m_Confirm);
        App.Step(2);
        Assert.Equal((true, false, true),
            (Row(0).m_Star.Visible, Row(1).m_Lock.Visible, Screens.IsUIShow(ComDef.CopyNodeListUITask)));
        _game.Tap(Row(0));
        Assert.Equal("You have already won this fight.", MainScreenGame.Tip);
        _game.Tap(Row(2));
        Assert.Equal("Win the previous stage first.", MainScreenGame.Tip);
        _game.Tap(Panel<DailyCopy.UI_CopyNodeListPanel>(ComDef.CopyNodeListUITask).m_Middle.m_MapBack);
        App.Step(2);
        Assert.True(Gate()!.Touchable && _game.MainPanel.m_MainBoard.m_BtnTeam.VisibleInTree);
        _game.Online.Server.Edit(game => game.Give(Vigor, 100));
        SetAmount(Vigor, 100);
        _game.Tap(Gate()!);
        App.Step(2);
        _game.Tap(Row(1));
        App.Step(1);
        var gate = (UIPrefab.UI_CopyCell)Gate()!;
        Pass(PlayerContext.Instance.DailyCopyMgr.AllDatas.Find(copy => copy.IsOpen)!.CloseTime - EngineUtil.GetServerTime() - 20);
        Assert.Matches("^00:00:1[5-9]$", gate.m_time.Text);
        Pass(22);
        // The open page can't start a fight any more.
        _game.Tap(Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel).m_SingleEnter);
        Assert.Equal((Localize(Texts.TrialClosed), false), (MainScreenGame.Tip, FightUtil.Session.isInFight));
        Assert.False(gate.VisibleInTree);
        Assert.Equal(Gate() == null, Panel<UIPrefab.UI_Canvas_DailyCopy>(ComDef.DailyCopyUITask).m_Closed.Visible);

        void Pass(long seconds)
        {
            _game.Online.AdvanceTime(TimeSpan.FromSeconds(seconds));
            App.Step(2);
        }

        static Node? Gate() => PlayerContext.Instance.DailyCopyMgr.AllDatas.Find(copy => copy.IsOpen) is { } copy
            ? Panel<UIPrefab.UI_Canvas_DailyCopy>(ComDef.DailyCopyUITask).FindDeep($"Gate{copy.m_Config.DungeonType}")
            : null;

        static List Rows() => Panel<DailyCopy.UI_CopyNodeListPanel>(ComDef.CopyNodeListUITask).m_Middle.m_ChallengeList;

        static DailyCopy.UI_CopyNode Row(int index) => (DailyCopy.UI_CopyNode)Rows().Item(index)!;
    }

    [Fact]
    public void Late_result_does_not_affect_the_next_fight()
    {
        FightSetup trial = PveFights.ForTrial(ConfigDataMgr.Instance.DailyRaidConfigs.Value!.Values.First().Values.First()[1]);
        PveFights.Enter(trial);
        var answers = new TaskCompletionSource();
        _game.Online.Server.Faults.BeforeSending = () => answers.Task;
        FightUtil.FightContr.Report(new FightOutcome(Won: true, Stars: 3, HasWithdrawn: false));
        FightUtil.FightContr.ExitFight(false);
        PveFights.Enter(trial);
        _game.Online.Server.Faults.BeforeSending = null;
        answers.SetResult();
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        App.Step(1);
        Assert.Equal((false, true), (Screens.IsUIShow(ComDef.PveWinUITask), FightUtil.Session.isInFight));
    }

    [Fact]
    public void Victory_refused_by_the_server_counts_as_a_defeat_and_the_player_can_leave()
    {
        _game.Online.Server.Edit(game => game.Pay(Vigor, game.Amount(Vigor)));
        DailyRaidConfig trial = ConfigDataMgr.Instance.DailyRaidConfigs.Value!.Values.First().Values.First()[1];
        foreach (FightSetup fight in (FightSetup[])
            [PveFights.ForNode(Map.GetNodeById(Dungeon, 7)!.config), PveFights.ForTrial(trial)])
        {
            PveFights.Enter(fight);
            App.Step(3);
            FightUtil.FightContr.Report(new FightOutcome(Won: true, Stars: 3, HasWithdrawn: false));
            _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.PveLoseUITask));
            App.Step(3);
            _game.Tap(Panel<UI_PveLose>(ComDef.PveLoseUITask).m_Confirm);
            _game.Online.WaitUntil(() => !FightUtil.Session.isInFight);
        }
    }

    [Fact]
    public void Late_victory_in_a_trial_leaves_the_player_in_the_city()
    {
        PveFights.Enter(PveFights.ForTrial(ConfigDataMgr.Instance.DailyRaidConfigs.Value!.Values.First().Values.First()[1]));
        App.Step(3);
        FightUtil.FightContr.Report(new FightOutcome(Won: true, Stars: 3, HasWithdrawn: false));
        FightUtil.FightContr.ExitFight(false);
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.PveWinUITask));
        App.Step(3);
        _game.Tap(Panel<UI_PveWin>(ComDef.PveWinUITask).m_Confirm);
        App.Step(1);
        Assert.Equal((false, false), (Screens.IsUIShow(ComDef.PveWinUITask), Screens.IsUIShow(ComDef.CopyNodeListUITask)));
    }

    [Fact]
    public void Attempts_are_reset_the_next_day_in_dungeons_seen_before()
    {
        WorldMap.Node last = Map.GetNodeById(Dungeon, 7)!;
        VelkUtil.Goto($"1;{Dungeon};1");
        _game.Online.WaitUntil(() => Map.GetNodeById(Dungeon, 1)!.IsPassed);
        last.time = 0;
        App.Step(2);
        // The player has looked at another dungeon since.
        Map.selectedDungeonId = Dungeon + 1;
        FightUtil.Session.Setup = PveFights.ForNode(Map.GetNodeById(Dungeon + 1, 1)!.config);
        _game.Online.AdvanceTime(TimeSpan.FromDays(1));
        App.Step(2);
        VelkUtil.Goto($"1;{Dungeon};1");
        _game.Online.WaitUntil(() => !last.IsUsedUp);
    }

    [Fact]
    public void Several_sweeps_end_with_a_total()
    {
        var reply = new Server.GetPveFastRewardReply();
        foreach (int coins in (int[])[100, 150])
        {
            var (items, currencies) = (new ItemManager(), new CurrencyManager());
            items.item.Add(new Item { configId = 5001, count = 2 });
            currencies.currency.Add(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_MONEY, num = coins });
            reply.allItemList.Add(items);
            reply.allCurrencyList.Add(currencies);
        }
        List<List<Item>> rows = PVEMessage.GetLoot(reply);
        Assert.Equal(3, rows.Count);
        Assert.Equal([(5001, 4), (2, 250)], rows[2].Select(item => (item.configId, item.count)));

        // The results also count the item that the player is tracking.
        PlayerContext.Instance.BackPackData.TrackedItem = new(5001, 1, 6);
        foreach (string found in (string[])["5/6", "9/6"])
        {
            Screens.Open(ComDef.SweepAway, push: false, ("itemlist", rows));
            UI_SweepAway spoils = Panel<UI_SweepAway>(ComDef.SweepAway);
            _game.Online.WaitUntil(() => spoils.m_Finished.Visible);
            Assert.Equal(found, spoils.m_Compose.Text);
            Screens.CloseUI(ComDef.SweepAway);
        }
    }

    private static int GetFirstDungeon(ConfigDataMgr config) => CampaignRules.GetDungeons(config).First().DungeonID;

    /// <summary>Returns the IDs and amounts that item cells show.</summary>
    private static (int Id, int Count)[] GetItems(List cells) =>
        [.. cells.Children.Select(cell => GetItem(cell is UI_ItemCell2 framed ? framed.m_Btn_ItemCell : (UI_ItemCell)cell))];

    private static (int Id, int Count) GetItem(UI_ItemCell cell) => (cell._configId, int.Parse(cell.m_Count.Text));

    /// <summary>Returns all currencies and items that the player owns, by ID.</summary>
    private static Dictionary<int, int> GetBelongings() =>
        PlayerContext.Instance.AllCurrency.Select(currency => (Id: currency.ConfigId, Count: currency.Num))
            .Concat(PlayerContext.Instance.AllItems.Select(item => (Id: item.ConfigId, item.Count)))
            .GroupBy(held => held.Id).ToDictionary(held => held.Key, held => held.Sum(part => part.Count));

    /// <summary>Returns how the player's belongings have changed.</summary>
    private static IEnumerable<(int Id, int Count)> GetChangesSince(Dictionary<int, int> before) =>
        from now in GetBelongings()
        let change = now.Value - before.GetValueOrDefault(now.Key)
        where change != 0
        orderby now.Key
        select (now.Key, change);

    private static Node GetTutorialTarget(string screen, string what, string index) =>
        Screens.GetTaskBaseByName(screen)!.GetUIByFunc(what, index)!;

    private void FollowLink(string way, GameSceneState place)
    {
        VelkUtil.Goto(way);
        _game.Online.WaitUntil(() => GameSceneMgr.CurState == place && !GameSceneMgr.AreCloudsClosed);
        App.Step(2);
    }

    /// <summary>Sets the amount of a currency on both server and client.</summary>
    private void SetAmount(CURRENCY_TYPE currency, int amount)
    {
        _game.Online.Server.Edit(game => game.Give(currency, amount - game.Amount(currency)));
        PlayerContext.Instance.UpdateCurrency4Server(new Currency { type = currency, num = amount });
    }

    private void GoToMap()
    {
        MainScreenGame.MainScreen.EventOnPveBtnClick();
        _game.Online.WaitUntil(() => GameSceneMgr.CurState == GameSceneState.AtPve);
    }

    /// <summary>Claims something, checks that the player gets what the pop-up shows, and returns it.</summary>
    private (int Id, int Count)[] Claim(Node button)
    {
        Dictionary<int, int> before = GetBelongings();
        _game.Tap(button);
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.ObtainingItems));
        (int, int)[] told = GetItems(Panel<UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList);
        Assert.Equal(told.Order(), GetChangesSince(before));
        Screens.CloseUI(ComDef.ObtainingItems);
        App.Step(1);
        return told;
    }

    /// <summary>Enters the fight of the open page and reports a victory.</summary>
    private void Win(string page, int stars = 3)
    {
        _game.Tap(Panel<UI_NodeDetailPanel>(page).m_SingleEnter);
        _game.Online.WaitUntil(() => FightUtil.FightContr.View != null);
        (FightEnterData fight, NewSceneNodeListConfig place) =
            (FightUtil.Session.Model.enterData!, FightUtil.Session.Setup.Node);
        Assert.Equal((place.BoutRestrict, place.ChessboardInitialize), (fight.maxBout, fight.mapid));
        FormationData team = PlayerContext.Instance.formationModel.GetDefaultFormationData();
        Assert.Equal(team.heroList.Where(hero => hero > 0).Order(), fight.heroList.Select(hero => hero.Uid).Order());
        // A team that's slightly too weak gets some help, but not the maximum.
        Assert.InRange(fight.Difficulty, 1 - FightEntry.MaxDifficulty, -1);
        FightUtil.FightContr.Report(new FightOutcome(Won: true, Stars: stars, HasWithdrawn: false));
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.PveWinUITask));
    }
}
