/*
 * Plays the first dungeon through its real screens against a local server: the tests open the map,
 * node list or fight page, tap controls, and compare what is shown with the client's model or the
 * server's state. The base class provides a save with six of seven nodes won and the helpers for
 * fights and claims. EditServer changes the server alone, so tests make such edits before a screen
 * loads or request the data again afterwards, while SetAmount changes both sides. WaitUntil and
 * App.Step let replies and animations finish before the next check.
 */
using Common;
using PVE;
using SkiaSharp;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The nodes of a dungeon, their fights and rewards.</summary>
[Collection("Game")]
public sealed class CampaignTests : CampaignScreens
{
    [Fact]
    public void Winning_the_last_node_unlocks_the_next_dungeon()
    {
        // When the game lists the sources of an item, it may load the nodes of a dungeon that's still locked.
        ItemSources.Instance.Load(new(1, FirstDungeon + 1, 1));
        // Leaves exactly 6 vigor, the price of one fight, so the victory must be possible with
        // nothing to spare.
        SetAmount(Vigor, VigorCost);
        OpenFirstDungeon();
        // List positions count from zero, so node 7 is found at index 6.
        Game.Tap(GetTutorialTarget(ComDef.NodeListPanel, "ListItemEnter", LastNode - 1)!);
        App.Step(1);
        Win();
        ConfirmVictory();
        Assert.False(Screens.IsUIShow(ComDef.NodeDetailPanel));
        Assert.False(Screens.IsUIShow(ComDef.FightUITask));

        Game.Tap(NodeList.m_ButtonClose);
        App.Step(1);
        Assert.True(Game.MainPanel.m_MainBoard.m_BackHome.VisibleInTree);
        UI_DungeonBtn completed = GetDungeonButton(0);
        // The six earlier nodes hold 17 stars and this victory adds 3, out of 7 × 3 = 21.
        Assert.Equal("20/21", completed.m_StarNumber.m_StarT.Text);
        Assert.False(completed.m_Sward.Visible);
        Assert.True(completed.m_TipRing.Visible);

        UI_DungeonBtn next = GetDungeonButton(1);
        Assert.True(next.VisibleInTree);
        Assert.True(next.m_Sward.Visible);
        Assert.False(next.m_TipRing.Visible);
        Assert.False(next.m_Unlock.Visible);

        Game.Tap(next);
        App.Step(2);
        // The nodes of this dungeon were requested at the start of the test, while it was still
        // locked. The first one must not keep the locked look from that earlier load.
        Assert.False(NodeList.GetListItem(0)!.m_Black.Visible);
    }

    [Fact]
    public void Repeating_a_fight_can_earn_more_stars()
    {
        // Both fights must be paid for: 2 × 6 = 12 vigor.
        SetAmount(Vigor, 2 * VigorCost);
        OpenFight(LastNode);
        Win(stars: 2);
        // Waits until the client has the first result, 17 + 2 = 19 stars, so that the second total
        // can't be confused with it.
        WaitUntil(() => Map.GetDungeonById(FirstDungeon)!.star == 19 && Map.GetNodeById(FirstDungeon, LastNode)!.IsPassed);

        App.Step(3);
        Game.Tap(Panel<UI_PveWin>(ComDef.PveWinUITask).m_Again);
        App.Step(1);
        Win(stars: 3);
        // The better result replaces the earlier one instead of adding to it: 17 + 3 = 20, not 17
        // + 2 + 3 = 22.
        WaitUntil(() => Map.GetDungeonById(FirstDungeon)!.star == 20);
    }

    [Fact]
    public void Fight_page_does_not_reappear_for_a_moment_after_a_victory()
    {
        OpenFirstDungeon();
        OpenFight(LastNode);
        Win();
        App.Step(3);
        UI_PveWin result = Panel<UI_PveWin>(ComDef.PveWinUITask);
        // The color is sampled before the tap, as a reference for what the result screen looks
        // like at this spot.
        SKColor color = GetColor(result.m_SimpleHead);
        Game.Tap(result.m_Confirm);
        // No App.Step comes between the tap and these checks, because a page that appears only
        // briefly could be gone after a longer wait.
        Assert.False(Screens.IsUIShow(ComDef.NodeDetailPanel));
        Assert.Equal(color, GetColor(result.m_SimpleHead));
    }

    [Fact]
    public void Links_on_the_defeat_screen_do_not_show_the_fight_page_for_a_moment()
    {
        OpenFight(LastNode);
        Game.Tap(FightPage.m_SingleEnter);
        WaitUntil(() => FightUtil.FightContr.View != null);
        // The helpers of the base class report only victories, so the defeat is reported directly.
        FightUtil.FightContr.Report(new FightOutcome(Won: false, Stars: 0, HasWithdrawn: false));
        WaitUntil(() => Screens.IsUIShow(ComDef.PveLoseUITask));
        App.Step(3);

        UI_PveLose result = Panel<UI_PveLose>(ComDef.PveLoseUITask);
        // Samples a different control from the one that is tapped, to tell whether the defeat
        // screen is still what gets drawn.
        SKColor color = GetColor(result.m_SummonSoldiers);
        Game.Tap(result.m_HeroFormation);
        Assert.True(Screens.IsUIShow(ComDef.DevelopUITask));
        Assert.Equal(color, GetColor(result.m_SummonSoldiers));
    }

    [Fact]
    public void Result_screen_shows_the_rewards_of_a_victory()
    {
        OpenFight(LastNode);
        // Taken before the fight starts, so the vigor that it costs shows up as a negative change,
        // which the filter below removes.
        Dictionary<int, int> before = GetBelongings();
        Win();
        App.Step(3);
        UI_PveWin result = Panel<UI_PveWin>(ComDef.PveWinUITask);
        IEnumerable<int> shownCurrencies =
            result.m_ResList.Children.Cast<UI_ResCell>().Select(cell => int.Parse(cell.m_ShuLiang.Text));
        IEnumerable<int> shownItems = GetItems(result.m_ItemList2.m_ItemList).Select(item => item.Count);

        (int Id, int Count)[] gains = [.. GetChangesSince(before).Where(change => change.Count > 0)];
        // Experience has its own text on the result screen, so it is compared separately and left
        // out of the lists below. Single also fails if the victory gave no experience.
        int experience = gains.Single(gain => gain.Id == (int)Experience).Count;
        Assert.Equal($"{experience}", result.m_EmpiricalValue.Text);
        // The currency cells are read only as amounts, without IDs, so both sides are reduced to
        // sorted amounts before they are compared.
        Assert.Equal(
            gains.Where(gain => gain.Id != (int)Experience).Select(gain => gain.Count).Order(),
            shownCurrencies.Concat(shownItems).Order());
    }

    [Fact]
    public void Node_list_shows_earned_stars_and_the_stars_required_for_chests()
    {
        UI_NodeListPanel list = OpenFirstDungeon();
        // The saved stars are 3 + 3 + 2 + 3 + 3 + 3 = 17. The slash belongs to the text of one of
        // the two labels.
        Assert.Equal("17/21", list.m_Star.Text + list.m_StarMax.Text);
        Assert.Equal(["4", "10", "21"], [list.m_StarGreen.Text, list.m_StarPurple.Text, list.m_StarGold.Text]);

        // Index 2 is the third node, the only one saved with two stars.
        UI_Node nodeWithTwoStars = list.GetListItem(2)!;
        Image[] stars = [nodeWithTwoStars.m_Star1, nodeWithTwoStars.m_Star2, nodeWithTwoStars.m_Star3];
        Assert.Equal([true, true, false], stars.Select(star => star.Visible));
    }

    [Fact]
    public void Star_chest_can_be_claimed_once_and_gives_the_items_in_its_preview()
    {
        // Some servers leave it to the game to unlock the chests.
        Game.Online.Server.Faults.EditReply = reply =>
        {
            // Withdraws the server's permission to claim, so the chest can open only if the client
            // works this out from the stars. Replies without dungeon data don't match the pattern
            // and pass unchanged.
            if (reply.getPveDungeonReply?.dungeonList[0] is { rewardLast: RECEIVE_STATUS.STATUS_RECEIVABLE } first)
                first.rewardLast = RECEIVE_STATUS.STATUS_UNRECEIVE;
        };
        UI_NodeListPanel list = OpenFirstDungeon();
        UI_Chest[] chests = [list.m_Chest0, list.m_Chest1, list.m_Chest2];

        // With 17 of 21 stars the chest can't be claimed yet, so the tap opens a preview instead.
        Game.Tap(list.m_Chest2);
        UI_RewardBoard preview = list.Children.OfType<UI_RewardBoard>().Single();
        Assert.Equal("17/21", preview.m_GetStar.Text + preview.m_NeedStar.Text);
        (int, int)[] content = GetItems(preview.m_ItemList.m_ItemList);
        Game.Tap(preview.m_CloseBlue);

        // Replaces the list of six results with seven full ones, which gives exactly the 21 stars
        // that the last chest requires.
        EditServer(server => server.GetDungeonProgress(FirstDungeon).Stars = [3, 3, 3, 3, 3, 3, 3]);
        // The open list doesn't learn of the server edit by itself, so the dungeon is requested
        // again.
        PVEMessage.Instance.Send(Map.selectedChapterId, FirstDungeon);
        WaitUntil(() => list.m_Star.Text == "21");
        App.Step(1);
        // Claim has already matched the pop-up with the player's belongings, so this comparison
        // ties the preview to what was really received.
        Assert.Equal(content, Claim(list.m_Chest2));
        Assert.Equal([false, false, true], chests.Select(chest => chest.m_Box.m_Opened.Visible));

        // Both claimed chests are still shown as open after the dungeon has been loaded from the server again.
        Claim(list.m_Chest0);
        PVEMessage.Instance.Send(Map.selectedChapterId, FirstDungeon);
        Game.Online.WaitForReplies();
        App.Step(1);
        Assert.Equal([true, false, true], chests.Select(chest => chest.m_Box.m_Opened.Visible));

        // A claimed chest opens its board again, now closed with the gray button, and nothing is
        // given out a second time.
        Game.Tap(list.m_Chest2);
        UI_RewardBoard claimed = list.Children.OfType<UI_RewardBoard>().Single();
        Assert.Equal(content, GetItems(claimed.m_ItemList.m_ItemList));
        Game.Tap(claimed.m_CloseGray);
        Assert.Empty(list.Children.OfType<UI_RewardBoard>());
    }

    [Fact]
    public void Node_shows_its_rarest_drop_after_the_first_victory_reward_is_claimed()
    {
        // A seventh entry in the list counts as a victory at node 7, without a fight and with its
        // first reward still unclaimed.
        EditServer(server => server.GetDungeonProgress(FirstDungeon).Stars.Add(3));
        UI_Node node = OpenFirstDungeon().GetListItem(LastNode - 1)!;
        Assert.Equal("Claim", node.m_Get.Text);
        (int, int) reward = GetItem(node.m_OneItem);
        Assert.Equal(reward, Claim(node.m_OneItem)[0]);
        App.Step(1);
        Assert.Equal("Rare drop", node.m_Get.Text);

        // Must be read after the claim, because the same cell showed the first victory reward
        // until then.
        int rareDrop = node.m_OneItem._configId;
        Game.Tap(node.m_GoBtn);
        App.Step(1);
        Assert.Contains(rareDrop, FightPage.m_ItemList.Children.Cast<UI_ItemCell>().Select(cell => cell._configId));
    }

    [Fact]
    public void Next_node_is_marked_and_shows_its_vigor_cost_and_attempts_left()
    {
        // Two of the three daily attempts are spent, which leaves the "1/3" expected below.
        EditServer(server => server.PayForFights(Map.GetNodeById(FirstDungeon, LastNode)!.config, times: 2));
        UI_NodeListPanel list = OpenFirstDungeon();
        // Assert.Single also proves that no second node carries the mark.
        UI_Node next = Assert.Single(list.m_NodeList.Children.Cast<UI_Node>(), node => node.m_CurrentCheckpoint.Visible);
        Assert.Equal($"{LastNode}", next.m_Number.Text);
        Assert.Equal("1/3", next.m_NumberOfTimes1.Text + next.m_NumberOfTimes2.Text);
        Assert.Equal($"{VigorCost}", next.m_GoBtn.m_Count.Text);
    }

    [Fact]
    public void Node_without_attempts_left_offers_a_reset_for_diamonds()
    {
        UseUpAttempts();
        UI_Node node = OpenFirstDungeon().GetListItem(LastNode - 1)!;
        // Tests start at noon, and attempts are reset at midnight.
        Assert.Matches("^Resets in (12:00|11:59):", node.m_TimeTitock.Text);
        Game.Tap(node.m_ResetBtn);
        App.Step(0.5);
        // The prompt ends with the price of the reset, 20 diamonds.
        Assert.EndsWith(" 20", BootedGame.Message);
    }

    [Fact]
    public void Attempts_cannot_be_reset_without_enough_diamonds()
    {
        UseUpAttempts();
        OpenFirstDungeon();
        // One diamond less than the price of 20, the closest amount that must still be refused.
        SetAmount(Diamonds, 19);
        UI_NodeDetailPanel page = OpenFight(LastNode);
        Game.Tap(page.m_Reset);
        App.Step(0.5);
        Game.TapOk();
        App.Step(0.5);
        Assert.Equal(Localize(Texts.NotEnoughDiamonds), MainScreenGame.Tip);
        // The refused reset must not have taken any diamonds.
        Assert.Equal(19, PlayerContext.UserBase.Diamond);
    }

    [Fact]
    public void Fight_page_shows_recommended_power_and_remaining_attempts_and_tickets()
    {
        UseUpAttempts();
        OpenFirstDungeon();
        UI_NodeDetailPanel page = OpenFight(LastNode);
        // The zero is wrapped in color markup, so only the end of the text is compared.
        Assert.EndsWith("0[/color]/3", page.m_Times.Text);
        Assert.EndsWith(" x20", page.m_SwapTimes.Text);
        Assert.Equal($"{Map.GetNodeById(FirstDungeon, LastNode)!.config.SuggestFighting}", page.m_PowerNumber.Text);
    }

    [Fact]
    public void Attempts_in_previously_loaded_dungeons_are_reset_the_next_day()
    {
        // Keeps the node object itself, so the final check passes only if the reload updates this
        // same object.
        WorldMap.Node last = Map.GetNodeById(FirstDungeon, LastNode)!;
        VelkUtil.Goto(GetNodeLink(1));
        WaitUntil(() => Map.GetNodeById(FirstDungeon, 1)!.IsPassed);
        // Uses up the attempts in the client alone; the server still has them.
        last.time = 0;
        App.Step(2);

        // The player has opened a different dungeon in the meantime.
        Map.selectedDungeonId = FirstDungeon + 1;
        // The selected dungeon and the session both point elsewhere now, so the reset can't depend
        // on the first dungeon being current.
        FightUtil.Session.Setup = PveFights.ForNode(Map.GetNodeById(FirstDungeon + 1, 1)!.config);
        Game.Online.AdvanceTime(TimeSpan.FromDays(1));
        App.Step(2);
        VelkUtil.Goto(GetNodeLink(1));
        WaitUntil(() => !last.IsUsedUp);
    }

    [Fact]
    public void Attempts_are_loaded_again_if_the_server_replied_before_midnight()
    {
        EditServer(server => server.GetDungeonProgress(FirstDungeon).Stars.Add(3));
        App.Step(2);
        NetworkFaults faults = Game.Online.Server.Faults;
        faults.EditReply = reply =>
        {
            // Only the first reply with nodes is altered; others pass through untouched.
            if (reply.getPveDungeonNodeReply is not { } yesterday) return;

            // Makes the reply look a day old, with no attempts left at node 7.
            reply.serverTime -= GameSession.SecondsPerDay;
            yesterday.nodeList[LastNode - 1].dayTimes = 0;
            // Removes the hook after one use, so the next request gets true data.
            faults.EditReply = null;
        };
        VelkUtil.Goto(GetNodeLink(1));
        WaitUntil(() => faults.EditReply == null);
        Game.Online.WaitForReplies();
        // The second round leaves time for the reload that the outdated reply should trigger.
        Game.Online.WaitForReplies();
        // The full 3 attempts prove that the altered zero was replaced.
        Assert.Equal(3, Map.GetNodeById(FirstDungeon, LastNode)!.time);
    }

    [Fact]
    public void Name_of_the_first_reward_is_not_cut_off()
    {
        List rewards = OpenFight(LastNode).m_ItemList;
        Assert.True(rewards.Clip, "There aren't enough rewards to scroll");
        var firstReward = (UI_ItemCell)rewards.Item(0)!;
        // A name that began left of the list's edge would be clipped there.
        Assert.InRange(firstReward.m_ItemName.GlobalRect.Left, rewards.GlobalRect.Left, firstReward.GlobalRect.Right);
    }

    [Fact]
    public void Player_returns_to_the_fight_page_if_the_server_refuses_a_fight()
    {
        UI_NodeDetailPanel page = OpenFight(1);
        // Empties the vigor on the server only. The client still believes it can pay, so it starts
        // the fight and the refusal comes from the server.
        EditServer(server => server.Pay(Vigor, server.Amount(Vigor)));
        page.m_SingleEnter.Click();
        Assert.True(GameSceneMgr.AreCloudsClosed);
        WaitUntil(() => !Screens.IsUIShow(ComDef.SwitchCloudUITask));
        Assert.True(Screens.IsUIShow(ComDef.NodeDetailPanel));
        Assert.False(FightUtil.Session.isInFight);
    }

    [Fact]
    public void Player_without_enough_vigor_for_a_fight_is_offered_more_vigor()
    {
        UI_NodeDetailPanel page = OpenFight(1);
        // Sets 5 vigor on both sides, so the client notices the shortage itself and the clouds
        // never close.
        SetAmount(Vigor, VigorCost - 1);
        page.m_SingleEnter.Click();
        Assert.True(Screens.IsUIShow(ComDef.PopUpPanel));
        Assert.False(GameSceneMgr.AreCloudsClosed);
    }

    [Fact]
    public void Fight_page_shows_the_power_of_the_selected_team()
    {
        UI_NodeDetailPanel page = OpenFight(1);
        Assert.Equal($"{Player.formationModel.GetDefaultFormationData().power}", page.m_PowerNumber2.Text);
        // Pages count from zero, so page 2 is the third team, which has no heroes.
        page.m_TeamList.Page = 2;
        Assert.Equal("0", page.m_PowerNumber2.Text);
    }

    [Fact]
    public void Team_without_heroes_cannot_fight()
    {
        UI_NodeDetailPanel page = OpenFight(1);
        page.m_TeamList.Page = 2;
        Game.Tap(page.m_SingleEnter);
        App.Step(0.5);
        Assert.Contains("hero", BootedGame.Message);
        Assert.False(FightUtil.Session.isInFight);
    }

    [Fact]
    public void Closing_the_team_editor_selects_the_default_team()
    {
        FormationModel teams = Player.formationModel;
        UI_NodeDetailPanel page = OpenFight(1);
        page.m_TeamList.Page = 2;
        Game.Tap(page.m_TeamEditor);
        App.Step(1);
        // The editor opens on the team chosen on the page; it counts from one, so page 2 becomes
        // 3.
        Assert.Equal(3, teams.currPageIndex);
        App.Press(Engine.Key.Escape);
        App.Step(1);
        Assert.Equal(teams.GetDefaultFormationData().teamId, page.m_TeamList.Page + 1);
    }

    [Fact]
    public void Fight_uses_the_selected_team()
    {
        FormationModel teams = Player.formationModel;
        UI_NodeDetailPanel page = OpenFight(1);
        // Team 2 gets a hero, since an empty team can't fight. Slots without a hero hold no
        // positive ID, hence the filter.
        teams.GetFormationData(2).UpdateHeroByIndex(0, teams.GetDefaultFormationData().heroList.First(hero => hero > 0));
        page.m_TeamList.Page = 1;
        Game.Tap(page.m_SingleEnter);
        WaitUntil(() => FightUtil.Session.isInFight);
        Assert.Equal(2, FightUtil.Session.Setup.Team?.teamId);
    }

    /// <summary>Completes the first dungeon and uses up today's attempts at its last node.</summary>
    private void UseUpAttempts() => EditServer(server =>
    {
        // Three fights are the whole daily allowance of a node.
        server.PayForFights(Map.GetNodeById(FirstDungeon, LastNode)!.config, times: 3);
        server.GetDungeonProgress(FirstDungeon).Stars.Add(3);
    });
}
