/*
 * Drives the item speed-up screen for one upgrade of the academy, with a job length that makes the
 * useful number of items predictable. The constructor starts the upgrade, cuts it to 800 seconds
 * on server and client, and opens the screen, so each test begins with nothing selected. Tests
 * then press the screen's buttons and compare its texts, the job's remaining time and the player's
 * item count. Several of them hold back the server's replies or shift the clock to check that no
 * item is used twice or in vain.
 */
using Common;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests selecting items on the screen that speeds up an upgrade.</summary>
[Collection("Game")]
public sealed class SpeedUpScreenTests : CityScreens
{
    private const int SecondsPerItem = 300;

    private readonly UI_Canvas_ItemSpeedUp _screen;

    public SpeedUpScreenTests()
    {
        // The job must exist before its time is set, because SetSecondsLeft reads the remaining
        // seconds from it.
        Model.OnClickUpgradeBuilding(Academy);
        WaitUntil(() => Academy.Job != null);
        // The last five minutes are free, so two items that save five minutes each are enough.
        SetSecondsLeft(800);
        Model.OnClickSpeedupByItem(Academy, EMPropSpeedupType.Upgrading);
        _screen = Panel<UI_Canvas_ItemSpeedUp>(ComDef.SpeedUpUITask);
        Game.App.Step();
    }

    private static BuildingData Academy => City.m_ResearchInstituteData!;

    private static int ItemCount => PlayerContext.Instance.AllItems.Sum(item => item.Count);

    private UI_PanelPropItem[] Items => [.. _screen.m_PropItemGroup.Children.Cast<UI_PanelPropItem>()];

    [Fact]
    public void Player_cannot_select_more_speed_up_items_than_the_job_needs()
    {
        // One item leaves 800 - 300 = 500 seconds, still above the free 300. The second leaves
        // 200, so the third press must change nothing.
        for (int i = 0; i < 3; i++) _screen.m_btnAdd.Press();
        Assert.Equal("2", _screen.m_txtAmont.Text);
    }

    [Fact]
    public void Player_can_select_more_of_a_speed_up_item_after_looking_at_another_one()
    {
        _screen.m_btnAdd.Press();
        // The marked item is the selected one. The test needs another item after it in the list to
        // switch to and back from.
        int selected = Array.FindIndex(Items, item => item.m_Mark.Visible);
        Items[selected + 1].Press();
        Items[selected].Press();
        _screen.m_btnAdd.Press();
        Assert.Equal("2", _screen.m_txtAmont.Text);
    }

    [Fact]
    public void Using_a_speed_up_item_shortens_the_job_and_resets_the_selection()
    {
        int secondsLeft = Academy.Job!.SecondsLeft;
        Assert.Equal(Duration.Full(secondsLeft), _screen.m_txtRestTime.Text);
        Assert.Equal("Last minutes free: 5m", _screen.m_txtCurrFreeTime.Text);
        Assert.False(_screen.m_btnUseProp.Enabled);

        _screen.m_btnAdd.Press();
        _screen.m_btnAdd.Press();
        _screen.m_btnMinus.Press();
        _screen.m_btnUseProp.Press();
        // Waiting for a drop of more than 150 seconds tells the item's effect from the ordinary
        // countdown. From 800, the wait ends below 650, and the range then accepts 495 to 500,
        // which leaves five seconds for time that passes meanwhile.
        WaitUntil(() => Academy.Job.SecondsLeft < secondsLeft - SecondsPerItem / 2);
        Assert.InRange(Academy.Job.SecondsLeft, secondsLeft - SecondsPerItem - 5, secondsLeft - SecondsPerItem);
        Assert.Equal("0", _screen.m_txtAmont.Text);
    }

    [Fact]
    public void Player_can_use_more_speed_up_items_soon_after_the_first_ones()
    {
        int itemCount = ItemCount;
        _screen.m_btnAdd.Press();
        _screen.m_btnUseProp.Press();
        Game.Online.WaitForReplies();

        Game.App.Step(0.5);
        _screen.m_btnAdd.Press();
        _screen.m_btnUseProp.Press();
        Game.Online.WaitForReplies();
        Assert.Equal(itemCount - 2, ItemCount);
    }

    [Fact]
    public void No_other_speed_up_items_are_used_until_the_server_has_confirmed_the_first_ones()
    {
        int itemCount = ItemCount;
        // While the server is silent, the first request stays unconfirmed. The suggestion pressed
        // next must end in the error tip instead of spending more items.
        using (new ServerSilence(Game.Online.Server))
        {
            _screen.m_btnAdd.Press();
            _screen.m_btnUseProp.Press();
            Game.App.Step(1.5);

            // The suggestion is still for the whole job.
            _screen.m_btnInstantUse.Press();
            _screen.m_btnUseSuggest.Press();
            Game.App.Step();
            Assert.Equal("The server did not respond.", MainScreenGame.Tip);
        }
        Game.Online.WaitForReplies();
        // Once the replies are in, just the first item is gone. About 500 seconds remain, so the
        // later suggestion needs one more item, which makes two in total.
        Assert.Equal(itemCount - 1, ItemCount);

        Game.App.Step(1);
        _screen.m_btnInstantUse.Press();
        _screen.m_btnUseSuggest.Press();
        WaitUntil(() => Academy.IsFreeToFinish);
        Assert.Equal(itemCount - 2, ItemCount);
    }

    [Fact]
    public void Speed_up_items_are_not_wasted_if_the_player_uses_them_right_after_the_computer_has_slept()
    {
        int itemCount = ItemCount;
        _screen.m_btnAdd.Press();
        _screen.m_btnAdd.Press();
        // During sleep, the dates of the device and the server advance, but the client's timers don't.
        Game.App.App.Clock.ShiftDate(TimeSpan.FromSeconds(400));
        _screen.m_btnUseProp.Press();
        Game.Online.WaitForReplies();
        // The shift leaves about 400 of the 800 seconds, so two items would save more than needed.
        // The first press must therefore use none.
        Assert.Equal(itemCount, ItemCount);

        Game.App.Step(1);
        // No item is added again before this press, yet one is used: the selection must have
        // shrunk to what 400 seconds need, as 400 - 300 = 100 is within the free time.
        _screen.m_btnUseProp.Press();
        WaitUntil(() => Academy.IsFreeToFinish);
        Assert.Equal(itemCount - 1, ItemCount);
    }

    [Fact]
    public void Job_that_becomes_free_while_the_player_is_asked_to_pay_can_be_finished_for_free()
    {
        City.CityPopupPanelNeedSkip = true;
        int diamonds = PlayerContext.UserBase.Diamond;
        // The job is five seconds short of being free when the question about diamonds opens, so
        // it becomes free while the question is still on screen.
        SetSecondsLeft(Academy.Job!.FreeTime + 5);
        PlayerContext.Instance.AllItems.Clear();
        UIManager.ScheduleRefresh();
        Game.App.Step();
        // Without any items, the screen offers to pay with diamonds.
        _screen.m_btnInstantUse.Press();
        WaitUntil(() => Academy.IsFreeToFinish);

        Game.TapOk();
        Game.Online.WaitForReplies();
        Assert.Equal((null, diamonds), (Academy.Job, PlayerContext.UserBase.Diamond));
    }

    [Fact]
    public void Speed_up_items_can_be_selected_with_the_slider()
    {
        _screen.m_sliderAmont.Value = 1;
        // The test raises the event itself, as a stand-alone step after setting the value, so that
        // the screen's handler runs.
        _screen.m_sliderAmont.Changed.Raise(_screen.m_sliderAmont);
        Assert.Equal(("1", "5m"), (_screen.m_txtAmont.Text, _screen.m_txtCurrSpeedupTime.Text));
    }

    [Fact]
    public void Speed_up_screen_shows_where_to_get_missing_items()
    {
        // Tags in square brackets surround the count, so this finds a count of exactly 0; a count
        // of 10 would read ]10[ and not match.
        UI_PanelPropItem missing = Items.Last(item => item.m_Count.Text.Contains("]0["));
        missing.Press();
        _screen.m_btnGetProp.Press();
        Assert.Equal(missing.m_Name.Text, Panel<UI_AccessPanel>(ComDef.GetItemUITask).m_ItemName.Text);
    }

    [Fact]
    public void Speed_up_screen_closes_when_the_job_is_finished()
    {
        Academy.SpeedUpToFinish();
        Game.App.Step();
        Assert.False(IsOpen(ComDef.SpeedUpUITask));
    }

    /// <summary>Shortens the upgrade on both server and client.</summary>
    private void SetSecondsLeft(int seconds)
    {
        // With 1000 seconds left and 800 wanted, 200 are skipped. The same number is taken from
        // the server's end time and the client's job, since the two would otherwise disagree about
        // when the job ends.
        int skippedSeconds = Academy.Job!.SecondsLeft - seconds;
        Game.Online.Server.Edit(server =>
            server.Save.City.Buildings.Single(saved => saved.id == Academy.m_InstanceID).endTime -= skippedSeconds);
        Academy.SpeedUp(skippedSeconds);
    }
}
