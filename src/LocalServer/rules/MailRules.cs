using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class GameSession
{
    /// <summary>The last letter that the client knows; null until it asks for them.</summary>
    internal int? LastLetterTold { get; set; }
}

/// <summary>The player's letters: what he does with them, and how he hears of new ones.</summary>
internal static class MailRules
{
    /// <summary>So long a letter with something in it is kept when it has ended: a computer's clock may stand ahead.</summary>
    private const int KeptUnseen = 180 * GameSession.SecondsPerDay;

    public static void Register(RuleBook rules)
    {
        rules.AfterRequests(game =>
        {
            // Who plays on hears of a new letter at once.
            if (game.LastLetterTold < game.Save.Letters.LastOrDefault()?.Id) game.Envelope.getMailListReply = List(game);
        });
        rules.On<GetMailList, GetMailListReply>((game, _) => List(game));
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
            reply.itemList.AddRange(Claim(game, Readable(game)));
            return reply;
        });
        rules.On<DeleteMail, DeleteMailReply>((game, request) =>
        {
            var reply = new DeleteMailReply { result = RESULT.RESULT_SUCCESS };
            Letter[] letters = [.. Readable(game).Where(letter => request.delMailIds.Contains(letter.Id))];
            if (request.isReward == 1) reply.itemList.AddRange(Claim(game, letters));
            game.Save.Letters.RemoveAll(letters.Contains);
            return reply;
        });
    }

    private static GetMailListReply List(GameSession game)
    {
        game.Save.Letters.RemoveAll(letter =>
            FindRow(game, letter) != null && End(game, letter) <= game.Now - (letter.IsClaimed ? 0 : KeptUnseen));
        game.LastLetterTold = game.Save.Letters.LastOrDefault()?.Id ?? 0;
        var reply = new GetMailListReply { result = RESULT.RESULT_SUCCESS };
        reply.mailList.AddRange(Readable(game).Select(letter =>
        {
            // They are sent with hyphens between them, so none may hold one.
            string with = string.Join('-', letter.With.Select(part => game.LocalizeArgument(part).Replace('-', '\u2010')));
            return new Mail
            {
                mailId = letter.Id, mailType = (MAIL_TYPE)Row(game, letter).MailType, templateId = Row(game, letter).ID,
                isRead = letter.IsRead ? READ_STATUS.STATUS_READ : READ_STATUS.STATUS_UNREAD,
                isReward = letter.IsClaimed ? RECEIVE_STATUS.STATUS_RECEIVE : RECEIVE_STATUS.STATUS_UNRECEIVE,
                dateline = letter.Time, title = with, text = with, delTime = $"{End(game, letter)}",
                itemList = string.Join('|', letter.Items.Select(item => $"{item.configId};{item.count}")),
            };
        }));
        return reply;
    }

    /// <summary>Gives what letters bring. Some of them are nothing more than that, and go.</summary>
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
                : CityUtil.GetIntInt(Row(game, letter).ItemList).Where(item => item.m_Key > 0)));
            if (Row(game, letter).IsDestory == 1) game.Save.Letters.Remove(letter);
        }
        return gained;
    }

    private static Letter? Find(GameSession game, int id) => Readable(game).FirstOrDefault(letter => letter.Id == id);

    /// <summary>The letters that haven't ended. Those of a kind that this version doesn't know are kept for one that does.</summary>
    private static Letter[] Readable(GameSession game) =>
        [.. game.Save.Letters.Where(letter => FindRow(game, letter) != null && End(game, letter) > game.Now)];

    private static MailListConfig Row(GameSession game, Letter letter) => FindRow(game, letter)!;

    private static MailListConfig? FindRow(GameSession game, Letter letter) =>
        game.Config.MailListConfigs.Value!.Values.FirstOrDefault(row => row.Title == "letter-" + letter.Kind);

    private static int End(GameSession game, Letter letter) => letter.Time + Row(game, letter).Time * GameSession.SecondsPerDay;
}
