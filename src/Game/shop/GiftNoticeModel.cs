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

    /// <summary>Seconds left.</summary>
    public int time => (int)Math.Max(serverTime + config.ShowTime - EngineUtil.GetServerTime(), 0);
}

/// <summary>The current limited-time offers. Start times are saved, so that offers continue after a restart.</summary>
public sealed class GiftNoticeModel
{
    private const int Priority = 10;

    private bool isShowBtn;

    public GiftNoticeModel()
    {
        string known = App.Current.Store.GetString(PlayerPrefsKey.GiftNotice);
        foreach (string[] entry in known.Split('|').Select(entry => entry.Split(':')))
        {
            if (entry is [var id, var start] && int.TryParse(id, NumberStyles.Integer, CultureInfo.InvariantCulture, out int push)
                && int.TryParse(start, NumberStyles.Integer, CultureInfo.InvariantCulture, out int time)
                && GetGiftDataByKey(push) is { } notice)
                notice.serverTime = time;
        }
    }

    public List<GiftNoticeData> dataList => field ??=
        [.. (ConfigDataMgr.Instance.BuiltInGiftPushConfigs.Value?.Values ?? []).Select(row => new GiftNoticeData(row))];

    /// <summary>Offers that haven't expired.</summary>
    public List<GiftNoticeData> useDataList => dataList.FindAll(notice => notice.time > 0);

    public GiftNoticeData? GetShowNotice() => dataList.Find(notice => notice.time > 0);

    public GiftNoticeData? GetGiftDataByKey(int key) => dataList.Find(notice => notice.config.PushID == key);

    /// <summary>Starts all offers in the reply, or restarts them if they're already running.</summary>
    public void SetServerList(GetPushGiftReplay reply)
    {
        foreach (PushGiftList entry in reply.pushGiftList)
            if (GetGiftDataByKey(entry.configId) is { } notice) notice.serverTime = (int)EngineUtil.GetServerTime();
        string running = string.Concat(useDataList.Select(notice => $"{notice.config.PushID}:{notice.serverTime}|"));
        App.Current.Store.SetString(PlayerPrefsKey.GiftNotice, running);
        if (GetShowNotice() != null)
            UIManager.Instance.AddMainPopupAction(
                () => GetShowNotice() == null ? null : UIManager.Instance.Open(ComDef.GiftNoticeTipsUITask, push: false),
                Priority);
        EventRefreshBtn();
    }

    internal void Register()
    {
        // Accept the offers even if the reply reports an error.
        MessagePublisher.Instance.Subscribe<GetPushGiftReplay>(SetServerList);
        App.Current.Every(1, () =>
        {
            if (isShowBtn != (GetShowNotice() != null)) EventRefreshBtn();
        }, PlayerContext.Instance.Session);
    }

    private void EventRefreshBtn()
    {
        isShowBtn = GetShowNotice() != null;
        EventManager.Brocast(EventNameConstant.EventOnRefreshGiftNotice);
    }
}
