using Common;

namespace VelkGame;

/// <summary>Mail with its title, text and items, ready for display.</summary>
public sealed class MailData
{
    private const string NoItems = "0";

    public MailData(Mail mail)
    {
        Mail = mail;
        string items = mail.itemList.Trim();
        if (mail.mailClass == MAIL_CLASS.MAIL_CUSTOM)
        {
            Title = Markup.Escape(mail.title);
            ContentDes = Markup.Escape(mail.text);
        }
        else
        {
            Config = ConfigDataMgr.Instance.MailListConfigs.Value?[mail.templateId];
            if (Config == null)
                Debug.LogError($"There is no letter {mail.templateId}");
            Title = FormatText(Config?.Title, mail.title);
            ContentDes = FormatText(Config?.Text, mail.text);

            bool hasOwnItems = items is not ("" or NoItems);
            if (!hasOwnItems)
                items = Config?.ItemList ?? "";
        }

        itemList = items == NoItems ? [] : CityUtil.GetItems(items).FindAll(item => item.configId > 0);

        // Mail without items counts as claimed.
        if (!IsEnclosure)
            mail.isReward = RECEIVE_STATUS.STATUS_RECEIVE;
    }

    public Mail Mail { get; }

    /// <summary>The mail's template; null if the mail has custom text.</summary>
    public MailListConfig? Config { get; }

    public string Title { get; }
    public string ContentDes { get; }
    public List<Item> itemList { get; }

    /// <summary>Seconds until the mail expires; 0 if it never does.</summary>
    public long SecondsLeft => ExpiryTime is { } time ? Math.Max(time - EngineUtil.GetServerTime(), 0) : 0;

    public bool CanExpire => ExpiryTime != null;
    public bool IsExpired => ExpiryTime <= EngineUtil.GetServerTime();

    /// <summary>Server time at which the mail expires; null if it never does.</summary>
    private long? ExpiryTime => long.TryParse(Mail.delTime, out long time) && time > 0 ? time : null;

    /// <summary>Whether the mail is selected for deletion.</summary>
    public bool IsChoose { get; set; }

    public bool IsEnclosure => itemList.Count > 0;
    public bool IsRead => Mail.isRead == READ_STATUS.STATUS_READ;

    /// <summary>Whether the mail has unclaimed items.</summary>
    public bool HasUnclaimedRewards => Mail.isReward == RECEIVE_STATUS.STATUS_UNRECEIVE;

    /// <summary>Whether the mail is deleted once its items are claimed.</summary>
    public bool IsDeletedWhenClaimed => Config?.IsDestory == 1;

    private static string FormatText(string? key, string arguments)
    {
        if (key == null) return "";

        string[] values = [.. arguments.Split('-').Select(Markup.Escape)];
        return Localize(key, values);
    }
}
