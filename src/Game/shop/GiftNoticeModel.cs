using System.Globalization;
using Common;
using Server;

namespace VelkGame;

/// <summary>A limited-time offer from the server.</summary>
public sealed class GiftNoticeData(BuiltInGiftPushConfig config)
{
    public BuiltInGiftPushConfig config { get; } = config;

    public List<Item> itemList { get; } = CityUtil.GetItems(config.ItemList);

    /// <summary>Start time on the server's clock; 0 if the offer has never started.</summary>
    public int serverTime { get; set; }

    /// <summary>Seconds until the offer expires; 0 if it has expired or has never started.</summary>
    public int time => (int)Math.Max(serverTime + config.ShowTime - EngineUtil.GetServerTime(), 0);
}

/// <summary>The current limited-time offers. Start times are saved, so that offers continue after a restart.</summary>
public sealed class GiftNoticeModel
{
    /// <summary>Priority of the announcement among the main screen's pop-ups.</summary>
    private const int Priority = 10;

    private bool isShowBtn;

    public GiftNoticeModel() => LoadStartTimes();

    public List<GiftNoticeData> dataList => field ??=
        [.. (ConfigDataMgr.Instance.BuiltInGiftPushConfigs.Value?.Values ?? []).Select(row => new GiftNoticeData(row))];

    /// <summary>Offers that have started and haven't expired yet.</summary>
    public List<GiftNoticeData> useDataList => dataList.FindAll(notice => notice.time > 0);

    public GiftNoticeData? GetShowNotice() => dataList.Find(notice => notice.time > 0);

    public GiftNoticeData? GetGiftDataByKey(int key) => dataList.Find(notice => notice.config.PushID == key);

    /// <summary>Starts all offers in the reply, or restarts them if they're already running.</summary>
    public void SetServerList(GetPushGiftReplay reply)
    {
        foreach (PushGiftList entry in reply.pushGiftList)
        {
            GiftNoticeData? offer = GetGiftDataByKey(entry.configId);
            if (offer != null) offer.serverTime = (int)EngineUtil.GetServerTime();
        }
        SaveStartTimes();

        if (GetShowNotice() != null) UIManager.Instance.AddMainPopupAction(OpenAnnouncement, Priority);
        EventRefreshBtn();

        // The offer may have expired before the main screen can show the pop-up.
        UITaskBase? OpenAnnouncement() =>
            GetShowNotice() == null ? null : UIManager.Instance.Open(ComDef.GiftNoticeTipsUITask, push: false);
    }

    internal void Register()
    {
        // Accept the offers even if the reply reports an error.
        MessagePublisher.Instance.Subscribe<GetPushGiftReplay>(SetServerList);
        App.Current.Every(seconds: 1, UpdateButton, PlayerContext.Instance.Session);
    }

    /// <summary>Loads the start times of the offers, which are saved with the offer IDs: "2:1766707200|5:1766710800|".</summary>
    private void LoadStartTimes()
    {
        string saved = App.Current.Store.GetString(PlayerPrefsKey.GiftNotice);
        foreach (string entry in saved.Split('|'))
        {
            string[] parts = entry.Split(':');
            if (parts.Length != 2) continue;
            if (!TryParse(parts[0], out int offerId) || !TryParse(parts[1], out int startTime)) continue;

            GiftNoticeData? offer = GetGiftDataByKey(offerId);
            if (offer != null) offer.serverTime = startTime;
        }

        static bool TryParse(string text, out int number) =>
            int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out number);
    }

    private void SaveStartTimes()
    {
        IEnumerable<string> entries = useDataList.Select(offer => $"{offer.config.PushID}:{offer.serverTime}|");
        App.Current.Store.SetString(PlayerPrefsKey.GiftNotice, string.Concat(entries));
    }

    /// <summary>
    /// Shows the offers button on the main screen when the first offer starts, and hides it when the last one expires.
    /// </summary>
    private void UpdateButton()
    {
        bool hasOffer = GetShowNotice() != null;
        if (isShowBtn != hasOffer) EventRefreshBtn();
    }

    private void EventRefreshBtn()
    {
        isShowBtn = GetShowNotice() != null;
        EventManager.Brocast(EventNameConstant.EventOnRefreshGiftNotice);
    }
}
