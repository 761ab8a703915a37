using Common;
using PlayerInfo;
using UIPrefab;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>A player's life with an alliance, on its screens and with the neighbours in it.</summary>
[Collection("Game")]
public sealed class AllianceScreenTests : IDisposable
{
    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.World.Seed = 7;
        game.Save.User.level = 30;
        foreach (Building building in game.Save.City.Buildings) building.level = 8;
    });

    private readonly UI_Canvas_Alliance _hall;

    public AllianceScreenTests()
    {
        _game.Online.Until(() => Model.Alliances.Count > 0);
        Screens.Open(ComDef.AllianceUI, push: true);
        _hall = Panel<UI_Canvas_Alliance>(ComDef.AllianceUI);
        // The hall asks for the player's alliance, and then for others. Their list must not come after a search.
        for (int i = 0; i < 2; i++) _game.Online.Ask<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        _game.App.Step(1);
    }

    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;
    private static UIManager Screens => UIManager.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_founder_takes_others_in_and_leads_them()
    {
        int nearest = Model.Alliances[0].allianceId;
        _game.Tap(_hall.m_No_TabToggle1);
        _game.App.Step(0.5);
        UI_Panel_AllianceChangeInfo form = _hall.m_NoAlliance.Children.OfType<UI_Panel_AllianceChangeInfo>().Single();
        int owned = PlayerContext.UserBase.Diamond;
        _game.Tap(form.m_InputAllianceName);
        _game.App.Type("Ravens");
        _game.Tap(form.m_CreateAllianceBtn);
        Confirm();
        // There is one of this name.
        _game.Online.Until(() => MainScreenGame.Tip == Words.Of(Texts.NameTaken));
        Assert.Equal((false, owned), (Model.haveAlliance, PlayerContext.UserBase.Diamond));
        form.m_InputAllianceName.PlainText = "";
        _game.Tap(form.m_InputAllianceName);
        _game.App.Type("Nightwatch");
        _game.Tap(form.m_RecruitmentModeRightBtn);
        _game.Tap(form.m_FlagBgRightBtn);
        _game.App.Step(1);
        (string price, int diamonds) = (form.m_Price.Text, PlayerContext.UserBase.Diamond);
        (string ground, string sign) = (form.m_FlagBg.Icon, form.m_FlagIcon.Icon);
        _game.Tap(form.m_CreateAllianceBtn);
        Confirm();
        _game.Online.Until(() => Model.haveAlliance);
        Assert.Equal(("Nightwatch", ALLIANCE_JOIN_TYPE.PRIVATE_JOIN), (Own.allianceName, Own.joinType));
        Assert.Equal(("50", diamonds - 50), (price, PlayerContext.UserBase.Diamond));
        Assert.Equal((ground, sign), (PathUtil.GetAllianceFlagBg(Own.flagBG), PathUtil.GetAllianceFlagIcon(Own.flagDP)));

        _game.Online.Server.Clock.Advance(TimeSpan.FromDays(2));
        Model.GetAllianceInfo(isMy: true, 0);
        _game.Online.Until(() => Model.ApplyJoinMembers.Count > 2);
        _game.App.Step();
        Assert.Equal($"{Model.ApplyJoinMembers.Count}", _hall.m_AllianceBaseInfoUI.m_ApplyJoinCount.Text);
        _game.Tap(_hall.m_AllianceBaseInfoUI.m_ApplyJoinToBtn);
        _game.App.Step(1);
        var applications = (UI_Panel_AllianceApplyToJoin)_hall.m_PanelChild.ChildAt(0);
        int waiting = Model.ApplyJoinMembers.Count;
        Assert.StartsWith("1/", applications.m_MaxMemberCountText.Text);
        _game.App.Press(Key.Escape).Step();
        Assert.Equal((false, waiting), (applications.Visible, Model.ApplyJoinMembers.Count));
        _game.Tap(_hall.m_AllianceBaseInfoUI.m_ApplyJoinToBtn);
        _game.App.Step(1);
        var applicant = (UI_AllianceApplyToJoinItem)applications.m_ListScro.Item(0)!;
        _game.Tap(applicant.m_MemberHeadIcon);
        _game.Online.Until(() => PlayerContext.Instance.PlayerInfo.nickname == applicant.m_MemberNameText.Text);
        Screens.CloseUI(ComDef.PlayerInfoUI);
        _game.App.Step(1);
        // The second click isn't meant for whoever moves up.
        _game.Tap(applicant.m_IgnoreBtn);
        _game.Tap(applicant.m_IgnoreBtn);
        _game.App.Step(0.5);
        Assert.Equal(waiting - 1, applications.m_ListScro.ItemCount);
        _game.Tap(((UI_AllianceApplyToJoinItem)applications.m_ListScro.Item(0)!).m_AgreeBtn);
        _game.Online.Until(() => Model.MyAllianceInfoData.allianceMembers.Count == 2);
        _game.App.Step(1);
        _game.Tap(applications.m_AllagreeBtn);
        _game.Online.Until(() => Model.MyAllianceInfoData.allianceMembers.Count == waiting);
        _game.App.Step(1);

        int friend = Model.MyAllianceInfoData.allianceMembers.Find(member => member.powerLevel > 1)!.userId;
        _game.Tap(((UI_AllianceMemberItem)_hall.m_AllianceMemberUI.m_ListScro.Item(
            Model.MyAllianceInfoData.allianceMembers.FindIndex(member => member.userId == friend))!).m_MemberBtn);
        _game.Online.Until(() => Screens.IsUIShow(ComDef.PlayerInfoUI) && Panel<UI_PlayerInfo>(ComDef.PlayerInfoUI).Visible);
        UI_PlayerAlliance card = Panel<UI_PlayerInfo>(ComDef.PlayerInfoUI).m_Board.m_AlliancePlayer;
        _game.App.Step(1);
        foreach ((Button order, int rank) in ((Button, int)[])
            [(card.m_Btn_UpPosition, 3), (card.m_Btn_UpPosition, 2), (card.m_Btn_DownPosition, 3), (card.m_Btn_UpPosition, 2)])
        {
            _game.Tap(order);
            Confirm();
            _game.Online.Until(() => PlayerContext.Instance.PlayerInfo.alliancePowerLevel == rank);
            _game.App.Step(1);
            Assert.Equal(rank, Model.MyAllianceInfoData.allianceMembers.Find(member => member.userId == friend)!.powerLevel);
            Assert.Contains(rank == 2 ? "Deputy" : "Elder", card.Words());
        }
        _game.Tap(card.m_Btn_ChangeAdmin);
        Confirm();
        _game.Online.Until(() => Model.MyMemberdata!.powerLevel == AllianceModuleData.Officer);
        Assert.Equal(PlayerContext.Instance.PlayerInfo.nickname, Own.adminName);
        Screens.CloseUI(ComDef.PlayerInfoUI);

        _game.App.Step(1);
        Assert.StartsWith($"Nightwatch {waiting}/25", _hall.m_AllianceBaseInfoUI.Words());
        List people = _hall.m_AllianceMemberUI.m_ListScro;
        people.ScrollToBottom();
        _game.App.Step(1);
        UI_AllianceMemberItem me = people.Children.Cast<UI_AllianceMemberItem>().Single(row => row.m_MyMemberBtn.Visible);
        Assert.Equal(PathUtil.GetPowerLevelIcon(2), me.m_MemberPositionIcon.Icon);

        // An officer can still remove a member.
        int removed = Model.MyAllianceInfoData.allianceMembers
            .Find(member => member.powerLevel > AllianceModuleData.Officer)!.userId;
        PlayerInfoUITask.Open(removed);
        _game.Online.Until(() => PlayerContext.Instance.PlayerInfo.userId == removed);
        _game.App.Step(1);
        _game.Tap(card.m_Btn_Leave);
        Confirm();
        _game.Online.Until(() => !Model.MyAllianceInfoData.allianceMembers.Exists(member => member.userId == removed));
        Assert.False(Screens.IsUIShow(ComDef.PlayerInfoUI));

        // And he can change what the alliance says of itself, and go. The rest stays as it was.
        _game.Online.Server.Edit(game =>
        {
            // By chance they might be alike.
            Alliance own = game.Save.Alliance.Own!;
            (own.flagBG, own.flagDP, own.allianceflag, own.joinCup, own.joinLevel) = (2, 5, 2, 2, 4);
        });
        Model.GetAllianceInfo(isMy: true, 0);
        _game.Online.Until(() => Own.flagDP == 5);
        _game.App.Step(1);
        _game.Tap(_hall.m_AllianceBaseInfoUI.m_EditBtn);
        _game.App.Press(Key.End).Type(" No feast.").Press(Key.Escape).Step(1);
        Assert.DoesNotContain("No feast.", Own.allianceNotice);
        _game.Tap(_hall.m_AllianceBaseInfoUI.m_EditBtn);
        _game.App.Press(Key.End).Type(" Feast tonight!");
        // News of the alliance doesn't disturb him.
        Model.GetAllianceInfo(isMy: true, 0);
        _game.Online.Ask<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        _game.App.Step(1);
        Assert.EndsWith("Feast tonight!", _hall.m_AllianceBaseInfoUI.m_AllianceNotice.Text);
        _game.Tap(_hall.m_AllianceBaseInfoUI.m_AllianceName);
        _game.Online.Until(() => Own.allianceNotice.EndsWith("Feast tonight!"));
        _game.App.Step(1);
        _game.Tap(_hall.m_AllianceSettingBtn);
        _game.App.Step(1);
        var settings = Panel<UI_Canvas_AllianceSetting>(ComDef.AllianceSettingUI);
        form = settings.m_Panel.Children.OfType<UI_Panel_AllianceChangeInfo>().Single();
        Assert.Equal((false, Own.allianceMessage), (form.IsChanged, form.m_InputAllianceDeclaration.Text));
        _game.Tap(form.m_InputAllianceDeclaration);
        _game.App.Press(Key.End).Type(" We never sleep.");
        // Neither a look at the others nor a way out discards it.
        _game.Tap(settings.m_BtnOther);
        _game.App.Step(1);
        int first = Model.Alliances[0].allianceId;
        _game.Tap(settings.m_OtherAlliance.m_SearchBtn);
        _game.Online.Until(() => Model.Alliances[0].allianceId != first);
        _game.Tap(settings.m_BackBtn);
        _game.App.Step(1);
        // The gift for newcomers lies over the hall.
        _game.Online.Until(() => Screens.IsUIShow(ComDef.JumpItemUI));
        _game.App.Step(3);
        Assert.NotEqual(0, Panel<PVP.UI_RankRewardTip>(ComDef.JumpItemUI).m_Middle.m_rewardList.ItemCount);
        _game.App.Click(375, 1000).Step(1);
        Assert.False(Model.HasGift);
        // The others come from the first again.
        _game.Tap(_hall.m_AllianceSettingBtn);
        _game.Online.Until(() => Model.Alliances[0].allianceId == first);
        _game.App.Step(1);
        _game.Tap(form.m_NeedCupRightBtn);
        _game.App.Step(1);
        _game.Tap(form.m_SaveAllianceSetting);
        _game.Online.Until(() => Own.allianceMessage.EndsWith("We never sleep."));
        _game.App.Step(1);
        Assert.Equal((2, 5, 2), (Own.flagBG, Own.flagDP, Own.allianceflag));
        Assert.EndsWith("Feast tonight!", Own.allianceNotice);
        Model.GetAllianceInfo(isMy: false, Own.allianceId);
        Screens.Open(ComDef.AllianceInfoUI, push: false);
        _game.Online.Until(() => Model.CheckAllianceInfoData.alliance != null);
        _game.App.Step(1);
        var told = Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI);
        Assert.Equal(("500", "20"), (told.m_NeedCupNum.Text, told.m_NeedLevel.Text));
        _game.Tap(told.m_BackBtn);
        _game.App.Step(1);
        _game.Tap(settings.m_BtnOther);
        _game.App.Step(1);
        _game.Tap(settings.m_OtherAlliance.m_ExitAllianceBtn);
        Confirm();
        _game.Online.Until(() => !Model.haveAlliance);
        _game.App.Step(1);
        Assert.False(Screens.IsUIShow(ComDef.AllianceSettingUI));
        Assert.True(_hall.m_NoAlliance.Shown);
        // He finds those that he can join, as before.
        _game.Online.Until(() => Model.Alliances[0].allianceId == nearest);
        _game.Tap(_hall.m_No_TabToggle1);
        _game.App.Step(1);

        // Who is alone in his alliance ends it by leaving.
        form = _hall.m_NoAlliance.Children.OfType<UI_Panel_AllianceChangeInfo>().Single();
        _game.Tap(form.m_InputAllianceName);
        _game.App.Type("Daywatch");
        _game.Tap(form.m_CreateAllianceBtn);
        Confirm();
        _game.Online.Until(() => Model.haveAlliance);
        Assert.Equal("Daywatch", Own.allianceName);
        _game.App.Step(1);
        _game.Tap(_hall.m_AllianceSettingBtn);
        _game.App.Step(1);
        _game.Tap(settings.m_BtnOther);
        _game.App.Step(1);
        Assert.Equal(Words.Of(Texts.Disband), settings.m_OtherAlliance.m_ExitAllianceBtn.Title);
        _game.Tap(settings.m_OtherAlliance.m_ExitAllianceBtn);
        Confirm();
        _game.Online.Until(() => !Model.haveAlliance);
    }

    [Fact]
    public void An_alliance_shows_even_if_it_arrives_while_the_menu_still_slides()
    {
        Screens.MenuSlide.Begin();
        _game.Tap(((UI_AllianceItem)_hall.m_AllianceListUi.m_ListScro.Item(0)!).m_AllianceBtn);
        _game.Online.Until(() => Model.CheckAllianceInfoData.alliance != null);
        Screens.MenuSlide.End();
        Assert.True(Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI).Visible);
        _game.App.Step(1);
        _game.App.Press(Key.Escape).Step();
        Assert.False(Screens.IsUIShow(ComDef.AllianceInfoUI));

        // Where there is no room, nobody is invited.
        var full = (UI_AllianceItem)_hall.m_AllianceListUi.m_ListScro.Item(0)!;
        (int people, bool invites) = (Model.Alliances[0].alliancePeople, full.m_JoinBtn.Visible || full.m_ApplyBtn.Visible);
        Model.Alliances[0].alliancePeople = 25;
        _hall.Refresh();
        Assert.Equal((true, false, false), (invites, full.m_JoinBtn.Visible, full.m_ApplyBtn.Visible));
        Model.Alliances[0].alliancePeople = people;

        // Who joins there is in his own hall.
        _game.Tap(((UI_AllianceItem)_hall.m_AllianceListUi.m_ListScro.Item(0)!).m_AllianceBtn);
        _game.Online.Until(() => Model.CheckAllianceInfoData.alliance != null);
        _game.App.Step(1);
        _game.Tap(Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI).m_JoinBtn);
        _game.Online.Until(() => Model.haveAlliance);
        Assert.False(Screens.IsUIShow(ComDef.AllianceInfoUI));
    }

    [Fact]
    public void Who_knocks_at_a_private_alliance_is_let_in_later_and_talks_there()
    {
        Alliance wanted = Model.Alliances.First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PRIVATE_JOIN);
        int[] offered = [.. Model.Alliances.Select(alliance => alliance.allianceId)];
        Assert.False(_hall.m_AllianceListUi.m_ExitAllianceBtn.Visible);
        _game.Tap(_hall.m_AllianceListUi.m_SearchText);
        _game.App.Type("nobody is called so");
        _game.Tap(_hall.m_AllianceListUi.m_SearchBtn);
        _game.Online.Until(() => _hall.m_AllianceListUi.m_NoAlliance.Visible);
        _hall.m_AllianceListUi.m_SearchText.PlainText = "";
        // Without a name he finds those that he can join.
        _game.Tap(_hall.m_AllianceListUi.m_SearchBtn);
        _game.Online.Until(() => Model.Alliances.Count > 0);
        Assert.Equal(offered, Model.Alliances.Select(alliance => alliance.allianceId));
        _game.Tap(_hall.m_AllianceListUi.m_SearchText);
        _game.App.Type(wanted.allianceName).Press(Key.Enter);
        _game.Online.Until(() => Model.Alliances.Count == 1);
        _hall.m_AllianceListUi.m_SearchText.PlainText = "";
        _game.Tap(_hall.m_AllianceListUi.m_SearchBtn);
        _game.Online.Until(() => Model.Alliances.Count == offered.Length);
        _hall.m_AllianceListUi.m_ListScro.ScrollTo(offered.IndexOf(wanted.allianceId));
        _game.App.Step(1);
        var row = (UI_AllianceItem)_hall.m_AllianceListUi.m_ListScro.Item(offered.IndexOf(wanted.allianceId))!;
        _game.Tap(row.m_AllianceBtn);
        _game.Online.Until(() => Model.CheckAllianceInfoData.allianceMembers.Count > 0);
        _game.App.Step(1);
        var info = Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI);
        string[] facts = [wanted.allianceName, wanted.adminName, $"{wanted.alliancePeople}/25", $"{wanted.allianceCup}"];
        Text[] inList = [row.m_AllianceName, row.m_LeaderName, row.m_MemberNum, row.m_CupNum];
        Text[] onPage = [info.m_AllianceName, info.m_LeaderName, info.m_MemberNum, info.m_CupNum];
        Assert.Equal([.. facts, .. facts], inList.Concat(onPage).Select(text => text.Text));
        // One that asks for more says so beside what he has.
        (Model.CheckAllianceInfoData.alliance!.joinCup, PlayerContext.Instance.arenaData.Score) = (2, 120);
        info.Refresh();
        Assert.Equal("120/200", info.m_NeedCupNum.Text);
        _game.Tap(info.m_ApplyBtn);
        _game.Tap(info.m_ApplyBtn);
        _game.Online.Until(() => info.m_Applied.Visible);
        Assert.Equal(Words.Of(Texts.ApplicationSent), MainScreenGame.Tip);
        _game.Tap(info.m_BackBtn);
        _game.App.Step(1);
        Assert.Equal((true, false), (row.m_Applied.Visible, row.m_ApplyBtn.Visible));
        Assert.Equal(wanted.allianceId, Model.Alliances.Single(one => one.joinState == ALLIANCE_MY_STATE.STATE_APPLY).allianceId);

        _game.Online.Server.Clock.Advance(TimeSpan.FromHours(1));
        _game.App.Step(31);
        _game.Online.Until(() => Model.haveAlliance);
        Assert.Equal(wanted.allianceId, Own.allianceId);
        _game.Tap(_hall.m_AllianceChatUI.m_ChatBtn);
        _game.App.Step(1);
        var chat = Panel<Chat.UI_ChatPanel>(ComDef.ChatUI);
        _game.Tap(chat.m_input);
        _game.App.Type("Hello, friends!");
        _game.Tap(chat.m_Btn_Send);
        ChatModel talk = PlayerContext.Instance.chatModel;
        _game.Online.Until(() => talk.GetLoopChatList2().Exists(line => line.Contains("Hello, friends!")));
        _game.App.Step(1);
        _game.Tap(chat.m_Btn_world);
        _game.App.Step(1);
        Assert.Equal("Great Hall", chat.m_Dropdown_Chat.Text);
        _game.Tap(chat.m_Back);
        _game.App.Step(1);
        Assert.Contains("Hello, friends!", _hall.m_AllianceChatUI.Words());
        Assert.False(_hall.m_AllianceChatUI.m_UnreadMessage.Visible);
    }

    [Fact]
    public void Members_are_helped_one_by_one_or_all_together()
    {
        Join();
        _game.Online.Until(() => Model.AllianceHelps.Count > 2);
        _game.App.Step();
        Assert.True(_hall.m_HelpRedPoint.Visible);
        _game.Tap(_hall.m_AllianceHelpBtn);
        _game.App.Step(1);
        var screen = Panel<UI_Canvas_AllianceHelp>(ComDef.AllianceHelpUI);
        (int wanted, int coins) = (screen.m_ListScro.ItemCount, PlayerContext.UserBase.AllianceCoin);
        var second = (UI_AllianceHelpItem)screen.m_ListScro.Item(1)!;
        string helped = second.m_MemberNameText.Text;
        _game.Tap(second.m_HelpBtn);
        _game.Online.Until(() => Model.DailyRewardCount > 0);
        Assert.StartsWith(Words.Of(Texts.HelpReward), MainScreenGame.Tip);
        _game.App.Step(1);
        Assert.Equal((wanted - 1, coins + 30), (screen.m_ListScro.ItemCount, PlayerContext.UserBase.AllianceCoin));
        Assert.Equal("30/200", screen.m_AllianceCurrency.Text);
        Assert.DoesNotContain(
            helped, screen.m_ListScro.Children.Cast<UI_AllianceHelpItem>().Select(row => row.m_MemberNameText.Text));

        _game.Tap(screen.m_HelpAllBtn);
        _game.Online.Until(() => screen.m_Tips.Visible);
        Assert.Equal(coins + Math.Min(30 * wanted, 200), PlayerContext.UserBase.AllianceCoin);
        Assert.False(Model.CheckAllianceHelpRedPoint);

        // He spends it in the alliance's own shop. Meanwhile others want help.
        int[] kinds = [.. ConfigDataMgr.Instance.ItemListConfigs.Value!.Keys.Order()];
        int[] held = [.. kinds.Select(Held)];
        _game.Tap(screen.m_BackBtn);
        // The gift for newcomers lies over the hall.
        _game.Online.Until(() => Screens.IsUIShow(ComDef.JumpItemUI));
        _game.App.Step(3);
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
        Assert.Equal((true, "alliance"), (missions.Shown, missions.m_Task_btn.SelectedPage));
        _game.Online.Server.Clock.Advance(TimeSpan.FromHours(5));
        _game.Online.Until(() => Model.CheckAllianceHelpRedPoint);

        static int Held(int kind) => PlayerContext.Instance.cityData.GetItemCurrCount(kind);
    }

    [Fact]
    public void The_hall_shows_at_once_who_has_come_and_leads_out_who_is_removed()
    {
        Join();
        // Settings are for those who lead.
        Screens.Open(ComDef.AllianceSettingUI, push: true);
        var settings = Panel<UI_Canvas_AllianceSetting>(ComDef.AllianceSettingUI);
        settings.m_BtnSetting.Press();
        Assert.Equal(Words.Of(Texts.NoPermission), MainScreenGame.Tip);
        Assert.True(settings.m_OtherAlliance.Shown);
        Screens.CloseUI(ComDef.AllianceSettingUI);
        int newcomer = 0;
        _game.Online.Server.Edit(game =>
            AllianceLife.Take(game, newcomer = game.World.Neighbours.First(one => one.Alliance == null).Id));
        _game.Online.Until(() => Model.MyAllianceInfoData.allianceMembers.Exists(member => member.userId == newcomer));
        Assert.NotEmpty(PlayerContext.Instance.MissionsModelData.AllianceMissionsList);
        _game.Online.Until(() => Model.CheckAllianceHelpRedPoint);
        BeRemoved();
        Assert.False(Screens.IsUIShow(ComDef.AllianceUI));
        Assert.Null(PlayerContext.Instance.cityModel.AskForHelp);
        Assert.False(Model.CheckAllianceHelpRedPoint || Model.HasGift);
        Assert.Empty(PlayerContext.Instance.chatModel.GetLoopChatList2());
        Assert.Empty(PlayerContext.Instance.MissionsModelData.AllianceMissionsList);
    }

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
        Assert.Equal(("rooms", ""), (chat.m_c1_btn.SelectedPage, chat.m_input.Text));
    }

    private static Alliance Own => Model.MyAllianceInfoData.alliance!;

    private void Join()
    {
        Model.SetAllianceJoin(Model.Alliances.First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN).allianceId);
        _game.Online.Until(() => Model.haveAlliance);
    }

    private void BeRemoved()
    {
        _game.Online.Server.Edit(game => game.Save.Alliance = new AllianceSave());
        var news = new Server.GetChatChannelLogsReply { result = RESULT.RESULT_SUCCESS, channelId = ChatModel.AllianceRoom };
        news.messageList.Add(new()
        {
            messageId = int.MaxValue, messageType = MESSAGE_TYPE.MSG_ALLIANCE, messageText = "AllianceMessage_5",
            sender = new() { id = PlayerContext.UserBase.UserID, name = PlayerContext.UserBase.Nickname! },
        });
        MessagePublisher.Instance.RaiseEvent(news);
        _game.Online.Until(() => !Model.haveAlliance);
    }

    /// <summary>Says yes to the question that has just come up.</summary>
    private void Confirm()
    {
        _game.App.Step(0.5);
        _game.Tap(BootedGame.Box.m_Btn_ok);
        _game.App.Step(0.5);
    }
}
