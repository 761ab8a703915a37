using Common;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the mailbox with mail from the local server.</summary>
[Collection("Game")]
public sealed class MailTests : IDisposable
{
    private const int Diamond = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;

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
    public void Mail_can_be_read_claimed_and_deleted()
    {
        UI_Canvas_MailBox box = OpenMailbox();
        UI_UIControllerMailInfoUI letter = box.m_UICtr_MailInfo;
        int diamonds = PlayerContext.UserBase.Diamond;

        MailData news = Find("alliance-joined");
        Assert.InRange(news.SecondsLeft, (news.Config!.Time - 1) * 86400, news.Config.Time * 86400);
        OpenMail("alliance-joined");
        Model.GetMailList();
        _game.Online.WaitUntil(() => Find("alliance-joined") != news);
        Assert.True(Find("alliance-joined").IsRead);

        OpenMail("chests-left");
        _game.Tap(letter.m_ConfirmButton);
        // Tapping twice or opening another mail before the reply arrives doesn't change which mail is claimed.
        _game.Tap(letter.m_ConfirmButton);
        OpenMail("season-end");
        _game.App.Step();
        Assert.Contains("Gold‐Plus", letter.m_MailContenText.Text, StringComparison.Ordinal);
        var gift = (Common.UI_ItemCell)Assert.Single(letter.m_Items.Children);
        Assert.Equal((Diamond, "10"), (gift._configId, gift.m_Count.Text));
        // Mail expires by server time, so changing the device's clock has no effect.
        string expiry = letter.m_Expiry.Text;
        _game.App.App.Clock.Shift(TimeSpan.FromDays(-3));
        letter.Refresh();
        Assert.Equal(expiry, letter.m_Expiry.Text);
        _game.App.App.Clock.Shift(TimeSpan.FromDays(3));
        _game.Online.WaitUntil(() => Model.MailList.Count == 3);
        Assert.Equal(diamonds + 1, PlayerContext.UserBase.Diamond);
        Assert.True(Find("season-end").HasUnclaimedRewards);
        AssertReward("1");

        // Deleting mail claims the items left in it.
        _game.Tap(letter.m_CancButton);
        _game.App.Step(0.5);
        _game.Tap(BootedGame.MessageBox.m_Btn_ok);
        _game.Online.WaitUntil(() => Model.MailList.Count == 2);
        Assert.Equal((diamonds + 11, false), (PlayerContext.UserBase.Diamond, letter.Visible));
        AssertReward("10");

        Assert.True(PlayerContext.Instance.MainScreenContent[MainScreenBadge.Mail]());
        _game.App.Step(0.5);
        _game.Online.Server.Faults.EditReply = answer => answer.getMailAllReply?.extendResult = RESULT.BAG_FAIL_ISFULL;
        _game.Tap(box.m_OneKeyGetBtn);
        _game.Online.WaitUntil(() => Model.MailList.TrueForAll(mail => !mail.HasUnclaimedRewards && mail.IsRead));
        Assert.Equal((diamonds + 111, "Your bag is full."), (PlayerContext.UserBase.Diamond, MainScreenGame.Tip));
        AssertReward("100");
        Assert.False(PlayerContext.Instance.MainScreenContent[MainScreenBadge.Mail]());

        // Unread mail shows the notification badge even if it has no items.
        _game.Online.Server.Edit(game => game.SendMail("alliance-joined", [], "Wolves"));
        Model.GetMailList();
        _game.Online.WaitUntil(PlayerContext.Instance.MainScreenContent[MainScreenBadge.Mail]);
        letter.OpenPanel(Model.MailList.Find(mail => !mail.IsRead)!);
        Assert.False(PlayerContext.Instance.MainScreenContent[MainScreenBadge.Mail]());
        // Mail that was read but not claimed can still be claimed with the "claim all" button.
        _game.Online.Server.Edit(game => game.SendMail("chests-left", [new(Diamond, 1)]));
        Model.GetMailList();
        _game.Online.WaitUntil(PlayerContext.Instance.MainScreenContent[MainScreenBadge.Mail]);
        OpenMail("chests-left");
        _game.Online.WaitUntil(() => Find("chests-left").IsRead);
        _game.App.Step(1);
        Assert.True(box.m_OneKeyGetBtn.Enabled);

        void OpenMail(string kind) => letter.OpenPanel(Find(kind));

        static void AssertReward(string count)
        {
            Node cell = Assert.Single(Panel<Common.UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList.Children);
            Assert.Equal(count, ((Common.UI_ItemCell2)cell).m_Btn_ItemCell.m_Count.Text);
            UIManager.Instance.CloseUI(ComDef.ObtainingItems);
        }
    }

    [Fact]
    public void Only_selected_mail_is_deleted_after_a_warning_about_unclaimed_items()
    {
        UI_Canvas_MailBox box = OpenMailbox();
        int diamonds = PlayerContext.UserBase.Diamond;
        _game.Tap(box.m_SetBtn);
        _game.Tap(box.m_SelectAllBtn);
        Assert.Equal(4, CountSelected());
        _game.Tap(box.m_SelectAllBtn);
        Assert.Equal(0, CountSelected());
        // All mail has items to claim, except the one about joining an alliance.
        Assert.Equal(
            Model.MailList.Select(mail => mail != Find("alliance-joined")),
            box.m_ListScro.Children.Cast<UI_MailItem>().Select(row => row.m_ReceiveIcon.Visible));

        SelectMail("alliance-joined");
        _game.Tap(box.m_DeleteBtn);
        _game.App.Step(0.5);
        Assert.Equal("Delete the selected mail?", BootedGame.Message);
        _game.Tap(BootedGame.MessageBox.m_Btn_cancel);
        _game.App.Step(0.5);
        SelectMail("season-end");
        _game.Tap(box.m_DeleteBtn);
        _game.App.Step(0.5);
        Assert.StartsWith("Some items are still unclaimed.", BootedGame.Message);
        _game.Tap(BootedGame.MessageBox.m_Btn_ok);
        _game.Online.WaitUntil(() => Model.MailList.Count < 4);
        Assert.Equal(["letter-chests-left", "letter-titan-last-blow"], Model.MailList.Select(mail => mail.Config!.Title).Order());
        Assert.Equal(diamonds + 10, PlayerContext.UserBase.Diamond);
        UIManager.Instance.CloseUI(ComDef.ObtainingItems);
        _game.App.Step(0.5);
        _game.Tap(box.m_SetBtn);
        Assert.Equal(0, CountSelected());
        // Leaving manage mode clears the selection.
        SelectMail("chests-left");
        _game.Tap(box.m_CancesBtn);
        _game.Tap(box.m_SetBtn);
        Assert.Equal(0, CountSelected());

        void SelectMail(string kind) =>
            _game.Tap(((UI_MailItem)box.m_ListScro.Item(Model.MailList.IndexOf(Find(kind)))!).m_Choose);

        int CountSelected() =>
            box.m_ListScro.Children.Cast<UI_MailItem>().Count(row => row.m_Choose is { VisibleInTree: true, Selected: true });
    }

    [Fact]
    public void Mail_stays_read_and_claimed_if_the_list_is_reloaded_before_the_reply()
    {
        UI_Canvas_MailBox box = OpenMailbox();
        MailData letter = Find("season-end");
        Model.GetMailList();
        Model.SetMailRead(letter);
        Model.GetMailReward(letter);
        _game.Online.WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.ObtainingItems));
        Assert.NotSame(letter, Find("season-end"));
        Assert.Equal((false, true), (Find("season-end").HasUnclaimedRewards, Find("season-end").IsRead));
        _game.App.Step(0.5);
        Node read = Assert.Single(box.m_ListScro.Children, row => !((UI_MailItem)row).m_UnReadIcon.Visible);
        Assert.Equal(Find("season-end"), Model.MailList[box.m_ListScro.Children.ToList().IndexOf(read)]);

        _game.Online.Server.Clock.Advance(TimeSpan.FromMinutes(1));
        _game.Online.Server.Edit(game => game.SendMail("alliance-joined", [], "Wolves"));
        Model.GetMailList();
        _game.Online.WaitUntil(() => Model.MailList.Count == 5);
        Assert.Contains("Wolves", Model.MailList[0].ContentDes);

        // The arrows go through the mail in list order.
        UIManager.Instance.CloseUI(ComDef.ObtainingItems);
        _game.App.Step(1);
        UI_UIControllerMailInfoUI page = box.m_UICtr_MailInfo;
        page.OpenPanel(Find("season-end"));
        Assert.Equal("Received", page.m_BtnText2.Text);
        page.OpenPanel(Model.MailList[^1]);
        _game.App.Step(0.5);
        Assert.Equal((true, false), (page.m_LeftBtn.Visible, page.m_RightBtn.Visible));
        page.OpenPanel(Model.MailList[1]);
        foreach ((Button arrow, int place) in ((Button, int)[])[(page.m_RightBtn, 2), (page.m_LeftBtn, 1), (page.m_LeftBtn, 0)])
        {
            _game.Tap(arrow);
            _game.App.Step(0.5);
            Assert.Equal((Model.MailList[place].Title, true), (page.m_MailTitle.Text, Model.MailList[place].IsRead));
        }
        Assert.False(page.m_LeftBtn.Visible);
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(letter.SecondsLeft + 1));
        _game.Online.WaitUntil(() => !Model.MailList.Exists(mail => mail.Mail.mailId == letter.Mail.mailId));
    }

    [Theory]
    [InlineData(1, "", 3)]
    [InlineData(1, "0", 3)]
    [InlineData(1, "1;5", 1)]
    [InlineData(2, "1;5||x;2|1", 1)]
    [InlineData(99999, "0", 0)]
    public void Mail_uses_the_items_of_its_template_unless_it_has_its_own(int template, string items, int count)
    {
        var mail = new MailData(new Mail { templateId = template, itemList = items });
        Assert.Equal((count, count > 0), (mail.itemList.Count, mail.HasUnclaimedRewards));
    }

    private static MailData Find(string kind) => Model.MailList.Find(mail => mail.Config!.Title == "letter-" + kind)!;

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
