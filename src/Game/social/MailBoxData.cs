using Client;
using Common;
using Server;

namespace VelkGame;

public sealed class MailBoxData
{
    /// <summary>Interval for removing expired mail, in seconds.</summary>
    private const double ExpiryInterval = 30;

    /// <summary>
    /// Whether unread mail causes a notification badge. Opening the mailbox sets this to false until the mail is reloaded.
    /// </summary>
    public bool showRedPoint { get; set; }

    /// <summary>All mail, in display order.</summary>
    public List<MailData> MailList { get; private set; } = [];

    public bool CheckMailBoxRedPoint() => MailList.Exists(mail => mail.HasUnclaimedRewards || (showRedPoint && !mail.IsRead));

    /// <summary>
    /// Compares mail by date, newest first. If the dates are equal, mail with items comes before mail without, and read mail
    /// before unread mail.
    /// </summary>
    public static int SortMoreCondition(MailData a, MailData b)
    {
        var keyA = (a.Mail.dateline, a.IsEnclosure, a.IsRead, a.Mail.mailId);
        var keyB = (b.Mail.dateline, b.IsEnclosure, b.IsRead, b.Mail.mailId);
        // Compare in reverse order, so that the highest values come first.
        return keyB.CompareTo(keyA);
    }

    public void GetMailList() =>
        NetworkManager.Instance.SendProtobufMessage(new() { getMailList = new() { userId = PlayerContext.UserBase.UserID } });

    /// <summary>Marks mail as read immediately, without waiting for the server.</summary>
    public void SetMailRead(MailData mail)
    {
        MarkAsRead();
        // The list may be reloaded before the server has marked the mail, so mark the mail again when the server replies.
        var request = new ClientMessage { setMailRead = new() { mailId = mail.Mail.mailId } };
        NetworkManager.Instance.Send<SetMailReadReply>(request, _ => MarkAsRead(), onFailure: _ => { });

        void MarkAsRead()
        {
            GetCurrentEntry(mail).Mail.isRead = READ_STATUS.STATUS_READ;
            NotifyChanged();
        }
    }

    public void GetMailReward(MailData mail)
    {
        var request = new ClientMessage { getMailReward = new() { mailId = mail.Mail.mailId } };
        NetworkManager.Instance.Send<GetMailRewardReply>(request, OnClaimed, ShowError);

        void OnClaimed(GetMailRewardReply reply)
        {
            RewardPopups.Show(reply.itemList);
            GetCurrentEntry(mail).Mail.isReward = RECEIVE_STATUS.STATUS_RECEIVE;
            if (mail.IsDeletedWhenClaimed)
                RemoveFromList([mail]);
            else
                NotifyChanged();
        }
    }

    /// <summary>Claims the items of all mail. If the bag is full, some stay unclaimed.</summary>
    public void GetMailAll()
    {
        NetworkManager.Instance.Send<GetMailAllReply>(new ClientMessage { getMailAll = new() }, OnClaimed, ShowError);

        void OnClaimed(GetMailAllReply reply)
        {
            RewardPopups.Show(reply.itemList);
            if (reply.extendResult == RESULT.BAG_FAIL_ISFULL)
                ShowError(reply.extendResult);
            GetMailList();
        }
    }

    /// <summary>Deletes mail, after claiming any items left in it.</summary>
    public void DeleteMail(IReadOnlyCollection<MailData> mails)
    {
        bool hasRewards = mails.Any(mail => mail.HasUnclaimedRewards);
        var request = new DeleteMail { isReward = hasRewards ? 1 : 0 };
        request.delMailIds.AddRange(mails.Select(mail => mail.Mail.mailId));
        NetworkManager.Instance.Send<DeleteMailReply>(
            new ClientMessage { deleteMail = request },
            reply =>
            {
                RewardPopups.Show(reply.itemList);
                RemoveFromList(mails);
            },
            ShowError);
    }

    public void Register()
    {
        ServerMessages.On<GetMailListReply>(UpdateFrom);
        App.Current.Every(ExpiryInterval, RemoveExpiredMail, PlayerContext.Instance.Session);
    }

    private void RemoveExpiredMail()
    {
        int removedCount = MailList.RemoveAll(mail => mail.IsExpired);
        if (removedCount > 0)
            NotifyChanged();
    }

    private void UpdateFrom(GetMailListReply reply)
    {
        // Reloading the list mustn't clear the selection.
        HashSet<int> selectedIds = [.. MailList.Where(mail => mail.IsChoose).Select(mail => mail.Mail.mailId)];
        List<MailData> newList = [];
        foreach (Mail mail in reply.mailList)
            newList.Add(new MailData(mail) { IsChoose = selectedIds.Contains(mail.mailId) });

        MailList = newList;
        MailList.Sort(SortMoreCondition);
        // There may be new mail, so show the badge for unread mail again.
        showRedPoint = true;
        NotifyChanged();
    }

    /// <summary>Returns the mail's current entry in the list, which may have been reloaded in the meantime.</summary>
    private MailData GetCurrentEntry(MailData mail) => MailList.Find(held => held.Mail.mailId == mail.Mail.mailId) ?? mail;

    private void RemoveFromList(IEnumerable<MailData> mails)
    {
        HashSet<int> ids = [.. mails.Select(mail => mail.Mail.mailId)];
        MailList.RemoveAll(mail => ids.Contains(mail.Mail.mailId));
        NotifyChanged();
    }

    private static void ShowError(RESULT result)
    {
        if (result == RESULT.BAG_FAIL_ISFULL)
            TipsUtil.OpenTips(Texts.YourBagIsFull);
        else
            ServerMessages.ShowError(result);
    }

    private static void NotifyChanged()
    {
        EventManager.Brocast(EventNameConstant.EventOnRefreshMailList);
        EventManager.Brocast(EventNameConstant.EventOnRefreshMailBoxRedPoint);
    }
}
