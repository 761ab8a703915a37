/*
 * Plays through the campaign map on a running game: chapters are unlocked, revealed, selected and
 * remembered, and locked ones explain themselves when they are tapped. Progress is written
 * directly to the server and reaches the client only when it loads that data, so tests edit the
 * server first and then open the map or request the chapters. Map is the model with the saved
 * selection, while MainScreen.Map is the view, which exists only while the map is open. Most steps
 * are followed by App.Step or WaitUntil, because the view changes over time.
 */
using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The campaign map with its chapters and dungeons.</summary>
[Collection("Game")]
public sealed class CampaignMapTests : CampaignScreens
{
    /// <summary>
    /// The map has to be open, because the view is null otherwise.
    /// </summary>
    private static bool ShowsWholeMap => MainScreenGame.MainScreen.Map!.ShowsOverview;

    [Fact]
    public void Completing_a_chapter_returns_to_the_map_and_reveals_the_next_chapter()
    {
        OpenFirstDungeon();
        Chapter next = CompleteFirstChapter();
        Game.Tap(NodeList.m_ButtonClose);
        App.Step(3);
        Assert.True(ShowsWholeMap);
        // Revealing a chapter clears its mark as new, so the mark shows whether the reveal took
        // place.
        Assert.False(next.isNew);
    }

    [Fact]
    public void Chapter_unlocked_while_the_map_is_closed_is_revealed_when_the_map_opens()
    {
        Chapter next = CompleteFirstChapter();
        // No chapter has the index -1, so the saved selection can't point to the new chapter
        // before the map opens.
        Map.SaveChapterIndexToLocal(-1);
        GoToMap();
        WaitUntil(() => !next.isNew);
    }

    [Fact]
    public void Completed_dungeons_are_not_marked_with_swords()
    {
        CompleteFirstChapter();
        GoToMap();
        int lastDungeon = Map.GetDungeonListByChapterId(Map.selectedChapterId).Count - 1;
        Assert.False(GetDungeonButton(lastDungeon).m_Sward.Visible);
    }

    [Fact]
    public void Selected_chapter_is_remembered_after_a_restart()
    {
        Chapter next = CompleteFirstChapter();
        int dungeon = Map.GetDungeonListByChapterId(next.config.ChapterID)[0].config.DungeonID;
        // Two stars for a single node make the label of this dungeon start with "2/". The edit has
        // to come before the map loads the dungeons.
        EditServer(server => server.GetDungeonProgress(dungeon).Stars.Add(2));
        GoToMap();
        ShowWholeMap();
        Game.Tap(GetChapterTitle(1));
        App.Step(2);
        Assert.Equal(next.config.ChapterID, Map.selectedChapterId);
        Assert.StartsWith("2/", GetDungeonButton(0).m_StarNumber.m_StarT.Text);

        // A second model reads the saved selection as a restarted game would, without sharing the
        // state of the running one.
        var restartedMap = new WorldMap();
        restartedMap.Initialize();
        Assert.Equal(next.config.ChapterID, restartedMap.selectedChapterId);

        ShowWholeMap();
        Game.Tap(GetChapterTitle(0));
        App.Step(2);
        Assert.Equal(Map.IndexToChapterId(0), Map.selectedChapterId);
    }

    [Fact]
    public void Map_returns_to_the_first_chapter_after_the_player_starts_over()
    {
        Map.SaveChapterIndexToLocal(3);
        // The selection saved above doesn't fit a player without progress. Processing this reply
        // has to set it back to the first chapter.
        Game.Online.Send<Server.GetPveLastLogReply>(new Client.ClientMessage { getPveLastLog = new() });
        Assert.Equal(0, Map.selectedChapterIndex);
        Assert.Equal(Map.IndexToChapterId(0), Map.selectedChapterId);
    }

    [Fact]
    public void Campaign_map_opens_even_if_the_dungeons_cannot_be_loaded()
    {
        // Only the reply with the dungeons is changed. For other replies the property is null, and
        // the assignment is skipped.
        Game.Online.Server.Faults.EditReply = reply => reply.getPveDungeonReply?.result = RESULT.RESULT_FAIL;
        GoToMap();
        Assert.False(ShowsWholeMap);
    }

    [Fact]
    public void Tapping_a_locked_chapter_explains_how_to_unlock_it()
    {
        GoToMap();
        ShowWholeMap();
        Assert.True(ShowsWholeMap);
        // Indices start at 0, so this is the second chapter, which is locked for a new player.
        Game.Tap(GetChapterTitle(1));
        Assert.Equal("Finish the previous chapter first.", MainScreenGame.Tip);
    }

    [Fact]
    public void Locked_dungeon_cannot_be_opened()
    {
        GoToMap();
        Game.Tap(GetDungeonButton(1));
        Assert.Equal(Localize(Texts.AreaLocked), MainScreenGame.Tip);
        Assert.False(Screens.IsUIShow(ComDef.NodeListPanel));
    }

    [Fact]
    public void Chapter_shows_only_its_own_dungeons()
    {
        GoToMap();
        int count = CampaignRules.GetDungeons(ConfigDataMgr.Instance).Count(row => row.ChapterID == Map.selectedChapterId);
        // The last valid index is one less than the number of dungeons, so the next index must
        // find nothing. Entries left over from other chapters would make it succeed.
        Assert.NotNull(GetTutorialTarget(ComDef.PVEUITask, "ListItem", count - 1));
        Assert.Null(GetTutorialTarget(ComDef.PVEUITask, "ListItem", count));
    }

    [Fact]
    public void City_buttons_reappear_after_leaving_the_map()
    {
        GoToMap();
        Assert.False(Game.MainPanel.m_MainBoard.m_BtnTeam.VisibleInTree);
        Game.Tap(Game.MainPanel.m_MainBoard.m_BackHome);
        App.Step(3);
        Assert.True(Game.MainPanel.m_MainBoard.m_BtnTeam.VisibleInTree);
        Assert.False(Game.MainPanel.m_BtnMap.VisibleInTree);
    }

    [Fact]
    public void Tutorial_can_open_a_chapter()
    {
        GoToMap();
        ShowWholeMap();
        // The target names the screen, the kind of element and its index, separated by "|".
        var step = new GuideForcedClickConfig { Target = "PVEUITask|ChapterItem|0" };
        Screens.Open(ComDef.GuideUI, push: false, ("param", new GuideUIParam(step, null)));
        App.Step(1);
        // The tap goes to the gap in the tutorial's cover and has to reach the chapter below it.
        Game.Tap(Panel<Guide.UI_GuideMain>(ComDef.GuideUI).m_Hole);
        App.Step(2);
        Assert.True(GetDungeonButton(0).VisibleInTree);
    }

    [Fact]
    public void Chapter_link_without_an_ID_opens_the_farthest_unlocked_chapter()
    {
        Chapter next = CompleteFirstChapter();
        GoToMap();
        // Without an ID the link has to choose by itself. The second chapter has just been
        // unlocked, so it is the farthest one.
        VelkUtil.Goto("17");
        WaitUntil(() => Map.selectedChapterId == next.config.ChapterID);
    }

    /// <summary>
    /// The map button is visible only in the campaign, so the map has to be open before this is
    /// called.
    /// </summary>
    private void ShowWholeMap()
    {
        Game.Tap(Game.MainPanel.m_BtnMap);
        App.Step(2);
    }

    /// <summary>Wins all nodes of the first chapter, and returns the second chapter, which is then unlocked.</summary>
    private Chapter CompleteFirstChapter()
    {
        EditServer(server =>
        {
            foreach (Dungeon dungeon in Map.GetDungeonListByChapterId(Map.IndexToChapterId(0)))
            {
                int dungeonId = dungeon.config.DungeonID;
                List<int> stars = server.GetDungeonProgress(dungeonId).Stars;
                // Only the nodes without a result are added. With 10 nodes and 3 results, 7 more
                // follow with one star each, and the existing ones are kept.
                int missing = Map.GetNodeyListByDungeonId(dungeonId).Count - stars.Count;
                stars.AddRange(Enumerable.Repeat(1, missing));
            }
        });

        // Load nothing but the list of chapters, because this list alone has to be enough to unlock the new chapter.
        Chapter next = Map.chapterMap.Values.ElementAt(1);
        PVEMessage.Instance.SendGetPveChapter();
        // The edit changed only the server, so the client's chapter stays locked until the reply
        // has arrived.
        WaitUntil(() => next.unlocked);
        return next;
    }
}
