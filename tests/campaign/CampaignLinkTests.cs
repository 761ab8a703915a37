/*
 * Follows links the way the game's own buttons do and checks which screen or scene opens, and
 * where the player ends up after closing it. A link is a number for the kind of target, optionally
 * followed by IDs that are separated by semicolons. VelkUtil.Goto is enough for links that only
 * open a page or show a tip, while FollowLink also takes the scene that the link has to lead to.
 * Scenes and screens change over several frames, so tests step the app or wait before they look at
 * the result.
 */
using Common;
using PVE;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Links to chapters, dungeons and nodes of the campaign, and to the Daily Trials.</summary>
[Collection("Game")]
public sealed class CampaignLinkTests : CampaignScreens
{
    private const string CampaignLink = "2", TrialsLink = "26";

    /// <summary>
    /// Finds the gate of the first trial that is open at the moment, because the test can't assume
    /// a particular one. The trials screen has to be open already.
    /// </summary>
    private static Node GateOfOpenTrial
    {
        get
        {
            DailyCopyData2 trial = Player.DailyCopyMgr.AllDatas.First(trial => trial.IsOpen);
            return Panel<UIPrefab.UI_Canvas_DailyCopy>(ComDef.DailyCopyUITask).FindDeep($"Gate{trial.m_Config.DungeonType}")!;
        }
    }

    private static DailyCopy.UI_CopyNodeListPanel TrialNodes =>
        Panel<DailyCopy.UI_CopyNodeListPanel>(ComDef.CopyNodeListUITask);

    [Fact]
    public void Link_to_a_locked_area_only_explains_what_unlocks_it()
    {
        // One level below the requirement is the highest level at which the trials are still
        // locked.
        PlayerContext.UserBase.Level = TrialStatus.UnlockLevel - 1;
        (string Link, string Reason)[] cases =
        [
            ($"1;{FirstDungeon + 1};1", Localize(Texts.StageLocked)),
            ($"18;{FirstDungeon + 1}", Localize(Texts.AreaLocked)),
            ($"17;{Map.IndexToChapterId(1)}", Localize(Texts.AreaLocked)),
            (TrialsLink, "Reach player level 12"),
        ];
        foreach ((string link, string reason) in cases)
        {
            App.Step(5);
            VelkUtil.Goto(link);
            // The link is part of both tuples so that a failure shows which case it belongs to.
            Assert.Equal((link, reason), (link, MainScreenGame.Tip));
        }
        Assert.False(Screens.IsUIShow(ComDef.NodeDetailPanel));
    }

    [Fact]
    public void Locked_nodes_and_trials_are_marked_as_locked_in_the_list_of_item_sources()
    {
        PlayerContext.UserBase.Level = TrialStatus.UnlockLevel - 1;
        // The second source is a node in the dungeon after the first one, which a new player
        // hasn't reached.
        IntIntInt[] lockedSources = [new((int)JumpType.Trials, 0, 0), new((int)JumpType.Node, FirstDungeon + 1, 1)];
        Assert.DoesNotContain(lockedSources, source => ItemSources.Instance.Describe(source)!.IsOpen);
    }

    [Fact]
    public void Trials_are_among_the_sources_of_everything_that_they_give()
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        // The configuration is nested by trial, dungeon and node, so two levels are flattened to
        // reach the nodes.
        IEnumerable<DailyRaidConfig> nodes =
            config.DailyRaidConfigs.Value!.Values.SelectMany(trial => trial.Values).SelectMany(dungeon => dungeon.Values);
        IEnumerable<IntInt> rewards = nodes.SelectMany(node => CityUtil.GetIntInt(node.DropIcon));
        Assert.All(rewards.Select(reward => reward.m_Key).Distinct(), id =>
        {
            List<IntIntInt> sources = CityUtil.GetIntIntInt(config.GetItemListConfig(id)!.Output);
            // Compares two tables that are maintained separately: a reward of a trial also has to
            // name the trials in the item's own list of sources.
            Assert.Contains(sources, source => source.m_Key1 == (int)JumpType.Trials);
        });
    }

    [Fact]
    public void Closing_a_fight_page_that_was_opened_by_a_link_returns_to_the_previous_screen()
    {
        // This screen is the one that the player has to find again after closing the fight page.
        Screens.Open(ComDef.BackPackUI, push: true);
        VelkUtil.Goto(GetNodeLink(3));
        App.Step(1);
        Assert.EndsWith(" 1-3", FightPage.m_Name.Text);
        Component[] stars = [FightPage.m_Star1, FightPage.m_Star2, FightPage.m_Star3];
        Assert.Equal([true, true, false], stars.Select(star => star.Child("Star")!.Visible));

        Game.Tap(FightPage.m_Back);
        Assert.True(Screens.IsUIShow(ComDef.BackPackUI));
    }

    [Fact]
    public void Link_to_a_dungeon_closes_other_screens()
    {
        Screens.Open(ComDef.BackPackUI, push: true);
        VelkUtil.Goto($"18;{FirstDungeon}");
        // The link changes the scene, which takes several frames. The screens can be checked only
        // after that.
        WaitUntil(() => GameSceneMgr.CurState == GameSceneState.AtPve);
        Assert.False(Screens.IsUIShow(ComDef.BackPackUI));
        Assert.True(Screens.IsUIShow(ComDef.NodeListPanel));
    }

    [Fact]
    public void Winning_a_fight_opened_from_a_list_of_item_sources_returns_to_the_fight_page()
    {
        // Output lists the sources of an item as links separated by "|". Splitting it finds an
        // exact match, so the link to node 1 isn't confused with one to node 10.
        ItemListConfig neededItem = ConfigDataMgr.Instance.ItemListConfigs.Value!.Values
            .First(item => item.Output.Split('|').Contains(GetNodeLink(1)));
        Player.developModel.OpenGetItem(neededItem.ItemID, need: 5);
        App.Step(1);
        // The item may have several sources, so the entry is picked by its description, which ends
        // with the number of the node.
        Develop.UI_AccessCell source = Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_GetItemList.Children
            .Cast<Develop.UI_AccessCell>().First(source => source.m_Desc.Text.EndsWith(" 1"));
        Game.Tap(source.m_Goto);
        App.Step(1);
        Assert.EndsWith(" 1-1", FightPage.m_Name.Text);

        Game.Tap(FightPage.m_SingleEnter);
        // The fight has to be on screen before its result can be reported.
        WaitUntil(() => FightUtil.FightContr.View != null);
        ReportVictory();
        WaitUntil(() => Screens.IsUIShow(ComDef.PveWinUITask));
        ConfirmVictory();
        Assert.True(Screens.IsUIShow(ComDef.NodeDetailPanel));
    }

    [Fact]
    public void Player_can_return_to_the_city_after_following_a_link_from_a_dungeon_to_the_map()
    {
        OpenFirstDungeon();
        FollowLink(CampaignLink, GameSceneState.AtPve);
        Assert.True(Game.MainPanel.m_BtnMap.VisibleInTree);
        // The way back has two stages: Escape leads from the dungeon to the map, and the home
        // button leads from there to the city.
        App.Press(Engine.Key.Escape);
        App.Step(2);
        Assert.NotNull(MainScreenGame.MainScreen.Map);
        Game.Tap(Game.MainPanel.m_MainBoard.m_BackHome);
        App.Step(3);
        Assert.Equal(GameSceneState.AtMain, GameSceneMgr.CurState);
    }

    [Fact]
    public void Player_can_return_to_the_city_after_following_a_link_from_a_dungeon_to_the_trials()
    {
        OpenFirstDungeon();
        FollowLink(TrialsLink, GameSceneState.AtDailyCopy);
        Assert.False(Game.MainPanel.m_BtnMap.VisibleInTree);
        App.Press(Engine.Key.Escape);
        App.Step(2);
        // The trials aren't part of the campaign, so Escape must not open the map on the way back.
        Assert.Null(MainScreenGame.MainScreen.Map);
    }

    [Fact]
    public void Closing_a_fight_page_that_was_opened_from_a_trial_returns_to_the_trial()
    {
        OpenTrialFight();
        // The link leads from a trial to a campaign node, so closing the page must lead to the
        // trial's node list and not to the map.
        VelkUtil.Goto(GetNodeLink(1));
        App.Step(1);
        Game.Tap(FightPage.m_Back);
        App.Step(1);
        Assert.True(Screens.IsUIShow(ComDef.CopyNodeListUITask));
    }

    [Fact]
    public void Trial_can_be_entered_again_after_following_a_link_to_the_campaign()
    {
        OpenTrialFight();
        FollowLink(CampaignLink, GameSceneState.AtPve);
        // If the trials screen stayed open behind the campaign, the second link would find the old
        // screen and its used gate.
        Assert.False(Screens.IsUIShow(ComDef.DailyCopyUITask));
        FollowLink(TrialsLink, GameSceneState.AtDailyCopy);
        Assert.True(GateOfOpenTrial.Touchable);
    }

    [Fact]
    public void Returning_to_the_city_from_a_trial_closes_its_node_list()
    {
        FollowLink(TrialsLink, GameSceneState.AtDailyCopy);
        Game.Tap(GateOfOpenTrial);
        App.Step(2);
        Assert.True(Screens.IsUIShow(ComDef.CopyNodeListUITask));
        // The node list is still open when the home button is tapped, so leaving the scene has to
        // close it.
        Game.Tap(Game.MainPanel.m_MainBoard.m_BackHome);
        App.Step(3);
        Assert.Equal(GameSceneState.AtMain, GameSceneMgr.CurState);
        Assert.False(Screens.IsUIShow(ComDef.CopyNodeListUITask));
    }

    /// <summary>Enters an open trial and opens the page of its first fight.</summary>
    private void OpenTrialFight()
    {
        // The order matters: the gate exists only on the trials screen, and the node list opens
        // only after the gate was tapped.
        FollowLink(TrialsLink, GameSceneState.AtDailyCopy);
        Game.Tap(GateOfOpenTrial);
        App.Step(2);
        Game.Tap(TrialNodes.m_Middle.m_ChallengeList.Item(0)!);
        App.Step(1);
    }
}
