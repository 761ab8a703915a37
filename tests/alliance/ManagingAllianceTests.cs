/*
 * Runs an alliance from the side of its leader or an officer: applications, ranks, removal, the
 * notice, the settings form and leaving. Tests found an alliance with CreateAlliance, and where
 * they need a particular state they edit the server's save, then call ReloadAlliance and wait
 * until Model shows the change. Several tests send requests back to back or drop replies, to check
 * that Model merges late, stale or missing answers correctly. Since a reload replaces the
 * OwnAlliance object, a changed reference serves as the sign that new data has arrived.
 */
using Client;
using Common;
using PlayerInfo;
using Server;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests what leaders and officers can do: handle applications, manage members and change the settings.</summary>
[Collection("Game")]
public sealed class ManagingAllianceTests : AllianceScreens
{
    private UI_UIControllerAllianceBaseInfoUI Overview => Hall.m_AllianceBaseInfoUI;

    [Fact]
    public void Closing_the_list_of_applications_does_not_reject_them()
    {
        UI_Panel_AllianceApplyToJoin applications = OpenApplications();
        int applicantCount = Model.ApplyJoinMembers.Count;
        Assert.Equal($"{applicantCount}", Overview.m_ApplyJoinCount.Text);
        // The leader is the sole member so far. Applicants don't count towards the limit until
        // they're accepted.
        Assert.StartsWith("1/", applications.m_MaxMemberCountText.Text);

        Game.App.Press(Key.Escape).Step();
        Assert.False(applications.Visible);
        // The model is checked as well as the panel, since closing the panel could hide a list
        // that had been emptied.
        Assert.Equal(applicantCount, Model.ApplyJoinMembers.Count);
    }

    [Fact]
    public void Tapping_an_applicant_opens_their_profile()
    {
        UI_AllianceApplyToJoinItem applicant = GetFirstApplicant(OpenApplications());
        Game.Tap(applicant.m_MemberHeadIcon);
        Game.Online.WaitUntil(() => PlayerContext.Instance.PlayerInfo.nickname == applicant.m_MemberNameText.Text);
    }

    [Fact]
    public void Double_tap_on_the_ignore_button_removes_only_one_applicant()
    {
        UI_Panel_AllianceApplyToJoin applications = OpenApplications();
        int applicantCount = applications.m_ListScro.ItemCount;
        UI_AllianceApplyToJoinItem applicant = GetFirstApplicant(applications);
        // The list may move up after the first tap, which would put the next applicant under the
        // second one. With three applicants, exactly two must remain.
        Game.Tap(applicant.m_IgnoreBtn);
        Game.Tap(applicant.m_IgnoreBtn);
        Game.App.Step(0.5);
        Assert.Equal(applicantCount - 1, applications.m_ListScro.ItemCount);
    }

    [Fact]
    public void Rejected_applicant_does_not_return_if_the_list_was_requested_before_the_rejection()
    {
        OpenApplications();
        // The id is noted first because the rejection removes the applicant from the list.
        int applicantId = Model.ApplyJoinMembers[0].userId;
        // The order of these two calls is the point of the test. The list is requested before the
        // rejection, so its reply can still contain the rejected applicant, and the model has to
        // filter them out.
        Model.GetAllianceJoinList();
        Model.SetAllianceJoinAdmin(applicantId, ALLIANCE_JOIN_STATE.SET_REFUSE);
        // Checking after each single frame catches an applicant who reappears only briefly.
        for (int frame = 0; frame < 10; frame++)
        {
            Game.App.Step();
            Assert.DoesNotContain(Model.ApplyJoinMembers, applicant => applicant.userId == applicantId);
        }
    }

    [Fact]
    public void List_of_applicants_is_still_updated_if_the_server_has_skipped_a_rejection()
    {
        OpenApplications();
        // The rejection goes unanswered. If the model kept waiting for that answer before
        // accepting new lists, the wait at the end of the test would fail.
        Game.Online.Server.OmitNextReply<SetAllianceJoinAdminReply>();
        Model.SetAllianceJoinAdmin(Model.ApplyJoinMembers[0].userId, ALLIANCE_JOIN_STATE.SET_REFUSE);
        Game.Online.WaitForReplies();

        // An empty list on the server can't be confused with the effect of the rejection, which
        // would remove just one of at least three applicants.
        Game.Online.Server.Edit(server => server.Save.Alliance.Applicants.Clear());
        ReloadAlliance();
        Game.Online.WaitUntil(() => Model.ApplyJoinMembers.Count == 0);
    }

    [Fact]
    public void Applicants_can_be_accepted_one_by_one_or_all_at_once()
    {
        UI_Panel_AllianceApplyToJoin applications = OpenApplications();
        int applicantCount = applications.m_ListScro.ItemCount;
        Game.Tap(GetFirstApplicant(applications).m_AgreeBtn);
        // The leader and the first accepted applicant make two.
        Game.Online.WaitUntil(() => Members.Count == 2);

        Game.App.Step(1);
        Game.Tap(applications.m_AllagreeBtn);
        // The count was taken before anyone was accepted, so it includes the first applicant.
        // Three applicants and the leader give four members, shown as "4/25".
        Game.Online.WaitUntil(() => Members.Count == applicantCount + 1);
        Game.App.Step(1);
        Assert.StartsWith($"Nightwatch {applicantCount + 1}/25", Overview.VisibleText());
    }

    [Fact]
    public void Leader_can_promote_and_demote_alliance_members()
    {
        CreateAlliance(otherMembers: 2);
        int memberId = FindOtherMember();
        UI_PlayerAlliance profile = OpenProfile(memberId);
        // A smaller number is a higher rank: promotion leads to 3 and then 2, and demotion from 2
        // back to 3. The last promotion shows that the profile still works after a demotion.
        ChangeRank(profile.m_Btn_UpPosition, newRank: 3, "Elder");
        ChangeRank(profile.m_Btn_UpPosition, newRank: 2, "Deputy");
        ChangeRank(profile.m_Btn_DownPosition, newRank: 3, "Elder");
        ChangeRank(profile.m_Btn_UpPosition, newRank: 2, "Deputy");

        void ChangeRank(Button button, int newRank, string rankName)
        {
            Game.Tap(button);
            Confirm();
            // The new rank must reach three places: the profile's data, the list of members and
            // the text on the screen. The member is looked up again each time, so the check reads
            // the current list.
            Game.Online.WaitUntil(() => PlayerContext.Instance.PlayerInfo.alliancePowerLevel == newRank);
            Game.App.Step(1);
            Assert.Equal(newRank, Members.Find(member => member.userId == memberId)!.powerLevel);
            Assert.Contains(rankName, profile.VisibleText());
        }
    }

    [Fact]
    public void Leader_becomes_an_officer_after_handing_over_the_alliance()
    {
        CreateAlliance(otherMembers: 2);
        int memberId = FindOtherMember();
        // The rank is set before the profile is opened, so the profile loaded next already
        // describes an officer.
        Game.Online.Server.Edit(server => server.Save.Alliance.Positions[memberId] = AllianceModuleData.Officer);
        Game.Tap(OpenProfile(memberId).m_Btn_ChangeAdmin);
        Confirm();
        Game.Online.WaitUntil(() => Model.MyMemberdata!.powerLevel == AllianceModuleData.Officer);
        // PlayerInfo still holds the member whose profile is open, so this compares the new
        // leader's name with theirs, not with the player's.
        Assert.Equal(PlayerContext.Instance.PlayerInfo.nickname, OwnAlliance.adminName);

        Screens.CloseUI(ComDef.PlayerInfoUI);
        Game.App.Step(1);
        // The player's own row is recognized by its m_MyMemberBtn button. Single fails if no row
        // or more than one shows it.
        UI_AllianceMemberItem ownRow = Hall.m_AllianceMemberUI.m_ListScro.Children.Cast<UI_AllianceMemberItem>()
            .Single(row => row.m_MyMemberBtn.Visible);
        Assert.Equal(PathUtil.GetPowerLevelIcon(AllianceModuleData.Officer), ownRow.m_MemberPositionIcon.Icon);
    }

    [Fact]
    public void Officers_can_remove_alliance_members()
    {
        CreateAlliance(otherMembers: 2);
        // Position is the player's own rank, while Positions holds the ranks of other members by
        // id. The game doesn't know about the edit until the alliance is reloaded.
        Game.Online.Server.Edit(server => server.Save.Alliance.Position = AllianceModuleData.Officer);
        ReloadAlliance();
        Game.Online.WaitUntil(() => Model.MyMemberdata!.powerLevel == AllianceModuleData.Officer);

        int memberId = FindOtherMember();
        Game.Tap(OpenProfile(memberId).m_Btn_Leave);
        Confirm();
        Game.Online.WaitUntil(() => !Members.Exists(member => member.userId == memberId));
        Assert.False(Screens.IsUIShow(ComDef.PlayerInfoUI));
    }

    [Fact]
    public void Escape_key_discards_changes_to_the_alliance_notice()
    {
        CreateAlliance(otherMembers: 0);
        Game.Tap(Overview.m_EditBtn);
        Game.App.Type("No feast.").Press(Key.Escape).Step(1);
        Assert.DoesNotContain("No feast.", OwnAlliance.allianceNotice);
    }

    [Fact]
    public void Alliance_notice_is_saved_when_its_text_box_loses_focus()
    {
        CreateAlliance(otherMembers: 0);
        Game.Tap(Overview.m_EditBtn);
        // End moves the cursor behind the existing notice, wherever the tap has put it. The
        // EndsWith checks depend on that.
        Game.App.Press(Key.End).Type("Feast tonight!");

        // Reloading the alliance mustn't discard the text that's being edited.
        ReloadAlliance();
        // The reload has to be answered while the box still has the focus, or the test wouldn't
        // show that typed text survives it.
        Game.Online.WaitForReplies();
        Game.App.Step(1);
        Assert.EndsWith("Feast tonight!", Overview.m_AllianceNotice.Text);

        // Tapping another element takes the focus away, and that alone must save the notice.
        Game.Tap(Overview.m_AllianceName);
        Game.Online.WaitUntil(() => OwnAlliance.allianceNotice.EndsWith("Feast tonight!"));
    }

    [Fact]
    public void Saving_the_alliance_settings_does_not_change_settings_that_were_not_edited()
    {
        CreateAlliance(otherMembers: 0);
        // These values are set on the server, so the form has to pick them up from the reloaded
        // alliance. Any that it failed to carry over would be overwritten on saving and show up in
        // the checks below.
        Game.Online.Server.Edit(server =>
        {
            Alliance saved = server.Save.Alliance.Own!;
            saved.flagBG = 2;
            saved.flagDP = 5;
            saved.allianceflag = 2;
            saved.joinCup = 2;
            saved.joinLevel = 4;
            saved.allianceNotice = "Feast tonight!";
        });
        ReloadAlliance();
        Game.Online.WaitUntil(() => OwnAlliance.flagDP == 5);
        Game.App.Step(1);

        UI_Panel_AllianceChangeInfo form = GetForm(OpenSettings());
        // Filling the form with the loaded values mustn't count as an edit.
        Assert.False(form.HasUnsavedChanges);
        Assert.Equal(OwnAlliance.allianceMessage, form.m_InputAllianceDeclaration.Text);
        Game.Tap(form.m_InputAllianceDeclaration);
        Game.App.Press(Key.End).Type("We never sleep.");
        Game.Tap(form.m_NeedCupRightBtn);
        Game.App.Step(1);
        // Kept so that the wait below can tell the alliance loaded after saving from the current
        // one.
        Alliance beforeReload = OwnAlliance;
        Game.Tap(form.m_SaveAllianceSetting);
        Game.Online.WaitUntil(() => OwnAlliance != beforeReload);
        Assert.EndsWith("We never sleep.", OwnAlliance.allianceMessage);
        Assert.Equal((2, 5), (OwnAlliance.flagBG, OwnAlliance.flagDP));
        Assert.Equal(2, OwnAlliance.allianceflag);
        Assert.Equal("Feast tonight!", OwnAlliance.allianceNotice);

        // Other players see the new requirements in the alliance's details.
        Model.GetAllianceInfo(isMy: false, OwnAlliance.allianceId);
        Screens.Open(ComDef.AllianceInfoUI, push: false);
        Game.Online.WaitUntil(() => Model.CheckAllianceInfoData.alliance != null);
        Game.App.Step(1);
        var details = Panel<UI_Canvas_AllianceInfo>(ComDef.AllianceInfoUI);
        // Both requirements are stored as steps. One tap raised the cups from step 2, displayed as
        // 200, to the next step, displayed as 500. The level wasn't edited, and its step 4 is
        // displayed as 20.
        Assert.Equal("500", details.m_NeedCupNum.Text);
        Assert.Equal("20", details.m_NeedLevel.Text);
    }

    [Fact]
    public void Saving_the_notice_keeps_alliance_settings_that_the_server_has_not_confirmed_yet()
    {
        CreateAlliance(otherMembers: 0);
        SetAllianceSetup settings = Model.CreateSettingsRequest();
        settings.allianceMessage = "We never sleep.";
        Model.SetAllianceSetup(settings);
        // The second request is created before the first one is answered. If it were filled from
        // the last confirmed settings alone, it would put the old message back on the server.
        SetAllianceSetup notice = Model.CreateSettingsRequest();
        notice.allianceNotice = "Feast tonight!";
        Model.SetAllianceSetup(notice);

        Game.Online.WaitForReplies();
        // Edit is used here just to read the server's save, which shows what was stored and not
        // merely what the game displays.
        Game.Online.Server.Edit(server =>
        {
            Alliance saved = server.Save.Alliance.Own!;
            Assert.Equal(("We never sleep.", "Feast tonight!"), (saved.allianceMessage, saved.allianceNotice));
        });
    }

    [Fact]
    public void New_notice_is_kept_if_the_alliance_was_reloaded_just_before_it_was_saved()
    {
        CreateAlliance(otherMembers: 0);
        // The reload is requested first, so its reply still carries the old notice. When that
        // reply replaces OwnAlliance, the model must keep the newly saved text.
        ReloadAlliance();
        SetAllianceSetup notice = Model.CreateSettingsRequest();
        notice.allianceNotice = "Feast tonight!";
        Model.SetAllianceSetup(notice);
        Alliance beforeReload = OwnAlliance;
        Game.Online.WaitUntil(() => OwnAlliance != beforeReload);
        Assert.Equal("Feast tonight!", OwnAlliance.allianceNotice);
    }

    [Fact]
    public void Notice_from_another_officer_appears_even_if_the_server_has_skipped_the_players_own()
    {
        CreateAlliance(otherMembers: 0);
        // One edit does two things: it removes the answer to the player's own change, and it puts
        // another notice into the alliance's details. Replies without those details aren't
        // affected by the second part.
        Game.Online.Server.Faults.EditReply = reply =>
        {
            reply.setAllianceSetupReply = null;
            reply.getAllianceInfoReply?.allianceInfo?.allianceNotice = "Feast tomorrow!";
        };
        // Announces that a request will stay unanswered on purpose.
        Game.Online.Server.ExpectMissingReplies();
        SetAllianceSetup notice = Model.CreateSettingsRequest();
        notice.allianceNotice = "Feast tonight!";
        Model.SetAllianceSetup(notice);
        ReloadAlliance();
        Alliance beforeReload = OwnAlliance;
        Game.Online.WaitUntil(() => OwnAlliance != beforeReload);
        // The model may hold on to the player's text while it's unconfirmed, but not once the
        // server has passed over it and sent other data.
        Assert.Equal("Feast tomorrow!", OwnAlliance.allianceNotice);
    }

    [Fact]
    public void Closing_the_alliance_settings_keeps_unsaved_changes()
    {
        CreateAlliance(otherMembers: 0);
        UI_Canvas_AllianceSetting settings = OpenSettings();
        UI_Panel_AllianceChangeInfo form = GetForm(settings);
        Game.Tap(form.m_InputAllianceDeclaration);
        Game.App.Press(Key.End).Type("We never sleep.");

        // Leaves the form in two ways, first by switching to the other page and then by closing
        // the screen.
        Game.Tap(settings.m_BtnOther);
        Game.App.Step(1);
        Game.Tap(settings.m_BackBtn);
        CloseGift();
        OpenSettings();
        // The form found earlier is checked again, so the settings must reopen on its page with
        // the same form and its text.
        Assert.True(form.VisibleInTree);
        Assert.EndsWith("We never sleep.", form.m_InputAllianceDeclaration.Text);
    }

    [Fact]
    public void Reopening_the_alliance_settings_returns_to_the_first_page_of_other_alliances()
    {
        CreateAlliance(otherMembers: 0);
        UI_Canvas_AllianceSetting settings = OpenSettings();
        Game.Tap(settings.m_BtnOther);
        Game.App.Step(1);
        int firstId = Model.Alliances[0].allianceId;
        // A search without a name shows the next page.
        Game.Tap(settings.m_OtherAlliance.m_SearchBtn);
        // The first alliance must change before the screen is closed. Otherwise the final wait
        // would succeed without any return to the first page.
        Game.Online.WaitUntil(() => Model.Alliances[0].allianceId != firstId);

        Game.Tap(settings.m_BackBtn);
        CloseGift();
        OpenSettings();
        Game.Online.WaitUntil(() => Model.Alliances[0].allianceId == firstId);
    }

    /// <summary>
    /// A leader without other members disbands the alliance, while one with two others leaves it,
    /// so the button's text differs.
    /// </summary>
    [Theory]
    [InlineData(0, Texts.Disband)]
    [InlineData(2, Texts.Leave)]
    public void Players_who_leave_or_disband_their_alliance_can_join_another(int otherMembers, string buttonText)
    {
        // Taken before the alliance is created, as the list must start with the same alliance once
        // the player is free again.
        int firstJoinable = Model.Alliances[0].allianceId;
        CreateAlliance(otherMembers);
        UI_Canvas_AllianceSetting settings = OpenSettings();
        Game.Tap(settings.m_BtnOther);
        Game.App.Step(1);
        Assert.Equal(Localize(buttonText), settings.m_OtherAlliance.m_ExitAllianceBtn.Title);

        Game.Tap(settings.m_OtherAlliance.m_ExitAllianceBtn);
        Confirm();
        Game.Online.WaitUntil(() => !Model.haveAlliance);
        Game.App.Step(1);
        Assert.False(Screens.IsUIShow(ComDef.AllianceSettingUI));
        Assert.True(Hall.m_NoAlliance.VisibleInTree);
        Game.Online.WaitUntil(() => Model.Alliances[0].allianceId == firstJoinable);
    }

    private static UI_Panel_AllianceChangeInfo GetForm(UI_Canvas_AllianceSetting settings) =>
        settings.m_Panel.Children.OfType<UI_Panel_AllianceChangeInfo>().Single();

    private static UI_AllianceApplyToJoinItem GetFirstApplicant(UI_Panel_AllianceApplyToJoin applications) =>
        (UI_AllianceApplyToJoinItem)applications.m_ListScro.Item(0)!;

    /// <summary>
    /// Needs an alliance with at least one member who isn't the leader. Otherwise Find returns null
    /// and reading userId throws.
    /// </summary>
    private static int FindOtherMember() => Members.Find(member => member.powerLevel != AllianceModuleData.Leader)!.userId;

    /// <summary>Creates a private alliance, waits two days for some applications, and opens the list of applicants.</summary>
    private UI_Panel_AllianceApplyToJoin OpenApplications()
    {
        CreateAlliance(otherMembers: 0, ALLIANCE_JOIN_TYPE.PRIVATE_JOIN);
        // Two days pass on the server's clock alone, so the alliance must be reloaded for the game
        // to see the applications. Waiting for more than two leaves callers at least three
        // applicants to work with.
        Game.Online.Server.Clock.Advance(TimeSpan.FromDays(2));
        ReloadAlliance();
        Game.Online.WaitUntil(() => Model.ApplyJoinMembers.Count > 2);
        Game.App.Step();
        Game.Tap(Overview.m_ApplyJoinToBtn);
        Game.App.Step(1);
        return (UI_Panel_AllianceApplyToJoin)Hall.m_PanelChild.ChildAt(0);
    }

    /// <summary>
    /// Uses the member's position in Members as the index of the row. It waits for the id as well
    /// as the screen, because PlayerInfo can still hold the player who was viewed before.
    /// </summary>
    private UI_PlayerAlliance OpenProfile(int memberId)
    {
        int index = Members.FindIndex(member => member.userId == memberId);
        var row = (UI_AllianceMemberItem)Hall.m_AllianceMemberUI.m_ListScro.Item(index)!;
        Game.Tap(row.m_MemberBtn);
        Game.Online.WaitUntil(() =>
            Screens.IsUIShow(ComDef.PlayerInfoUI) && PlayerContext.Instance.PlayerInfo.userId == memberId);
        Game.App.Step(1);
        return Panel<UI_PlayerInfo>(ComDef.PlayerInfoUI).m_Board.m_AlliancePlayer;
    }
}
