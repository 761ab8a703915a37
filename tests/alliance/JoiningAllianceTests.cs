/*
 * Plays through the screens of a player without an alliance: searching the list, reading details,
 * joining or applying, and founding an alliance. A typical test taps a control, waits until the
 * server's reply has changed Model, steps the app so that the screen catches up, and then compares
 * the two. Rows of the list follow the order of Model.Alliances, so the helpers turn an alliance
 * into a row by its index. Some tests alter replies through Server.Faults or change the model
 * directly to reach states that are hard to produce by tapping.
 */
using Common;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests finding, joining and creating alliances.</summary>
[Collection("Game")]
public sealed class JoiningAllianceTests : AllianceScreens
{
    private UI_UIControllerAllianceListUI AllianceList => Hall.m_AllianceListUi;

    [Fact]
    public void Alliance_cannot_be_created_with_the_name_of_an_existing_alliance()
    {
        // The balance is noted before the attempt to show that a refused name costs nothing.
        int diamonds = PlayerContext.UserBase.Diamond;
        SubmitForm(OpenCreationForm(), "Ravens");
        Game.Online.WaitUntil(() => MainScreenGame.Tip == Localize(Texts.NameTaken));
        Assert.False(Model.haveAlliance);
        Assert.Equal(diamonds, PlayerContext.UserBase.Diamond);
    }

    [Fact]
    public void New_alliance_has_the_chosen_settings_and_costs_the_displayed_price()
    {
        UI_Panel_AllianceChangeInfo form = OpenCreationForm();
        // One tap moves the recruitment mode from public to approval, and the next one changes the
        // flag's background. The symbol keeps its preset value, so the test covers both a changed
        // and an untouched setting.
        Game.Tap(form.m_RecruitmentModeRightBtn);
        Game.Tap(form.m_FlagBgRightBtn);
        Game.App.Step(1);
        Assert.Contains("By approval", form.VisibleText());
        // These values are read before the form is submitted, so the new alliance is compared with
        // what the player saw.
        string price = form.m_Price.Text;
        string background = form.m_FlagBg.Icon;
        string symbol = form.m_FlagIcon.Icon;

        int diamonds = PlayerContext.UserBase.Diamond;
        SubmitForm(form, "Nightwatch");
        Game.Online.WaitUntil(() => Model.haveAlliance);
        // The price is compared as text: a balance that falls from 1000 to 700 must match a
        // displayed "300".
        Assert.Equal(price, $"{diamonds - PlayerContext.UserBase.Diamond}");
        Assert.Equal("Nightwatch", OwnAlliance.allianceName);
        Assert.Equal(ALLIANCE_JOIN_TYPE.PRIVATE_JOIN, OwnAlliance.joinType);
        Assert.Equal(background, PathUtil.GetAllianceFlagBg(OwnAlliance.flagBG));
        Assert.Equal(symbol, PathUtil.GetAllianceFlagIcon(OwnAlliance.flagDP));
    }

    [Fact]
    public void Alliances_can_be_searched_by_name()
    {
        Game.Tap(AllianceList.m_SearchText);
        Game.App.Type("no such alliance");
        Game.Tap(AllianceList.m_SearchBtn);
        Game.Online.WaitUntil(() => AllianceList.m_NoAlliance.Visible);

        // Without this, the first search text would still be in the box when the next name is
        // typed. The second search is sent with Enter instead of the button, so both ways are
        // covered.
        AllianceList.m_SearchText.PlainText = "";
        Game.Tap(AllianceList.m_SearchText);
        Game.App.Type("Ravens").Press(Key.Enter);
        Game.Online.WaitUntil(() => Model.Alliances.Count == 1);
        Assert.Equal("Ravens", Model.Alliances[0].allianceName);
    }

    [Fact]
    public void Searching_for_alliances_without_a_name_lists_those_that_the_player_can_join()
    {
        int[] joinable = GetListedIds();
        // Narrowing the list to one alliance first makes the later wait for more than one
        // meaningful. With the full list still loaded, it would succeed before the new search was
        // answered.
        Model.SearchAlliances("Ravens");
        Game.Online.WaitUntil(() => Model.Alliances.Count == 1);

        Game.Tap(AllianceList.m_SearchBtn);
        Game.Online.WaitUntil(() => Model.Alliances.Count > 1);
        // The arrays are compared element by element, so the order of the alliances must be the
        // same too.
        Assert.Equal(joinable, GetListedIds());
        Assert.False(AllianceList.m_ExitAllianceBtn.Visible);
    }

    [Fact]
    public void Alliance_details_show_the_same_values_as_the_list_of_alliances()
    {
        Alliance alliance = FindPrivateAlliance();
        UI_AllianceItem row = ScrollTo(alliance);
        UI_Canvas_AllianceInfo details = OpenDetails(row);
        string[] facts = [alliance.allianceName, alliance.adminName, $"{alliance.alliancePeople}/25", $"{alliance.allianceCup}"];
        Text[] listTexts = [row.m_AllianceName, row.m_LeaderName, row.m_MemberNum, row.m_CupNum];
        Text[] detailTexts = [details.m_AllianceName, details.m_LeaderName, details.m_MemberNum, details.m_CupNum];
        Assert.Equal(facts, listTexts.Select(text => text.Text));
        Assert.Equal(facts, detailTexts.Select(text => text.Text));
    }

    [Fact]
    public void Alliance_details_show_the_players_cups_next_to_the_required_cups()
    {
        UI_Canvas_AllianceInfo details = OpenDetails(GetRow(0));
        // The required cups are stored as a step, not as a number of cups: step 2 is displayed as
        // 200.
        Model.CheckAllianceInfoData.alliance!.joinCup = 2;
        PlayerContext.Instance.arenaData.Score = 120;
        // The model was changed directly, without a reply from the server, so the screen has to be
        // told to redraw.
        details.Refresh();
        Assert.Equal("120/200", details.m_NeedCupNum.Text);
    }

    [Fact]
    public void Alliance_details_open_even_if_they_are_loaded_during_the_menu_animation()
    {
        // The reply has to arrive between Begin and End. Waiting for it before ending the
        // animation forces that order.
        Screens.MenuSlide.Begin();
        Game.Tap(GetRow(0).m_AllianceBtn);
        Game.Online.WaitUntil(() => Model.CheckAllianceInfoData.alliance != null);
        Screens.MenuSlide.End();
        Assert.True(Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI).Visible);

        Game.App.Step(1);
        // The details must also close normally, which shows that the delayed opening left the
        // screen in a usable state.
        Game.App.Press(Key.Escape).Step();
        Assert.False(Screens.IsUIShow(ComDef.AllianceInfoUI));
    }

    [Fact]
    public void Full_alliances_cannot_be_joined()
    {
        UI_AllianceItem row = GetRow(0);
        // Which button is visible depends on how the alliance recruits. Without this check, the
        // test would also pass for a row that never had a button.
        Assert.True(row.m_JoinBtn.Visible || row.m_ApplyBtn.Visible);

        Model.Alliances[0].alliancePeople = 25;
        Hall.Refresh();
        Assert.False(row.m_JoinBtn.Visible);
        Assert.False(row.m_ApplyBtn.Visible);
    }

    [Fact]
    public void Joining_a_public_alliance_returns_to_the_alliance_screen()
    {
        // This relies on a public alliance in the first row, because a private one wouldn't admit
        // the player at once.
        UI_Canvas_AllianceInfo details = OpenDetails(GetRow(0));
        Game.Tap(details.m_JoinBtn);
        Game.Online.WaitUntil(() => Model.haveAlliance);
        Assert.False(Screens.IsUIShow(ComDef.AllianceInfoUI));
    }

    [Fact]
    public void Player_does_not_join_an_alliance_that_has_just_appeared_under_the_finger()
    {
        // All other alliances move up when the list is reloaded.
        int first = Model.Alliances[0].allianceId;
        // Replies without a list of alliances pass through unchanged. In the others the first
        // alliance is dropped, so the one at index 1 moves to index 0.
        Game.Online.Server.Faults.EditReply = reply => reply.getAllianceListReply?.allianceList.RemoveAt(0);
        Model.GetJoinableAlliances();
        Game.Online.WaitUntil(() => Model.Alliances[0].allianceId != first);
        int index = Model.Alliances.ToList().FindIndex(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN);
        // The tap follows the reload without a pause, so it must be ignored.
        Game.Tap(GetRow(index).m_JoinBtn);
        // A join sent by mistake would need time to be answered. Checking haveAlliance straight
        // away could miss it.
        Game.Online.WaitForReplies();
        Assert.False(Model.haveAlliance);

        // After a second the row counts as settled, and the same tap must now work.
        Game.App.Step(1);
        Game.Tap(GetRow(index).m_JoinBtn);
        Game.Online.WaitUntil(() => Model.haveAlliance);
        Assert.Equal(Model.Alliances[index].allianceId, OwnAlliance.allianceId);
    }

    [Fact]
    public void Applying_to_a_private_alliance_replaces_the_apply_button_with_a_note()
    {
        Alliance alliance = FindPrivateAlliance();
        UI_AllianceItem row = ScrollTo(alliance);
        UI_Canvas_AllianceInfo details = OpenDetails(row);
        // Tap twice. The second tap mustn't replace the confirmation with an error message.
        Game.Tap(details.m_ApplyBtn);
        Game.Tap(details.m_ApplyBtn);
        Game.Online.WaitUntil(() => details.m_Applied.Visible);
        Assert.Equal(Localize(Texts.ApplicationSent), MainScreenGame.Tip);

        Game.Tap(details.m_BackBtn);
        Game.App.Step(1);
        Assert.True(row.m_Applied.Visible);
        Assert.False(row.m_ApplyBtn.Visible);
        // Single also fails if a second alliance is marked as applied to.
        Alliance applied = Model.Alliances.Single(listed => listed.joinState == ALLIANCE_MY_STATE.STATE_APPLY);
        Assert.Equal(alliance.allianceId, applied.allianceId);
    }

    [Fact]
    public void Alliance_details_show_that_the_player_has_applied_even_if_only_the_list_says_so()
    {
        // The server's details now deny the application while the list still reports it, so the
        // details screen has to take the list's state into account.
        Game.Online.Server.Faults.EditReply =
            reply => reply.getAllianceInfoReply?.allianceInfo?.joinState = ALLIANCE_MY_STATE.STATE_NORMAL;
        UI_AllianceItem row = ScrollTo(FindPrivateAlliance());
        Game.Tap(row.m_ApplyBtn);
        Game.Online.WaitUntil(() => row.m_Applied.Visible);

        UI_Canvas_AllianceInfo details = OpenDetails(row);
        Assert.True(details.m_Applied.Visible);
        Assert.False(details.m_ApplyBtn.Visible);
    }

    [Fact]
    public void Private_alliance_accepts_an_application_within_an_hour()
    {
        // The id is kept instead of the alliance, since the player's own alliance is read from
        // OwnAlliance later.
        int allianceId = FindPrivateAlliance().allianceId;
        Model.SetAllianceJoin(allianceId);
        Game.Online.WaitForReplies();
        // The hour passes on the server's clock alone. The game is then stepped separately, which
        // gives it time to learn of the acceptance without a further request from the test.
        Game.Online.Server.Clock.Advance(TimeSpan.FromHours(1));
        Game.App.Step(31);
        Game.Online.WaitUntil(() => Model.haveAlliance);
        Assert.Equal(allianceId, OwnAlliance.allianceId);
    }

    private static Alliance FindPrivateAlliance() =>
        Model.Alliances.First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PRIVATE_JOIN);

    private static int[] GetListedIds() => [.. Model.Alliances.Select(alliance => alliance.allianceId)];

    private UI_AllianceItem GetRow(int index) => (UI_AllianceItem)AllianceList.m_ListScro.Item(index)!;

    /// <summary>
    /// Brings the row into view before it's returned, since callers go on to tap it. The alliance
    /// must be in the current list, or IndexOf gives -1.
    /// </summary>
    private UI_AllianceItem ScrollTo(Alliance alliance)
    {
        int index = GetListedIds().IndexOf(alliance.allianceId);
        AllianceList.m_ListScro.ScrollTo(index);
        Game.App.Step(1);
        return GetRow(index);
    }

    /// <summary>
    /// Waits for the members, which come from the server, and then gives the panel a second to
    /// settle before it's used.
    /// </summary>
    private UI_Canvas_AllianceInfo OpenDetails(UI_AllianceItem row)
    {
        Game.Tap(row.m_AllianceBtn);
        Game.Online.WaitUntil(() => Model.CheckAllianceInfoData.allianceMembers.Count > 0);
        Game.App.Step(1);
        return Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI);
    }

    private UI_Panel_AllianceChangeInfo OpenCreationForm()
    {
        Game.Tap(Hall.m_No_TabToggle1);
        Game.App.Step(0.5);
        return Hall.m_NoAlliance.Children.OfType<UI_Panel_AllianceChangeInfo>().Single();
    }

    /// <summary>
    /// The tap puts the focus on the name box so that the typed text goes there. The method returns
    /// without waiting for the server, because callers expect different outcomes: an error tip or a
    /// new alliance.
    /// </summary>
    private void SubmitForm(UI_Panel_AllianceChangeInfo form, string name)
    {
        Game.Tap(form.m_InputAllianceName);
        Game.App.Type(name);
        Game.Tap(form.m_CreateAllianceBtn);
        Confirm();
    }
}
