using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class GameSession
{
    /// <summary>ID of the last mail that the client knows; null until it requests the list.</summary>
    internal int? LastSentMailId { get; set; }
}

/// <summary>Lists the player's mails, and lets the player read, claim and delete them.</summary>
internal static class MailRules
{
    /// <summary>
    /// Seconds for which an expired mail is kept if its items weren't claimed, in case the computer's clock was wrong.
    /// </summary>
    private const int UnclaimedGracePeriod = 180 * GameSession.SecondsPerDay;

    public static void Register(RuleBook rules)
    {
        rules.AfterRequests(game =>
        {
            // Send new mails at once, instead of waiting until the client requests the list.
            if (game.LastSentMailId < game.Save.Letters.LastOrDefault()?.Id) game.Envelope.getMailListReply = CreateList(game);
        });
        rules.On<GetMailList, GetMailListReply>((game, _) => CreateList(game));
        rules.On<SetMailRead, SetMailReadReply>((game, request) =>
        {
            if (Find(game, request.mailId) is not { } letter) return new() { result = RESULT.MAIL_FAIL_ISEMPTY };
            letter.IsRead = true;
            return new() { result = RESULT.RESULT_SUCCESS };
        });
        rules.On<GetMailReward, GetMailRewardReply>((game, request) =>
        {
            if (Find(game, request.mailId) is not { IsClaimed: false } letter) return new() { result = RESULT.MAIL_FAIL_ISEMPTY };
            var reply = new GetMailRewardReply { result = RESULT.RESULT_SUCCESS };
            reply.itemList.AddRange(Claim(game, [letter]));
            return reply;
        });
        rules.On<GetMailAll, GetMailAllReply>((game, _) =>
        {
            var reply = new GetMailAllReply { result = RESULT.RESULT_SUCCESS, extendResult = RESULT.RESULT_SUCCESS };
            reply.itemList.AddRange(Claim(game, GetCurrentMails(game)));
            return reply;
        });
        rules.On<DeleteMail, DeleteMailReply>((game, request) =>
        {
            var reply = new DeleteMailReply { result = RESULT.RESULT_SUCCESS };
            Letter[] letters = [.. GetCurrentMails(game).Where(letter => request.delMailIds.Contains(letter.Id))];
            if (request.isReward == 1) reply.itemList.AddRange(Claim(game, letters));
            game.Save.Letters.RemoveAll(letters.Contains);
            return reply;
        });
    }

    private static GetMailListReply CreateList(GameSession game)
    {
        game.Save.Letters.RemoveAll(letter =>
            FindConfig(game, letter) != null && GetExpiryTime(game, letter) <= game.Now - (letter.IsClaimed ? 0 : UnclaimedGracePeriod));
        game.LastSentMailId = game.Save.Letters.LastOrDefault()?.Id ?? 0;
        var reply = new GetMailListReply { result = RESULT.RESULT_SUCCESS };
        reply.mailList.AddRange(GetCurrentMails(game).Select(letter =>
        {
            // Hyphens separate the arguments, so replace those inside them with a character that looks the same.
            string with = string.Join('-', letter.With.Select(part => game.LocalizeArgument(part).Replace('-', '\u2010')));
            return new Mail
            {
                mailId = letter.Id, mailType = (MAIL_TYPE)GetConfig(game, letter).MailType, templateId = GetConfig(game, letter).ID,
                isRead = letter.IsRead ? READ_STATUS.STATUS_READ : READ_STATUS.STATUS_UNREAD,
                isReward = letter.IsClaimed ? RECEIVE_STATUS.STATUS_RECEIVE : RECEIVE_STATUS.STATUS_UNRECEIVE,
                dateline = letter.Time, title = with, text = with, delTime = $"{GetExpiryTime(game, letter)}",
                itemList = string.Join('|', letter.Items.Select(item => $"{item.configId};{item.count}")),
            };
        }));
        return reply;
    }

    /// <summary>Gives the player the items of some mails and marks them as read. Some kinds are deleted afterward.</summary>
    private static List<Item> Claim(GameSession game, Letter[] letters)
    {
        List<Item> gained = [];
        foreach (Letter letter in letters)
        {
            letter.IsRead = true;
            if (letter.IsClaimed) continue;
            letter.IsClaimed = true;
            gained.AddRange(game.Give(letter.Items.Count > 0
                ? letter.Items.Select(item => new IntInt(item.configId, item.count))
                : CityUtil.GetIntInt(GetConfig(game, letter).ItemList).Where(item => item.m_Key > 0)));
            if (GetConfig(game, letter).IsDestory == 1) game.Save.Letters.Remove(letter);
        }
        return gained;
    }

    private static Letter? Find(GameSession game, int id) => GetCurrentMails(game).FirstOrDefault(letter => letter.Id == id);

    /// <summary>
    /// Returns the mails that haven't expired. Kinds that this version doesn't know are left out, but stay in the saved game.
    /// </summary>
    private static Letter[] GetCurrentMails(GameSession game) =>
        [.. game.Save.Letters.Where(letter => FindConfig(game, letter) != null && GetExpiryTime(game, letter) > game.Now)];

    private static MailListConfig GetConfig(GameSession game, Letter letter) => FindConfig(game, letter)!;

    private static MailListConfig? FindConfig(GameSession game, Letter letter) =>
        game.Config.MailListConfigs.Value!.Values.FirstOrDefault(row => row.Title == "letter-" + letter.Kind);

    private static int GetExpiryTime(GameSession game, Letter letter) => letter.Time + GetConfig(game, letter).Time * GameSession.SecondsPerDay;
}
