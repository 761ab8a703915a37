using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class GameSession
{
    /// <summary>ID of the last mail that the client knows; null until it requests the list.</summary>
    internal int? LastSentMailId { get; set; }
}

/// <summary>Lists the player's mail, and lets the player read, claim and delete it.</summary>
internal static class MailRules
{
    /// <summary>
    /// Number of seconds that expired mail with unclaimed items is kept, in case the computer's clock was wrong.
    /// </summary>
    private const int UnclaimedGracePeriod = 180 * GameSession.SecondsPerDay;

    public static void Register(RuleBook rules)
    {
        rules.AfterRequests(PushNewMails);
        rules.On<GetMailList, GetMailListReply>((game, _) => CreateMailList(game));
        rules.On<SetMailRead, SetMailReadReply>((game, request) => new() { result = MarkMailAsRead(game, request.mailId) });
        rules.On<GetMailReward, GetMailRewardReply>(ClaimMailItems);
        rules.On<GetMailAll, GetMailAllReply>((game, _) =>
        {
            var reply = new GetMailAllReply { result = RESULT.RESULT_SUCCESS, extendResult = RESULT.RESULT_SUCCESS };
            reply.itemList.AddRange(ClaimAttachedItems(game, GetUnexpiredMails(game)));
            return reply;
        });
        rules.On<DeleteMail, DeleteMailReply>(DeleteMails);
    }

    /// <summary>Sends new mail at once, instead of waiting until the client requests the list.</summary>
    private static void PushNewMails(GameSession game)
    {
        int? lastId = game.Save.Letters.LastOrDefault()?.Id;
        if (game.LastSentMailId < lastId) game.Envelope.getMailListReply = CreateMailList(game);
    }

    private static RESULT MarkMailAsRead(GameSession game, int mailId)
    {
        Letter? mail = FindMail(game, mailId);
        if (mail == null) return RESULT.MAIL_FAIL_ISEMPTY;

        mail.IsRead = true;
        return RESULT.RESULT_SUCCESS;
    }

    private static GetMailRewardReply ClaimMailItems(GameSession game, GetMailReward request)
    {
        Letter? mail = FindMail(game, request.mailId);
        if (mail == null || mail.IsClaimed) return new() { result = RESULT.MAIL_FAIL_ISEMPTY };

        var reply = new GetMailRewardReply { result = RESULT.RESULT_SUCCESS };
        reply.itemList.AddRange(ClaimAttachedItems(game, [mail]));
        return reply;
    }

    private static DeleteMailReply DeleteMails(GameSession game, DeleteMail request)
    {
        var reply = new DeleteMailReply { result = RESULT.RESULT_SUCCESS };
        Letter[] mails = [.. GetUnexpiredMails(game).Where(mail => request.delMailIds.Contains(mail.Id))];
        bool mustClaimItems = request.isReward == 1;
        if (mustClaimItems) reply.itemList.AddRange(ClaimAttachedItems(game, mails));
        game.Save.Letters.RemoveAll(mails.Contains);
        return reply;
    }

    private static GetMailListReply CreateMailList(GameSession game)
    {
        game.Save.Letters.RemoveAll(mail => IsMailOutdated(game, mail));
        game.LastSentMailId = game.Save.Letters.LastOrDefault()?.Id ?? 0;

        var reply = new GetMailListReply { result = RESULT.RESULT_SUCCESS };
        reply.mailList.AddRange(GetUnexpiredMails(game).Select(mail => CreateMailEntry(game, mail)));
        return reply;
    }

    /// <summary>Whether mail can be deleted. If its items weren't claimed, it's kept for a while after it has expired.</summary>
    private static bool IsMailOutdated(GameSession game, Letter mail)
    {
        if (FindMailConfig(game, mail) == null) return false;

        int gracePeriod = mail.IsClaimed ? 0 : UnclaimedGracePeriod;
        return GetMailExpiryTime(game, mail) <= game.Now - gracePeriod;
    }

    private static Mail CreateMailEntry(GameSession game, Letter mail)
    {
        // Hyphens separate the arguments, so replace hyphens inside an argument with a character that looks the same.
        IEnumerable<string> values =
            mail.With.Select(argument => game.LocalizeArgument(argument).Replace('-', '\u2010'));
        string arguments = string.Join('-', values);
        MailListConfig config = GetMailConfig(game, mail);
        // The client inserts the arguments into the template's title and text.
        return new Mail
        {
            mailId = mail.Id,
            mailType = (MAIL_TYPE)config.MailType,
            templateId = config.ID,
            isRead = mail.IsRead ? READ_STATUS.STATUS_READ : READ_STATUS.STATUS_UNREAD,
            isReward = mail.IsClaimed ? RECEIVE_STATUS.STATUS_RECEIVE : RECEIVE_STATUS.STATUS_UNRECEIVE,
            dateline = mail.Time,
            title = arguments,
            text = arguments,
            delTime = $"{GetMailExpiryTime(game, mail)}",
            itemList = string.Join('|', mail.Items.Select(item => $"{item.configId};{item.count}")),
        };
    }

    /// <summary>
    /// Gives the player the items that are attached to the given mail, and marks it as read. Some kinds of mail are deleted
    /// afterward.
    /// </summary>
    private static List<Item> ClaimAttachedItems(GameSession game, Letter[] mails)
    {
        List<Item> gained = [];
        foreach (Letter mail in mails)
        {
            mail.IsRead = true;
            if (mail.IsClaimed) continue;

            mail.IsClaimed = true;
            gained.AddRange(game.Give(GetAttachedItems(game, mail)));
            bool mustDelete = GetMailConfig(game, mail).IsDestory == 1;
            if (mustDelete) game.Save.Letters.Remove(mail);
        }
        return gained;
    }

    /// <summary>
    /// Returns the items that are attached to the given mail. If there are none, returns the items that the tables list for this
    /// kind of mail.
    /// </summary>
    private static IEnumerable<IntInt> GetAttachedItems(GameSession game, Letter mail)
    {
        if (mail.Items.Count > 0) return mail.Items.Select(item => new IntInt(item.configId, item.count));

        // If a kind of mail has no items, its table cell contains a 0.
        return CityUtil.GetIntInt(GetMailConfig(game, mail).ItemList).Where(item => item.m_Key > 0);
    }

    private static Letter? FindMail(GameSession game, int id) => GetUnexpiredMails(game).FirstOrDefault(mail => mail.Id == id);

    /// <summary>
    /// Returns the mail that hasn't expired. Kinds of mail that this version doesn't know are left out, but stay in the saved
    /// game.
    /// </summary>
    private static Letter[] GetUnexpiredMails(GameSession game) =>
        [.. game.Save.Letters.Where(mail => FindMailConfig(game, mail) != null && GetMailExpiryTime(game, mail) > game.Now)];

    private static MailListConfig GetMailConfig(GameSession game, Letter mail) => FindMailConfig(game, mail)!;

    private static MailListConfig? FindMailConfig(GameSession game, Letter mail) =>
        game.Config.MailListConfigs.Value!.Values.FirstOrDefault(row => row.Title == "letter-" + mail.Kind);

    private static int GetMailExpiryTime(GameSession game, Letter mail) =>
        mail.Time + GetMailConfig(game, mail).Time * GameSession.SecondsPerDay;
}
