/*
 * Checks the mailbox against a simulated server that starts with four known letters. Most tests
 * open the mailbox through OpenMailbox, act on the list or on the page of a letter, wait until the
 * server's reply has changed MailList, and then compare diamonds, flags and visible controls.
 * Reloading replaces the MailData objects, so letters are looked up again by kind with FindMail
 * instead of being kept. The game's state is shared through singletons, so each test builds its
 * own MainScreenGame and disposes of it.
 */
using Common;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the mailbox with mail from the local server.</summary>
[Collection("Game")]
public sealed class MailTests : IDisposable
{
    /// <summary>
    /// Cast to int because item IDs are plain numbers both in the rewards sent and in the cells
    /// that show them.
    /// </summary>
    private const int Diamond = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;

    /// <summary>
    /// Existing letters are removed so that the counts are exact. The rewards 1, 10 and 100 have
    /// distinct sums, so the change in diamonds tells which letters were claimed: 10 means only
    /// "season-end", and 111 means all three. "alliance-joined" has no items on purpose.
    /// </summary>
    private readonly MainScreenGame _game = new(game =>
    {
        game.Save.Letters.Clear();
        game.SendMail("chests-left", [new(Diamond, 1)]);
        game.SendMail("season-end", [new(Diamond, 10)], "Gold-Plus", "7");
        game.SendMail("titan-last-blow", [new(Diamond, 100)], "[b]Freya");
        game.SendMail("alliance-joined", [], "Ravens");
    });

    private static MailBoxData Model => PlayerContext.Instance.MailBoxData;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Opening_mail_marks_it_as_read_on_the_server()
    {
        UI_UIControllerMailInfoUI page = OpenMailbox().m_UICtr_MailInfo;
        MailData mail = FindMail("alliance-joined");
        page.OpenPanel(mail);
        Model.GetMailList();
        // Waits for a different object, which shows that the list was reloaded. Checking the old
        // object would only prove that the client had set its own flag.
        _game.Online.WaitUntil(() => FindMail("alliance-joined") != mail);
        Assert.True(FindMail("alliance-joined").IsRead);
    }

    [Fact]
    public void Changing_the_device_time_does_not_affect_when_mail_expires()
    {
        UI_UIControllerMailInfoUI page = OpenMailbox().m_UICtr_MailInfo;
        MailData mail = FindMail("alliance-joined");
        // The template's Time is in days and SecondsLeft in seconds. With a Time of 7, the range
        // would be 518400 to 604800, which allows for up to a day having passed.
        Assert.InRange(mail.SecondsLeft, (mail.Config!.Time - 1) * 86400, mail.Config.Time * 86400);

        page.OpenPanel(mail);
        _game.App.Step();
        string expiry = page.m_Expiry.Text;
        // Changing the device's clock has no effect.
        _game.App.App.Clock.ShiftDate(TimeSpan.FromDays(-3));
        // Without a refresh the old text would simply still be there, and the comparison would
        // prove nothing.
        page.Refresh();
        Assert.Equal(expiry, page.m_Expiry.Text);
    }

    [Fact]
    public void Claiming_mail_works_even_if_the_player_opens_other_mail_before_the_server_replies()
    {
        UI_UIControllerMailInfoUI page = OpenMailbox().m_UICtr_MailInfo;
        int diamonds = PlayerContext.UserBase.Diamond;
        page.OpenPanel(FindMail("chests-left"));
        _game.Tap(page.m_ConfirmButton);
        // The second tap must not pay out again, which is why exactly one more diamond is expected
        // below.
        _game.Tap(page.m_ConfirmButton);
        page.OpenPanel(FindMail("season-end"));
        _game.App.Step();
        // The expected text has the Unicode hyphen U+2010, although the letter was sent with an
        // ASCII one. Ordinal comparison keeps the two apart, while a comparison by culture might
        // treat them as equal.
        Assert.Contains("Gold‐Plus", page.m_MailContenText.Text, StringComparison.Ordinal);
        var item = (Common.UI_ItemCell)Assert.Single(page.m_Items.Children);
        Assert.Equal(Diamond, item._configId);
        Assert.Equal("10", item.m_Count.Text);

        _game.Online.WaitUntil(() => Model.MailList.Count == 3);
        Assert.Equal(diamonds + 1, PlayerContext.UserBase.Diamond);
        // The reply belongs to the first letter, so the letter now open must keep its reward even
        // though it's the one on the page.
        Assert.True(FindMail("season-end").HasUnclaimedRewards);
        AssertRewardPopup("1");
    }

    [Fact]
    public void Deleting_mail_claims_its_items()
    {
        UI_UIControllerMailInfoUI page = OpenMailbox().m_UICtr_MailInfo;
        int diamonds = PlayerContext.UserBase.Diamond;
        page.OpenPanel(FindMail("season-end"));
        _game.App.Step(0.5);
        _game.Tap(page.m_CancButton);
        _game.App.Step(0.5);
        // Deleting asks for confirmation first, so the request only goes out after this tap.
        _game.TapOk();
        _game.Online.WaitUntil(() => Model.MailList.Count == 3);
        Assert.Equal(diamonds + 10, PlayerContext.UserBase.Diamond);
        Assert.False(page.Visible);
        AssertRewardPopup("10");
    }

    [Fact]
    public void Claiming_all_mail_shows_the_total_reward_and_warns_if_the_bag_is_full()
    {
        UI_Canvas_MailBox box = OpenMailbox();
        int diamonds = PlayerContext.UserBase.Diamond;
        Assert.True(HasBadge());

        // Only the reply to claiming all mail has getMailAllReply, so the ?. leaves other replies
        // unchanged. The result is altered after the server has handled the request, so the
        // diamonds still arrive along with the warning.
        _game.Online.Server.Faults.EditReply = reply => reply.getMailAllReply?.extendResult = RESULT.BAG_FAIL_ISFULL;
        _game.Tap(box.m_OneKeyGetBtn);
        _game.Online.WaitUntil(() => Model.MailList.TrueForAll(mail => !mail.HasUnclaimedRewards && mail.IsRead));
        Assert.Equal(diamonds + 111, PlayerContext.UserBase.Diamond);
        Assert.Equal("Your bag is full.", MainScreenGame.Tip);
        AssertRewardPopup("111");
        Assert.False(HasBadge());
    }

    [Fact]
    public void Mailbox_has_a_notification_badge_until_new_mail_is_read()
    {
        UI_Canvas_MailBox box = OpenMailbox();
        // Claiming everything also marks the letters as read, which gives the test a starting
        // point without a badge.
        Model.GetMailAll();
        _game.Online.WaitUntil(() => !HasBadge());

        ReceiveMail("alliance-joined", [], "Wolves");
        _game.Online.WaitUntil(HasBadge);
        // Searches for the unread letter instead of using FindMail, because there may now be two
        // letters of the kind "alliance-joined".
        box.m_UICtr_MailInfo.OpenPanel(Model.MailList.Find(mail => !mail.IsRead)!);
        // There is no wait here: the badge has to react to the client's own change, before the
        // server confirms it.
        Assert.False(HasBadge());
    }

    [Fact]
    public void Claim_all_button_is_enabled_for_read_mail_with_unclaimed_items()
    {
        UI_Canvas_MailBox box = OpenMailbox();
        Model.GetMailAll();
        _game.Online.WaitUntil(() => !HasBadge());

        ReceiveMail("chests-left", [new(Diamond, 1)]);
        _game.Online.WaitUntil(HasBadge);
        // Opening a letter marks it as read but doesn't claim its items, so there is still
        // something for the button to collect.
        box.m_UICtr_MailInfo.OpenPanel(FindMail("chests-left"));
        _game.Online.WaitUntil(() => FindMail("chests-left").IsRead);
        _game.App.Step(1);
        Assert.True(box.m_OneKeyGetBtn.Enabled);
    }

    [Fact]
    public void Mail_with_unclaimed_items_is_marked_with_an_icon()
    {
        UI_Canvas_MailBox box = OpenMailbox();
        // Only the mail about joining an alliance has no items.
        Assert.Equal(
            Model.MailList.Select(mail => mail != FindMail("alliance-joined")),
            box.m_ListScro.Children.Cast<UI_MailItem>().Select(row => row.m_ReceiveIcon.Visible));
    }

    [Fact]
    public void Mail_selection_is_cleared_when_manage_mode_ends()
    {
        UI_Canvas_MailBox box = OpenMailbox();
        _game.Tap(box.m_SetBtn);
        _game.Tap(box.m_SelectAllBtn);
        Assert.Equal(4, CountSelected(box));
        _game.Tap(box.m_SelectAllBtn);
        Assert.Equal(0, CountSelected(box));

        Select(box, "chests-left");
        Assert.Equal(1, CountSelected(box));
        _game.Tap(box.m_CancesBtn);
        // Manage mode has to be on again before counting, because CountSelected ignores hidden
        // checkboxes and would return 0 in any case.
        _game.Tap(box.m_SetBtn);
        Assert.Equal(0, CountSelected(box));
    }

    [Fact]
    public void Deleting_selected_mail_warns_the_player_about_unclaimed_items()
    {
        UI_Canvas_MailBox box = OpenMailbox();
        int diamonds = PlayerContext.UserBase.Diamond;
        _game.Tap(box.m_SetBtn);
        Select(box, "alliance-joined");
        _game.Tap(box.m_DeleteBtn);
        _game.App.Step(0.5);
        Assert.Equal("Delete the selected mail?", BootedGame.Message);

        _game.Tap(BootedGame.MessageBox.m_Btn_cancel);
        _game.App.Step(0.5);
        // Cancelling keeps both manage mode and the earlier selection, so two letters are selected
        // from here on. The one with items changes the wording of the question.
        Select(box, "season-end");
        _game.Tap(box.m_DeleteBtn);
        _game.App.Step(0.5);
        Assert.StartsWith("Some items are still unclaimed.", BootedGame.Message);

        _game.TapOk();
        _game.Online.WaitUntil(() => Model.MailList.Count < 4);
        Assert.Equal(["letter-chests-left", "letter-titan-last-blow"], Model.MailList.Select(mail => mail.Config!.Title).Order());
        // The items of a deleted letter are claimed and not lost, so the 10 diamonds of
        // "season-end" are added.
        Assert.Equal(diamonds + 10, PlayerContext.UserBase.Diamond);

        // The reward pop-up is closed first so that it doesn't get in the way of the next tap.
        UIManager.Instance.CloseUI(ComDef.ObtainingItems);
        _game.App.Step(0.5);
        _game.Tap(box.m_SetBtn);
        Assert.Equal(0, CountSelected(box));
    }

    [Fact]
    public void Mail_stays_read_and_claimed_if_the_mailbox_is_reloaded_at_the_same_time()
    {
        UI_Canvas_MailBox box = OpenMailbox();
        MailData mail = FindMail("season-end");
        // The order matters: the list is requested before the letter is read and claimed, so its
        // reply can still describe the old state. The client must not let that undo the newer
        // changes.
        Model.GetMailList();
        Model.SetMailRead(mail);
        Model.GetMailReward(mail);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.ObtainingItems));
        // Confirms that the reload really replaced the object. Otherwise the flags checked next
        // would be those set on the old one.
        Assert.NotSame(mail, FindMail("season-end"));
        Assert.False(FindMail("season-end").HasUnclaimedRewards);
        Assert.True(FindMail("season-end").IsRead);

        _game.App.Step(0.5);
        Node readRow = Assert.Single(box.m_ListScro.Children, row => !((UI_MailItem)row).m_UnReadIcon.Visible);
        int readIndex = box.m_ListScro.Children.ToList().IndexOf(readRow);
        // Row and model have to agree on the position, so the right letter is shown as read, and
        // not just any single one.
        Assert.Equal(FindMail("season-end"), Model.MailList[readIndex]);

        box.m_UICtr_MailInfo.OpenPanel(FindMail("season-end"));
        Assert.Equal("Received", box.m_UICtr_MailInfo.m_BtnText2.Text);
    }

    [Fact]
    public void Newest_mail_comes_first()
    {
        OpenMailbox();
        // Gives the new letter a later time than the first four, so that the order doesn't depend
        // on how ties are sorted.
        _game.Online.Server.Clock.Advance(TimeSpan.FromMinutes(1));
        ReceiveMail("alliance-joined", [], "Wolves");
        _game.Online.WaitUntil(() => Model.MailList.Count == 5);
        Assert.Contains("Wolves", Model.MailList[0].ContentDes);
    }

    [Fact]
    public void Arrows_open_the_next_and_previous_mail_in_the_list()
    {
        UI_UIControllerMailInfoUI page = OpenMailbox().m_UICtr_MailInfo;
        // Starting at the last letter tests the end of the list, where only the arrow to the
        // previous letter may be shown.
        page.OpenPanel(Model.MailList[^1]);
        _game.App.Step(0.5);
        Assert.True(page.m_LeftBtn.Visible);
        Assert.False(page.m_RightBtn.Visible);

        page.OpenPanel(Model.MailList[1]);
        _game.App.Step(0.5);
        // Right moves to a higher index and left to a lower one, so the path from 1 is 2, 1, 0. At
        // 0 the left arrow has to vanish.
        AssertOpens(page.m_RightBtn, index: 2);
        AssertOpens(page.m_LeftBtn, index: 1);
        AssertOpens(page.m_LeftBtn, index: 0);
        Assert.False(page.m_LeftBtn.Visible);

        void AssertOpens(Button arrow, int index)
        {
            _game.Tap(arrow);
            _game.App.Step(0.5);
            Assert.Equal(Model.MailList[index].Title, page.m_MailTitle.Text);
            Assert.True(Model.MailList[index].IsRead);
        }
    }

    [Fact]
    public void Expired_mail_disappears_from_the_list()
    {
        OpenMailbox();
        MailData mail = FindMail("season-end");
        // One second more than the remaining time puts the server's clock just past the expiry.
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(mail.SecondsLeft + 1));
        // Compares IDs and not objects, because a reload creates new objects and would make the
        // letter look gone.
        _game.Online.WaitUntil(() => !Model.MailList.Exists(listed => listed.Mail.mailId == mail.Mail.mailId));
    }

    [Fact]
    public void Badge_disappears_when_the_last_mail_with_items_expires()
    {
        // The badge shows that the letters have arrived. Without this wait the loop could run over
        // an empty list.
        _game.Online.WaitUntil(HasBadge);
        // Changes only the client's copies, so that they expire a second from now. The mailbox
        // stays closed, which means the badge has to update without it.
        foreach (MailData mail in Model.MailList)
            mail.Mail.delTime = $"{EngineUtil.GetServerTime() + 1}";
        _game.Online.WaitUntil(() => !HasBadge());
    }

    [Theory]
    [InlineData("")]
    [InlineData("0")]
    public void Mail_without_an_expiry_time_is_kept(string expiryTime)
    {
        UI_UIControllerMailInfoUI page = OpenMailbox().m_UICtr_MailInfo;
        MailData mail = FindMail("season-end");
        mail.Mail.delTime = expiryTime;
        page.OpenPanel(mail);
        // Runs long enough for a regular check for expired mail to remove the letter if the empty
        // or zero time counted as already past.
        _game.App.Step(40);
        Assert.Equal((false, false), (page.m_ExpiryIcon.Visible, page.m_Expiry.Visible));
        Assert.Contains(mail, Model.MailList);
    }

    /// <summary>
    /// An empty or "0" list falls back to the three items of template 1, while a list with a valid
    /// entry replaces them. In "1;5||x;2|1" the parts between the bars are "1;5", an empty one,
    /// "x;2" and "1", and only the first is a complete pair of numbers. Template 99999 yields no
    /// items, so nothing is left to claim.
    /// </summary>
    [Theory]
    [InlineData(1, "", 3)]
    [InlineData(1, "0", 3)]
    [InlineData(1, "1;5", 1)]
    [InlineData(2, "1;5||x;2|1", 1)]
    [InlineData(99999, "0", 0)]
    public void Mail_without_items_of_its_own_contains_the_items_from_its_template(int template, string items, int count)
    {
        var mail = new MailData(new Mail { templateId = template, itemList = items });
        Assert.Equal(count, mail.itemList.Count);
        Assert.Equal(count > 0, mail.HasUnclaimedRewards);
    }

    /// <summary>
    /// Returns the first match in list order, and null if there is none, despite the "!". That null
    /// is useful to no caller, so the letter has to be in the list already.
    /// </summary>
    private static MailData FindMail(string kind) => Model.MailList.Find(mail => mail.Config!.Title == "letter-" + kind)!;

    /// <summary>
    /// Uses the position in MailList as the row number, so the visible list has to be up to date,
    /// and manage mode has to be on for the checkbox to be tapped.
    /// </summary>
    private void Select(UI_Canvas_MailBox box, string kind)
    {
        var row = (UI_MailItem)box.m_ListScro.Item(Model.MailList.IndexOf(FindMail(kind)))!;
        _game.Tap(row.m_Choose);
    }

    /// <summary>
    /// Counts only checkboxes that are visible as well as selected, so the result is 0 whenever
    /// manage mode is off.
    /// </summary>
    private static int CountSelected(UI_Canvas_MailBox box) =>
        box.m_ListScro.Children.Cast<UI_MailItem>().Count(row => row.m_Choose is { VisibleInTree: true, Selected: true });

    /// <summary>
    /// Calls the function registered for the mail badge of the main screen, so tests see the
    /// current state without looking for the icon.
    /// </summary>
    private static bool HasBadge() => PlayerContext.Instance.MainScreenContent[MainScreenBadge.Mail]();

    /// <summary>Checks that the reward pop-up shows a single item with this count, and closes it.</summary>
    private static void AssertRewardPopup(string count)
    {
        Node cell = Assert.Single(Panel<Common.UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList.Children);
        Assert.Equal(count, ((Common.UI_ItemCell2)cell).m_Btn_ItemCell.m_Count.Text);
        // Closing the pop-up leaves the screen clear for whatever the test does next.
        UIManager.Instance.CloseUI(ComDef.ObtainingItems);
    }

    /// <summary>
    /// Adds the letter on the server and requests the list again, but doesn't wait for the reply.
    /// Callers have to wait until the letter shows up.
    /// </summary>
    private void ReceiveMail(string kind, IntInt[] items, params string[] values)
    {
        _game.Online.Server.Edit(game => game.SendMail(kind, items, values));
        Model.GetMailList();
    }

    /// <summary>
    /// Works only while the list holds exactly the four starting letters, so it has to be called
    /// before a test adds or removes mail. Otherwise the wait for a count of 4 isn't met.
    /// </summary>
    private UI_Canvas_MailBox OpenMailbox()
    {
        UIManager.Instance.Open(ComDef.MailBoxUI, push: true);
        _game.Online.WaitUntil(() => Model.MailList.Count == 4);
        _game.App.Step(1);
        var box = Panel<UI_Canvas_MailBox>(ComDef.MailBoxUI);
        Assert.False(box.m_NoMail.Visible);
        return box;
    }
}
