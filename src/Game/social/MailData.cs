using Common;

namespace VelkGame;

/// <summary>A letter as the player sees it.</summary>
public sealed class MailData
{
    private const string None = "0";

    public MailData(Mail mail)
    {
        Mail = mail;
        string items = mail.itemList.Trim();
        if (mail.mailClass == MAIL_CLASS.MAIL_CUSTOM)
        {
            Title = Markup.Literal(mail.title);
            ContentDes = Markup.Literal(mail.text);
        }
        else
        {
            Config = ConfigDataMgr.Instance.MailListConfigs.Value?[mail.templateId];
            if (Config == null) Debug.LogError($"There is no letter {mail.templateId}");
            Title = Filled(Config?.Title, mail.title);
            ContentDes = Filled(Config?.Text, mail.text);
            if (items is "" or None) items = Config?.ItemList ?? "";
        }
        itemList = items == None ? [] : CityUtil.GetItems(items).FindAll(item => item.configId > 0);
        // With nothing in it there is nothing to claim.
        if (!IsEnclosure) mail.isReward = RECEIVE_STATUS.STATUS_RECEIVE;
    }

    public Mail Mail { get; }

    /// <summary>The row of a letter whose words are the game's own.</summary>
    public MailListConfig? Config { get; }

    public string Title { get; }
    public string ContentDes { get; }
    public List<Item> itemList { get; }

    /// <summary>Seconds until the letter is taken away.</summary>
    public long Rest => long.TryParse(Mail.delTime, out long end) ? Math.Max(end - EngineUtil.GetServerTime(), 0) : 0;

    /// <summary>Chosen to be deleted.</summary>
    public bool IsChoose { get; set; }

    public bool IsEnclosure => itemList.Count > 0;
    public bool IsRead => Mail.isRead == READ_STATUS.STATUS_READ;

    /// <summary>Something in it still waits for the player.</summary>
    public bool IsWaiting => Mail.isReward == RECEIVE_STATUS.STATUS_UNRECEIVE;

    /// <summary>It was only there for what it brought.</summary>
    public bool GoesWhenClaimed => Config?.IsDestory == 1;

    private static string Filled(string? key, string with) =>
        key == null ? "" : Words.Of(key, [.. with.Split('-').Select(Markup.Literal)]);
}
