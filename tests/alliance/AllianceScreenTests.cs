/*
 * Plays the alliance screens as a user would, against a local server inside the test, and checks
 * both what the screens show and what the client's model holds. The constructor starts a game,
 * waits for the list of alliances and opens the hall. From there a test founds an alliance with
 * Lead or enters one with Join, taps controls, and waits for the replies before it asserts.
 * Server.Edit changes the server's side alone, so the client must ask again or be told before the
 * change shows. Model and Screens reach shared static instances, and the Game collection keeps
 * these tests from running in parallel with others in it.
 */
using Common;
using PlayerInfo;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>A player's life with an alliance, on its screens and with the neighbors in it.</summary>
[Collection("Game")]
public sealed class AllianceScreenTests : IDisposable
{
    /// <summary>
    /// As a field initializer, this runs before the constructor's body, which already needs the
    /// game. The tests count on what this prepared world holds, such as a private and a public
    /// alliance, an alliance called Ravens, and more than two applicants after two days.
    /// </summary>
    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.World.Seed = 7;
        game.Save.User.level = 30;
        foreach (Building building in game.Save.City.Buildings) building.level = 8;
    });

    private readonly UI_Canvas_Alliance _hall;

    public AllianceScreenTests()
    {
        // The hall is opened only once the client has some alliances, since tests read
        // Alliances[0] and the first row straight away.
        _game.Online.WaitUntil(() => Model.Alliances.Count > 0);
        Screens.Open(ComDef.AllianceUI, push: true);
        _hall = Panel<UI_Canvas_Alliance>(ComDef.AllianceUI);
        // The hall asks for the player's alliance, and then for others. Their list must not come after a search.
        for (int i = 0; i < 2; i++) _game.Online.Send<Server.GetVigorPointReply>(
            new Client.ClientMessage { getVigorPoint = new() });
        _game.App.Step(1);
    }

    /// <summary>
    /// Looked up on each access instead of being kept in a field, so a test reads the current
    /// instance's state.
    /// </summary>
    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;
    private static UIManager Screens => UIManager.Instance;

    /// <summary>
    /// xUnit builds a new instance of the class for each test case and disposes of it afterwards,
    /// so no case inherits another's game.
    /// </summary>
    public void Dispose() => _game.Dispose();

    [Fact]
    public void Founding_an_alliance_costs_the_price_shown_and_requires_an_unused_name()
    {
        _game.Tap(_hall.m_No_TabToggle1);
        _game.App.Step(0.5);
        UI_Panel_AllianceChangeInfo form = _hall.m_NoAlliance.Children.OfType<UI_Panel_AllianceChangeInfo>().Single();
        // Taken before both attempts: the refused one must leave this balance untouched, and the
        // price of the successful one is measured from it.
        int diamonds = PlayerContext.UserBase.Diamond;
        // An alliance of this name exists already, so the server refuses and the player only gets
        // a tip.
        Name("Ravens");
        _game.Online.WaitUntil(() => MainScreenGame.Tip == Localize(Texts.NameTaken));
        Assert.Equal((false, diamonds), (Model.haveAlliance, PlayerContext.UserBase.Diamond));

        // One step to the right changes how players join, which line by line ends as PRIVATE_JOIN
        // in the founded alliance. The flag's ground is moved as well, so the later comparison
        // covers a choice and not only the form's first values.
        _game.Tap(form.m_RecruitmentModeRightBtn);
        _game.Tap(form.m_FlagBgRightBtn);
        // The form has to show the new choices first, because price and flag are read from it
        // next. They must be read before founding, while the form still stands for the alliance to
        // come.
        _game.App.Step(1);
        (string price, string ground, string sign) = (form.m_Price.Text, form.m_FlagBg.Icon, form.m_FlagIcon.Icon);
        Name("Nightwatch");
        _game.Online.WaitUntil(() => Model.haveAlliance);
        Assert.Equal(("Nightwatch", ALLIANCE_JOIN_TYPE.PRIVATE_JOIN), (Own.allianceName, Own.joinType));
        Assert.Equal(price, $"{diamonds - PlayerContext.UserBase.Diamond}");
        // The form holds icon paths and the alliance holds numbers, so PathUtil turns the numbers
        // into paths before they are compared.
        Assert.Equal((ground, sign), (PathUtil.GetAllianceFlagBg(Own.flagBG), PathUtil.GetAllianceFlagIcon(Own.flagDP)));

        void Name(string name)
        {
            // Without this, the second attempt could type "Nightwatch" behind the "Ravens" left by
            // the first.
            form.m_InputAllianceName.PlainText = "";
            _game.Tap(form.m_InputAllianceName);
            _game.App.Type(name);
            _game.Tap(form.m_CreateAllianceBtn);
            Confirm();
        }
    }

    [Fact]
    public void Leader_can_accept_or_ignore_applicants()
    {
        // Nobody else is taken in, so the member counts below start at one, and the private
        // setting makes newcomers wait for an answer.
        Lead(members: 0, ALLIANCE_JOIN_TYPE.PRIVATE_JOIN);
        _game.Online.Server.Clock.Advance(TimeSpan.FromDays(2));
        // Moving the server's clock tells the client nothing. It sees the applicants only after
        // asking for its alliance again.
        Model.GetAllianceInfo(isMy: true, 0);
        // At least three are needed: one to ignore, one to accept alone, and one or more left for
        // the button that accepts all.
        _game.Online.WaitUntil(() => Model.ApplyJoinMembers.Count > 2);
        _game.App.Step();
        int waiting = Model.ApplyJoinMembers.Count;
        Assert.Equal($"{waiting}", _hall.m_AllianceBaseInfoUI.m_ApplyJoinCount.Text);
        _game.Tap(_hall.m_AllianceBaseInfoUI.m_ApplyJoinToBtn);
        _game.App.Step(1);
        var applications = (UI_Panel_AllianceApplyToJoin)_hall.m_PanelChild.ChildAt(0);
        Assert.StartsWith("1/", applications.m_MaxMemberCountText.Text);
        // Escape closes the panel without answering anyone, so the number of applicants stays the
        // same.
        _game.App.Press(Key.Escape).Step();
        Assert.Equal((false, waiting), (applications.Visible, Model.ApplyJoinMembers.Count));
        _game.Tap(_hall.m_AllianceBaseInfoUI.m_ApplyJoinToBtn);
        _game.App.Step(1);
        var first = (UI_AllianceApplyToJoinItem)applications.m_ListScro.Item(0)!;
        _game.Tap(first.m_MemberHeadIcon);
        _game.Online.WaitUntil(() => PlayerContext.Instance.PlayerInfo.nickname == first.m_MemberNameText.Text);
        // The player's page is closed again so that the next taps reach the list of applicants.
        Screens.CloseUI(ComDef.PlayerInfoUI);
        _game.App.Step(1);
        // The second click isn't meant for whoever moves up.
        _game.Tap(first.m_IgnoreBtn);
        _game.Tap(first.m_IgnoreBtn);
        _game.App.Step(0.5);
        // Two quick taps may remove only one applicant: of 4 waiting, 3 are left, not 2.
        Assert.Equal(waiting - 1, applications.m_ListScro.ItemCount);
        // The row is fetched anew, because another applicant has moved to the top. Accepting him
        // makes two members, the founder included.
        _game.Tap(((UI_AllianceApplyToJoinItem)applications.m_ListScro.Item(0)!).m_AgreeBtn);
        _game.Online.WaitUntil(() => Model.MyAllianceInfoData.allianceMembers.Count == 2);
        _game.App.Step(1);
        _game.Tap(applications.m_AllagreeBtn);
        // The ignored applicant is missing and the founder is added, so the total equals the
        // number that waited: with 4 waiting, 4 - 1 + 1 = 4.
        _game.Online.WaitUntil(() => Model.MyAllianceInfoData.allianceMembers.Count == waiting);
        _game.App.Step(1);
        Assert.StartsWith($"Nightwatch {waiting}/25", _hall.m_AllianceBaseInfoUI.VisibleText());
    }

    [Fact]
    public void Leader_can_promote_and_demote_members_and_hand_over_the_alliance()
    {
        Lead(members: 2);
        // Kept as an id, because Friend searches by rank on each access and the ranks change
        // below.
        int friend = Friend;
        UI_PlayerAlliance card = LookAt(friend);
        // Ranks are numbers that fall as a member rises. The friend goes up to 3 and 2, back down
        // to 3 and up to 2 again, so both buttons are tried and he is a deputy when the alliance
        // is handed over.
        foreach ((Button order, int rank, string title) in ((Button, int, string)[])
            [(card.m_Btn_UpPosition, 3, "Elder"), (card.m_Btn_UpPosition, 2, "Deputy"),
            (card.m_Btn_DownPosition, 3, "Elder"), (card.m_Btn_UpPosition, 2, "Deputy")])
        {
            _game.Tap(order);
            Confirm();
            // The rank is held twice, in the player's page and in the member list. The test waits
            // for the first and then requires the second to agree.
            _game.Online.WaitUntil(() => PlayerContext.Instance.PlayerInfo.alliancePowerLevel == rank);
            _game.App.Step(1);
            Assert.Equal(rank, Model.MyAllianceInfoData.allianceMembers.Find(member => member.userId == friend)!.powerLevel);
            Assert.Contains(title, card.VisibleText());
        }
        _game.Tap(card.m_Btn_ChangeAdmin);
        Confirm();
        // Handing over costs the founder his own rank: he becomes an officer, and the friend's
        // name stands as the alliance's admin.
        _game.Online.WaitUntil(() => Model.MyMemberdata!.powerLevel == AllianceModuleData.Officer);
        Assert.Equal(PlayerContext.Instance.PlayerInfo.nickname, Own.adminName);
        Screens.CloseUI(ComDef.PlayerInfoUI);
        _game.App.Step(1);
        // The player's own row is the one whose m_MyMemberBtn is visible. Single also fails if no
        // row or several rows show it.
        UI_AllianceMemberItem me = _hall.m_AllianceMemberUI.m_ListScro.Children.Cast<UI_AllianceMemberItem>()
            .Single(row => row.m_MyMemberBtn.Visible);
        Assert.Equal(PathUtil.GetPowerLevelIcon(AllianceModuleData.Officer), me.m_MemberPositionIcon.Icon);
    }

    [Fact]
    public void Officer_can_remove_a_member()
    {
        Lead(members: 2);
        // The rank is set in the server's save only. The reload and the wait below make sure that
        // the client treats him as an officer before he removes anyone, or the test would still
        // run as the leader.
        _game.Online.Server.Edit(game => game.Save.Alliance.Position = AllianceModuleData.Officer);
        Model.GetAllianceInfo(isMy: true, 0);
        _game.Online.WaitUntil(() => Model.MyMemberdata!.powerLevel == AllianceModuleData.Officer);
        int removed = Friend;
        _game.Tap(LookAt(removed).m_Btn_Leave);
        Confirm();
        _game.Online.WaitUntil(() => !Model.MyAllianceInfoData.allianceMembers.Exists(member => member.userId == removed));
        // The test doesn't close the removed member's page itself. It has to go away with him.
        Assert.False(Screens.IsUIShow(ComDef.PlayerInfoUI));
    }

    [Fact]
    public void Notice_is_saved_when_its_text_box_loses_focus_unless_editing_was_canceled()
    {
        Lead(members: 0);
        _game.Tap(_hall.m_AllianceBaseInfoUI.m_EditBtn);
        // Escape gives up the edit, so the typed words must not reach the notice.
        _game.App.Type("No feast.").Press(Key.Escape).Step(1);
        Assert.DoesNotContain("No feast.", Own.allianceNotice);
        _game.Tap(_hall.m_AllianceBaseInfoUI.m_EditBtn);
        // End puts the cursor behind the present notice. The typed words are added to it, which is
        // why the checks look only at how the text ends.
        _game.App.Press(Key.End).Type("Feast tonight!");
        // News of the alliance doesn't disturb him.
        Model.GetAllianceInfo(isMy: true, 0);
        // Waiting for the reply to an unrelated request gives the alliance's reply, requested just
        // before, time to arrive while the text box is still being edited.
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        _game.App.Step(1);
        Assert.EndsWith("Feast tonight!", _hall.m_AllianceBaseInfoUI.m_AllianceNotice.Text);
        // A tap on something else takes the focus away, and that alone saves the notice.
        _game.Tap(_hall.m_AllianceBaseInfoUI.m_AllianceName);
        _game.Online.WaitUntil(() => Own.allianceNotice.EndsWith("Feast tonight!"));
    }

    [Fact]
    public void Alliance_settings_are_shown_to_others_and_change_nothing_else()
    {
        Lead(members: 0);
        // These values are set behind the form's back, so that saving one setting later can show
        // whether the others are kept.
        _game.Online.Server.Edit(game =>
        {
            Alliance own = game.Save.Alliance.Own!;
            (own.flagBG, own.flagDP, own.allianceflag, own.joinCup, own.joinLevel) = (2, 5, 2, 2, 4);
            own.allianceNotice = "Feast tonight!";
        });
        Model.GetAllianceInfo(isMy: true, 0);
        // The new flag number signals that the edited alliance has arrived. A form opened sooner
        // could show the old values.
        _game.Online.WaitUntil(() => Own.flagDP == 5);
        _game.App.Step(1);
        UI_Canvas_AllianceSetting settings = OpenSettings();
        UI_Panel_AllianceChangeInfo form = settings.m_Panel.Children.OfType<UI_Panel_AllianceChangeInfo>().Single();
        // Merely filling the form from the alliance must not count as a change.
        Assert.Equal((false, Own.allianceMessage), (form.HasUnsavedChanges, form.m_InputAllianceDeclaration.Text));
        _game.Tap(form.m_InputAllianceDeclaration);
        _game.App.Press(Key.End).Type("We never sleep.");
        // Neither a look at the others nor a way out discards it.
        _game.Tap(settings.m_BtnOther);
        _game.App.Step(1);
        // The search must replace this first entry, and reopening the settings must bring it back.
        int first = Model.Alliances[0].allianceId;
        _game.Tap(settings.m_OtherAlliance.m_SearchBtn);
        _game.Online.WaitUntil(() => Model.Alliances[0].allianceId != first);
        _game.Tap(settings.m_BackBtn);
        // The gift for newcomers lies over the hall.
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.JumpItemUI));
        // The gift can't be closed before its animation ends, so the click comes only after these
        // steps.
        _game.App.Step(3).Click(375, 1000).Step(1);
        Assert.False(Model.HasGift);
        // The others come from the first again.
        OpenSettings();
        _game.Online.WaitUntil(() => Model.Alliances[0].allianceId == first);
        // The form from the first visit is used again, with the declaration typed then still
        // unsaved in it. This tap raises joinCup from 2 to 3.
        _game.Tap(form.m_NeedCupRightBtn);
        _game.App.Step(1);
        _game.Tap(form.m_SaveAllianceSetting);
        _game.Online.WaitUntil(() => Own.allianceMessage.EndsWith("We never sleep."));
        // Saving must carry along what wasn't touched: flag, country number and notice are still
        // those set on the server.
        Assert.Equal((2, 5, 2, "Feast tonight!"), (Own.flagBG, Own.flagDP, Own.allianceflag, Own.allianceNotice));
        // Asking with isMy false loads his own alliance the way others see it, into
        // CheckAllianceInfoData.
        Model.GetAllianceInfo(isMy: false, Own.allianceId);
        Screens.Open(ComDef.AllianceInfoUI, push: false);
        _game.Online.WaitUntil(() => Model.CheckAllianceInfoData.alliance != null);
        _game.App.Step(1);
        var told = Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI);
        // joinCup and joinLevel are steps, not amounts. Step 3 for cups reads 500, where step 2
        // reads 200 in another test, and step 4 for the level reads 20.
        Assert.Equal(("500", "20"), (told.m_NeedCupNum.Text, told.m_NeedLevel.Text));
    }

    /// <summary>
    /// One button serves both cases: a founder who is alone disbands the alliance, and one with two
    /// others leaves it.
    /// </summary>
    [Theory]
    [InlineData(0, Texts.Disband)]
    [InlineData(2, Texts.Leave)]
    public void Players_without_an_alliance_see_the_list_again(int members, string order)
    {
        // Remembered before founding, because the list must start with the same alliance once the
        // player is without one again.
        int nearest = Model.Alliances[0].allianceId;
        Lead(members);
        UI_Canvas_AllianceSetting settings = OpenSettings();
        _game.Tap(settings.m_BtnOther);
        _game.App.Step(1);
        Assert.Equal(Localize(order), settings.m_OtherAlliance.m_ExitAllianceBtn.Title);
        _game.Tap(settings.m_OtherAlliance.m_ExitAllianceBtn);
        Confirm();
        _game.Online.WaitUntil(() => !Model.haveAlliance);
        _game.App.Step(1);
        Assert.Equal((false, true), (Screens.IsUIShow(ComDef.AllianceSettingUI), _hall.m_NoAlliance.VisibleInTree));
        _game.Online.WaitUntil(() => Model.Alliances[0].allianceId == nearest);
    }

    [Fact]
    public void An_alliance_shows_even_if_it_arrives_while_the_menu_still_slides()
    {
        // Begin and End enclose the request and its reply, so the alliance arrives in the middle
        // of the slide. The page must then be visible right after End, before any further step.
        Screens.MenuSlide.Begin();
        _game.Tap(((UI_AllianceItem)_hall.m_AllianceListUi.m_ListScro.Item(0)!).m_AllianceBtn);
        _game.Online.WaitUntil(() => Model.CheckAllianceInfoData.alliance != null);
        Screens.MenuSlide.End();
        Assert.True(Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI).Visible);
        _game.App.Step(1);
        _game.App.Press(Key.Escape).Step();
        Assert.False(Screens.IsUIShow(ComDef.AllianceInfoUI));

        // Where there is no room, nobody is invited.
        var full = (UI_AllianceItem)_hall.m_AllianceListUi.m_ListScro.Item(0)!;
        (int people, bool invites) = (Model.Alliances[0].alliancePeople, full.m_JoinBtn.Visible || full.m_ApplyBtn.Visible);
        // 25 is the most members an alliance holds. Only the client's copy is changed, and Refresh
        // draws the rows from it.
        Model.Alliances[0].alliancePeople = 25;
        _hall.Refresh();
        // The first value shows that the row did invite before it was full, so the hidden buttons
        // are due to the number of people.
        Assert.Equal((true, false, false), (invites, full.m_JoinBtn.Visible, full.m_ApplyBtn.Visible));
        // The true number is put back, because the player joins this alliance next.
        Model.Alliances[0].alliancePeople = people;

        // Who joins there is in his own hall.
        _game.Tap(((UI_AllianceItem)_hall.m_AllianceListUi.m_ListScro.Item(0)!).m_AllianceBtn);
        _game.Online.WaitUntil(() => Model.CheckAllianceInfoData.alliance != null);
        _game.App.Step(1);
        _game.Tap(Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI).m_JoinBtn);
        _game.Online.WaitUntil(() => Model.haveAlliance);
        // Joining closes the page by itself.
        Assert.False(Screens.IsUIShow(ComDef.AllianceInfoUI));
    }

    [Fact]
    public void Who_knocks_at_a_private_alliance_is_let_in_later_and_talks_there()
    {
        Alliance wanted = Model.Alliances.First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PRIVATE_JOIN);
        // The order matters as well as the ids: it is compared with a later search and gives the
        // wanted alliance's place in the list.
        int[] offered = [.. Model.Alliances.Select(alliance => alliance.allianceId)];
        Assert.False(_hall.m_AllianceListUi.m_ExitAllianceBtn.Visible);
        _game.Tap(_hall.m_AllianceListUi.m_SearchText);
        _game.App.Type("nobody is called so");
        _game.Tap(_hall.m_AllianceListUi.m_SearchBtn);
        _game.Online.WaitUntil(() => _hall.m_AllianceListUi.m_NoAlliance.Visible);
        _hall.m_AllianceListUi.m_SearchText.PlainText = "";
        // Without a name he finds those that he can join.
        _game.Tap(_hall.m_AllianceListUi.m_SearchBtn);
        _game.Online.WaitUntil(() => Model.Alliances.Count > 0);
        Assert.Equal(offered, Model.Alliances.Select(alliance => alliance.allianceId));
        _game.Tap(_hall.m_AllianceListUi.m_SearchText);
        // Enter must start the search just as the button does.
        _game.App.Type(wanted.allianceName).Press(Key.Enter);
        _game.Online.WaitUntil(() => Model.Alliances.Count == 1);
        _hall.m_AllianceListUi.m_SearchText.PlainText = "";
        _game.Tap(_hall.m_AllianceListUi.m_SearchBtn);
        _game.Online.WaitUntil(() => Model.Alliances.Count == offered.Length);
        // The row is brought into view before it is fetched and tapped. Its place is its index in
        // offered, which holds since the search without a name gives the same order.
        _hall.m_AllianceListUi.m_ListScro.ScrollTo(offered.IndexOf(wanted.allianceId));
        _game.App.Step(1);
        var row = (UI_AllianceItem)_hall.m_AllianceListUi.m_ListScro.Item(offered.IndexOf(wanted.allianceId))!;
        _game.Tap(row.m_AllianceBtn);
        _game.Online.WaitUntil(() => Model.CheckAllianceInfoData.allianceMembers.Count > 0);
        _game.App.Step(1);
        var info = Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI);
        string[] facts = [wanted.allianceName, wanted.adminName, $"{wanted.alliancePeople}/25", $"{wanted.allianceCup}"];
        Text[] inList = [row.m_AllianceName, row.m_LeaderName, row.m_MemberNum, row.m_CupNum];
        Text[] onPage = [info.m_AllianceName, info.m_LeaderName, info.m_MemberNum, info.m_CupNum];
        // The four facts are expected twice, first from the row in the list and then from the
        // alliance's page.
        Assert.Equal([.. facts, .. facts], inList.Concat(onPage).Select(text => text.Text));
        // One that asks for more says so beside what he has.
        (Model.CheckAllianceInfoData.alliance!.joinCup, PlayerContext.Instance.arenaData.Score) = (2, 120);
        // Requirement and score were changed in the client alone, so the page has to be redrawn.
        // Step 2 asks for 200 cups and the player has 120, which gives "120/200".
        info.Refresh();
        Assert.Equal("120/200", info.m_NeedCupNum.Text);
        _game.Tap(info.m_ApplyBtn);
        // A second tap must do no harm. Further down, Single requires that exactly one alliance is
        // marked as applied to.
        _game.Tap(info.m_ApplyBtn);
        _game.Online.WaitUntil(() => info.m_Applied.Visible);
        Assert.Equal(Localize(Texts.ApplicationSent), MainScreenGame.Tip);
        _game.Tap(info.m_BackBtn);
        _game.App.Step(1);
        // The row behind the page must have changed too, though the application was sent from the
        // page.
        Assert.Equal((true, false), (row.m_Applied.Visible, row.m_ApplyBtn.Visible));
        Assert.Equal(wanted.allianceId, Model.Alliances.Single(one => one.joinState == ALLIANCE_MY_STATE.STATE_APPLY).allianceId);

        _game.Online.Server.Clock.Advance(TimeSpan.FromHours(1));
        // The test sends no request for the alliance here. The client has to find out on its own,
        // while it runs on, that he was let in.
        _game.App.Step(31);
        _game.Online.WaitUntil(() => Model.haveAlliance);
        Assert.Equal(wanted.allianceId, Own.allianceId);
        _game.Tap(_hall.m_AllianceChatUI.m_ChatBtn);
        _game.App.Step(1);
        var chat = Panel<Chat.UI_ChatPanel>(ComDef.ChatUI);
        _game.Tap(chat.m_input);
        _game.App.Type("Hello, friends!");
        _game.Tap(chat.m_Btn_Send);
        ChatModel talk = PlayerContext.Instance.chatModel;
        _game.Online.WaitUntil(() => talk.GetLoopChatList2().Exists(line => line.Contains("Hello, friends!")));
        _game.App.Step(1);
        _game.Tap(chat.m_Btn_world);
        _game.App.Step(1);
        Assert.Equal("Great Hall", chat.m_Dropdown_Chat.Text);
        _game.Tap(chat.m_Back);
        _game.App.Step(1);
        Assert.Contains("Hello, friends!", _hall.m_AllianceChatUI.VisibleText());
        // His own message must not be announced to him as unread.
        Assert.False(_hall.m_AllianceChatUI.m_UnreadMessage.Visible);
    }

    [Fact]
    public void Members_are_helped_one_by_one_or_all_together()
    {
        Join();
        // At least three requests are needed, so that some are left for helping all after one was
        // helped alone.
        _game.Online.WaitUntil(() => Model.AllianceHelps.Count > 2);
        _game.App.Step();
        Assert.True(_hall.m_HelpRedPoint.Visible);
        _game.Tap(_hall.m_AllianceHelpBtn);
        _game.App.Step(1);
        var screen = Panel<UI_Canvas_AllianceHelp>(ComDef.AllianceHelpUI);
        (int wanted, int coins) = (screen.m_ListScro.ItemCount, PlayerContext.UserBase.AllianceCoin);
        // The second row is chosen rather than the first, so that removing the wrong row would be
        // noticed by the name that stays.
        var second = (UI_AllianceHelpItem)screen.m_ListScro.Item(1)!;
        string helped = second.m_MemberNameText.Text;
        _game.Tap(second.m_HelpBtn);
        _game.Online.WaitUntil(() => Model.DailyRewardCount > 0);
        Assert.StartsWith(Localize(Texts.HelpReward), MainScreenGame.Tip);
        _game.App.Step(1);
        Assert.Equal((wanted - 1, coins + 30), (screen.m_ListScro.ItemCount, PlayerContext.UserBase.AllianceCoin));
        // One help earns 30 coins, and 200 is the most that a day's help brings.
        Assert.Equal("30/200", screen.m_AllianceCurrency.Text);
        Assert.DoesNotContain(
            helped, screen.m_ListScro.Children.Cast<UI_AllianceHelpItem>().Select(row => row.m_MemberNameText.Text));

        _game.Tap(screen.m_HelpAllBtn);
        _game.Online.WaitUntil(() => screen.m_Tips.Visible);
        // wanted and coins date from before the first help, so this covers all requests together:
        // 3 give 90 coins, while 7 would give 210 and are cut to 200.
        Assert.Equal(coins + Math.Min(30 * wanted, 200), PlayerContext.UserBase.AllianceCoin);
        Assert.False(Model.CheckAllianceHelpRedPoint);

        // He spends it in the alliance's own shop. Meanwhile others want help.
        int[] kinds = [.. ConfigDataMgr.Instance.ItemListConfigs.Value!.Keys.Order()];
        // The amounts held before the gift. What the gift shows is compared with the difference to
        // these.
        int[] held = [.. kinds.Select(Held)];
        _game.Tap(screen.m_BackBtn);
        // The gift for newcomers lies over the hall.
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.JumpItemUI));
        _game.App.Step(3);
        // Both sides are pairs of item and amount, in ascending order of item. Items whose amount
        // didn't change are dropped, so the gift must show exactly what the player received.
        Assert.Equal(
            Panel<PVP.UI_RankRewardTip>(ComDef.JumpItemUI).m_Middle.m_rewardList.Children.Cast<Common.UI_ItemCell>()
                .Select(cell => (cell._configId, int.Parse(cell.m_Count.Text))).Order(),
            kinds.Select((kind, i) => (kind, Held(kind) - held[i])).Where(gain => gain.Item2 != 0));
        _game.App.Click(375, 1000).Step(1);
        _game.Tap(_hall.m_AllianceShopBtn);
        _game.App.Step(1);
        Assert.True(Panel<Shop.UI_ShopPanel>(ComDef.ShopUI).m_AllianceBtn.Selected);
        Screens.CloseUI(ComDef.ShopUI);
        _game.App.Step(1);
        _game.Tap(_hall.m_AllianceMissionBtn);
        _game.App.Step(1);
        var missions = Panel<MissionsUI.UI_FunctionMissionsPanel>(ComDef.FunctionalMissionsUI);
        Assert.Equal((true, "alliance"), (missions.VisibleInTree, missions.m_Task_btn.SelectedPage));
        // New requests come up as time passes on the server, and the red point must return without
        // the hall being asked to reload.
        _game.Online.Server.Clock.Advance(TimeSpan.FromHours(5));
        _game.Online.WaitUntil(() => Model.CheckAllianceHelpRedPoint);

        static int Held(int kind) => PlayerContext.Instance.cityData.GetItemCurrCount(kind);
    }

    [Fact]
    public void The_hall_shows_at_once_who_has_come_and_leads_out_who_is_removed()
    {
        Join();
        // Settings are for those who lead.
        Screens.Open(ComDef.AllianceSettingUI, push: true);
        var settings = Panel<UI_Canvas_AllianceSetting>(ComDef.AllianceSettingUI);
        // An ordinary member may open this screen, but this button only gives him a tip and leaves
        // him on the page with the other alliances.
        settings.m_BtnSetting.Press();
        Assert.Equal(Localize(Texts.NoPermission), MainScreenGame.Tip);
        Assert.True(settings.m_OtherAlliance.VisibleInTree);
        Screens.CloseUI(ComDef.AllianceSettingUI);
        int newcomer = 0;
        _game.Online.Server.Edit(game =>
            AllianceSimulation.AddMember(game, newcomer = game.World.Players.First(one => one.Alliance == null).Id));
        // Nothing is requested here: the newcomer has to appear in the client's list without the
        // test reloading the alliance.
        _game.Online.WaitUntil(() => Model.MyAllianceInfoData.allianceMembers.Exists(member => member.userId == newcomer));
        // Missions and requests for help must exist before the removal, or finding none afterwards
        // would prove nothing.
        Assert.NotEmpty(PlayerContext.Instance.MissionsModelData.AllianceMissionsList);
        _game.Online.WaitUntil(() => Model.CheckAllianceHelpRedPoint);
        BeRemoved();
        // Being removed closes the hall and clears what belonged to the alliance: the request for
        // help, the red point, the gift, the chat and the missions.
        Assert.False(Screens.IsUIShow(ComDef.AllianceUI));
        Assert.Null(PlayerContext.Instance.cityModel.RequestHelp);
        Assert.False(Model.CheckAllianceHelpRedPoint || Model.HasGift);
        Assert.Empty(PlayerContext.Instance.chatModel.GetLoopChatList2());
        Assert.Empty(PlayerContext.Instance.MissionsModelData.AllianceMissionsList);
    }

    /// <summary>
    /// The unsent text is tried in both situations, with the chat still open during the removal and
    /// with the chat left before it.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_is_removed_before_he_has_told_his_friends_tells_nobody_else(bool leavesTheChat)
    {
        Join();
        _game.Tap(_hall.m_AllianceChatUI.m_ChatBtn);
        _game.App.Step(1);
        var chat = Panel<Chat.UI_ChatPanel>(ComDef.ChatUI);
        _game.Tap(chat.m_input);
        _game.App.Type("Between us");
        Assert.Equal(("alliance", "Between us"), (chat.m_c1_btn.SelectedPage, chat.m_input.Text));
        if (leavesTheChat) _game.Tap(chat.m_Back);
        _game.App.Step(1);
        BeRemoved();
        if (leavesTheChat) Screens.Open(ComDef.ChatUI, push: true);
        _game.App.Step();
        // The chat must fall back to the rooms with an empty box. If the text stayed, his next
        // message there could carry words meant for the alliance.
        Assert.Equal(("rooms", ""), (chat.m_c1_btn.SelectedPage, chat.m_input.Text));
    }

    /// <summary>
    /// Only for use while the player is in an alliance, since the ! checks nothing when the code
    /// runs.
    /// </summary>
    private static Alliance Own => Model.MyAllianceInfoData.alliance!;

    /// <summary>
    /// The first listed member whose rank number is above 1, which passes over the leader. It
    /// throws if there is none, so Lead must have taken someone in.
    /// </summary>
    private static int Friend => Model.MyAllianceInfoData.allianceMembers.Find(member => member.powerLevel > 1)!.userId;

    /// <summary>Founds an alliance, and takes so many others in.</summary>
    private void Lead(int members, ALLIANCE_JOIN_TYPE joins = ALLIANCE_JOIN_TYPE.PUBLIC_JOIN)
    {
        // Goes through the model instead of the form, which has a test of its own.
        Model.SetAllianceCreate(new() { allianceName = "Nightwatch", joinType = joins });
        _game.Online.WaitUntil(() => Model.haveAlliance);
        _game.Online.Server.Edit(game =>
        {
            // The ids are collected before anyone is added, because adding members changes which
            // players the query would find. If the world had too few free players, Take would
            // return fewer and the wait below would not be met.
            int[] free = [.. game.World.Players.Where(one => one.Alliance == null).Take(members).Select(one => one.Id)];
            foreach (int one in free) AllianceSimulation.AddMember(game, one);
        });
        Model.GetAllianceInfo(isMy: true, 0);
        // The founder counts too: with members = 2, the list must hold 3.
        _game.Online.WaitUntil(() => Model.MyAllianceInfoData.allianceMembers.Count == members + 1);
        _game.App.Step(1);
    }

    private UI_Canvas_AllianceSetting OpenSettings()
    {
        _game.Tap(_hall.m_AllianceSettingBtn);
        _game.App.Step(1);
        return Panel<UI_Canvas_AllianceSetting>(ComDef.AllianceSettingUI);
    }

    private UI_PlayerAlliance LookAt(int friend)
    {
        // The member's index in the model is also his row in the hall's list. For someone who
        // isn't a member it would be -1.
        int place = Model.MyAllianceInfoData.allianceMembers.FindIndex(member => member.userId == friend);
        _game.Tap(((UI_AllianceMemberItem)_hall.m_AllianceMemberUI.m_ListScro.Item(place)!).m_MemberBtn);
        // PlayerInfo can still hold the player looked at before, so an open page alone isn't
        // enough: the id has to match as well.
        _game.Online.WaitUntil(() => Screens.IsUIShow(ComDef.PlayerInfoUI) && PlayerContext.Instance.PlayerInfo.userId == friend);
        _game.App.Step(1);
        return Panel<UI_PlayerInfo>(ComDef.PlayerInfoUI).m_Board.m_AlliancePlayer;
    }

    private void Join()
    {
        // Picks a public alliance because it takes the player in without an answer from its
        // leader. First throws if the list offers none.
        Model.SetAllianceJoin(Model.Alliances.First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN).allianceId);
        _game.Online.WaitUntil(() => Model.haveAlliance);
    }

    private void BeRemoved()
    {
        // The save is emptied before the news goes out, so that anything the client asks in
        // response already finds him without an alliance.
        _game.Online.Server.Edit(game => game.Save.Alliance = new AllianceSave());
        var news = new Server.GetChatChannelLogsReply { result = RESULT.RESULT_SUCCESS, channelId = ChatModel.AllianceRoom };
        // The message is built by hand as the server's news of the removal. With the highest
        // possible id it can't count as older than a message already received.
        news.messageList.Add(new()
        {
            messageId = int.MaxValue, messageType = MESSAGE_TYPE.MSG_ALLIANCE, messageText = "AllianceMessage_5",
            sender = new() { id = PlayerContext.UserBase.UserID, name = PlayerContext.UserBase.Nickname! },
        });
        // Raised directly at the client's subscribers, as if the reply had come from the server.
        MessagePublisher.Instance.RaiseEvent(news);
        _game.Online.WaitUntil(() => !Model.haveAlliance);
    }

    /// <summary>Says yes to the question that has just come up.</summary>
    private void Confirm()
    {
        // The box needs a moment to open before OK can be tapped, and another after it to close
        // before the test goes on.
        _game.App.Step(0.5);
        _game.Tap(BootedGame.MessageBox.m_Btn_ok);
        _game.App.Step(0.5);
    }
}
