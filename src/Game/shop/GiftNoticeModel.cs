using System.Globalization;
using Common;
using Server;

namespace VelkGame;

/// <summary>A pack that the server offers for a while.</summary>
public sealed class GiftNoticeData(BuiltInGiftPushConfig config)
{
    public BuiltInGiftPushConfig config { get; } = config;

    public List<Item> itemList { get; } = CityUtil.GetItems(config.ItemList);

    /// <summary>When it began, on the server's clock; 0 for never.</summary>
    public int serverTime { get; set; }

    /// <summary>Seconds left.</summary>
    public int time => (int)Math.Max(serverTime + config.ShowTime - EngineUtil.GetServerTime(), 0);
}

/// <summary>The packs that are offered now. Their beginnings are kept, so that they go on after a restart.</summary>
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

    /// <summary>The offers that still run.</summary>
    public List<GiftNoticeData> useDataList => dataList.FindAll(notice => notice.time > 0);

    public GiftNoticeData? GetShowNotice() => dataList.Find(notice => notice.time > 0);

    public GiftNoticeData? GetGiftDataByKey(int key) => dataList.Find(notice => notice.config.PushID == key);

    /// <summary>Begins what the server offers now, also anew.</summary>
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
        // Any push counts, whatever its result says.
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
