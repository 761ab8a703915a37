/*
 * Tests the story chapter on the client against a local server: claiming single tasks, claiming
 * the whole chapter, badges, links and handling of updates. Most tests open the screen with
 * OpenStory and compare what it shows with Model and the player's currencies. Tests that need a
 * finished chapter call CompleteChapter first, which makes the server meet the tasks and waits
 * until the client agrees. Amounts are noted before a claim, because claiming changes the balances
 * and can replace the chapter on screen.
 */
using Common;
using MissionsUI;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The chapters of the story and their tasks.</summary>
[Collection("Game")]
public sealed class StoryTests : MissionScreens
{
    [Fact]
    public void Reward_of_an_unfinished_story_chapter_cannot_be_claimed()
    {
        Game.Tap(OpenStory().m_CollectAll);
        Assert.Equal("Finish everything in this chapter first.", MainScreenGame.Tip);
    }

    [Fact]
    public void Tapping_Go_on_a_story_task_about_heroes_opens_the_hero_screen()
    {
        UI_StoryMissionsPanel story = OpenStory();
        // Finds the task by its link. The index also serves for the row, since the screen lists
        // the tasks in the order of the model.
        int heroTask = Model.StoryMissionsList.FindIndex(task => task.Trace == "8");
        Game.Tap(GetTask(story, heroTask).m_GoTo);
        WaitUntil(() => Screens.IsUIShow(ComDef.DevelopUITask));
    }

    [Fact]
    public void Completed_story_task_shows_a_badge_even_if_the_chapter_is_unfinished()
    {
        // Keeps the item and waits for its status to change, so this also relies on updates
        // modifying the existing item and not replacing it.
        MissionsDataItem heroTask = Model.StoryMissionsList.Find(task => task.Trace == "8")!;
        Assert.NotEqual(MissionStatus.Completed, heroTask.Status);
        EditServer(server => server.Report(PlayerEvent.HeroLeveledUp, 2001, 3));
        WaitUntil(() => heroTask.Status == MissionStatus.Completed);
        Assert.True(Model.CheckStoryMissionsRedPoint());
        // One finished task is enough for the badge, while the chapter as a whole must remain
        // unfinished.
        Assert.False(Model.CheckChapterDone());
    }

    [Fact]
    public void Update_for_an_unknown_type_of_mission_does_not_complete_a_story_task_with_the_same_ID()
    {
        const int unknownType = 5;
        MissionsDataItem task = Model.StoryMissionsList[0];
        Assert.Equal(MissionStatus.InProgress, task.Status);
        // The ID equals that of a real story task and only the type differs. Matching by ID alone
        // would complete the task.
        var update = new Missions
        {
            missionId = task.missions.missionId,
            type = unknownType,
            status = (int)MissionStatus.Completed,
        };
        MessagePublisher.Instance.RaiseEvent(
            new Server.UpdateMissionReply { result = RESULT.RESULT_SUCCESS, missionList = { update } });
        Assert.Equal(MissionStatus.InProgress, task.Status);
    }

    [Fact]
    public void Reward_of_a_story_task_can_be_claimed_once()
    {
        CompleteChapter();
        UI_StoryMissionsPanel story = OpenStory();
        Assert.Equal("Build a farm (1/1) 3 Claim", GetTask(story, 0).VisibleText());
        int diamonds = PlayerContext.UserBase.Diamond;
        Game.Tap(GetTask(story, 0).m_Receive);
        WaitUntil(() => Model.StoryMissionsList[0].Status == MissionStatus.Claimed);
        // Lets the screen redraw, because the model changes to claimed before the row's text is
        // read.
        App.Step();
        Assert.Equal("Build a farm (1/1) 3 Received", GetTask(story, 0).VisibleText());
        Assert.Equal(diamonds + 3, PlayerContext.UserBase.Diamond);
    }

    [Fact]
    public void Claiming_a_story_chapter_also_claims_the_rewards_of_its_tasks()
    {
        CompleteChapter();
        UI_StoryMissionsPanel story = OpenStory();
        // Stores the count now, as the list belongs to the next chapter once the claim has gone
        // through.
        int taskCount = Model.StoryMissionsList.Count;
        Assert.EndsWith($"({taskCount}/{taskCount})", Model.GetChapterText().Progress);

        // Adds up the diamonds shown on the task rows. None of them is claimed individually, so
        // the chapter claim has to pay the whole sum.
        int taskReward = story.m_StoryMissionsList.Children.Cast<UI_StoryMissionsItem>()
            .Sum(task => int.Parse(task.m_Reward.m_Mineral.Text));
        (int Id, int Count)[] chapterRewards = [.. story.m_ItemRewards.m_ItemRewards.Children.Cast<UI_ItemCell>()
            .Select(cell => (cell._configId, int.Parse(cell.m_Count.Text)))];
        int diamonds = PlayerContext.UserBase.Diamond;
        // Notes how many of each chapter reward the player owns, in the order of chapterRewards,
        // so that the gains can be compared by index below.
        int[] amounts = [.. chapterRewards.Select(reward => GetAmount(reward.Id))];

        Game.Tap(story.m_CollectAll);
        WaitUntil(() => Model.chapterConfigId == 2);
        App.Step(1);
        Assert.Equal(diamonds + taskReward, PlayerContext.UserBase.Diamond);
        // The pop-up must include the task rewards too, and its diamonds must match what was
        // really added to the balance.
        Assert.Equal(taskReward, GetShownDiamonds());
        Assert.Equal(
            chapterRewards.Select(reward => reward.Count),
            chapterRewards.Select((reward, i) => GetAmount(reward.Id) - amounts[i]));
        Assert.Equal("Chapter 2", story.m_Part.Text);
        Assert.Equal(Localize("Saga2Name"), story.m_Name.Text);
    }

    /// <summary>
    /// After the last chapter there is no next one to move to, so IsSagaTold alone has to record
    /// the claim. The chapter counts as claimable when it is false and not when it is true.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Reward_of_the_last_story_chapter_can_be_claimed_once(bool isClaimed)
    {
        int lastChapter = ConfigDataMgr.Instance.StageTaskGroupListConfigs.Value!.Keys.Max();
        EditServer(server =>
        {
            server.Save.Missions.Chapter = lastChapter;
            server.Save.Missions.IsSagaTold = isClaimed;
            // Marks every task of the chapter as taken, so that no open task can influence the
            // result and the two cases differ only in isClaimed.
            server.Save.Missions.TasksTaken.UnionWith(server.Config.StageTaskSubListConfigs.Value![lastChapter]!.Keys);
        });
        // Requests the story explicitly, because the save was edited directly. The model is read
        // right after the reply.
        Game.Online.Send<Server.GetStoryMissionsReply>(new Client.ClientMessage { getStoryMissions = new() });
        Assert.Equal(lastChapter, Model.chapterConfigId);
        Assert.Equal(!isClaimed, Model.CheckChapterDone());
    }

    private static UI_StoryMissionsItem GetTask(UI_StoryMissionsPanel story, int index) =>
        (UI_StoryMissionsItem)story.m_StoryMissionsList.Item(index)!;

    private static int GetAmount(int itemId) => Player.cityData.GetItemCurrCount(itemId);

    /// <summary>Returns the number of diamonds in the reward pop-up.</summary>
    private static int GetShownDiamonds() => Panel<UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList.Children
        .Select(cell => ((UI_ItemCell2)cell).m_Btn_ItemCell)
        .Where(cell => cell._configId == (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND)
        .Sum(cell => int.Parse(cell.m_Count.Text));

    /// <summary>
    /// Steps once after opening, so the rows are filled before a test reads or taps them.
    /// </summary>
    private UI_StoryMissionsPanel OpenStory()
    {
        Screens.Open(ComDef.StoryMissionsUI, push: true);
        App.Step(1);
        return Panel<UI_StoryMissionsPanel>(ComDef.StoryMissionsUI);
    }

    /// <summary>Completes all tasks of the first chapter.</summary>
    private void CompleteChapter()
    {
        EditServer(server =>
        {
            // The chapter needs a hero level-up, won battles and a farm. The first is reported as
            // an event, while the other two are written into the save as a battle count and a
            // level 1 building.
            server.Report(PlayerEvent.HeroLeveledUp, 2001, 3);
            server.Save.Done[MissionKind.BattlesWon] = 2;
            server.Save.City.Buildings.Add(new() { buildingId = (int)EMBuildingType.Farmland, level = 1 });
        });
        // Returns once the client sees the chapter as done, so callers can open the screen and
        // claim at once.
        WaitUntil(Model.CheckChapterDone);
    }
}
