using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>The pools of the lucky draw, and the request to draw from them.</summary>
public sealed class LuckyModel
{
    /// <summary>Value of <see cref="Dynamic.configId"/> for banners of the lucky draw.</summary>
    private const int BannerKind = 1;

    /// <summary>The current pools, one of each type.</summary>
    public List<LuckyData> datas { get; private set; } = [];

    /// <summary>The pool that the player opened last.</summary>
    public LuckyData? currData { get; set; }

    /// <summary>
    /// Settings that the server can change at any time, such as the banners; null until the server has sent them.
    /// </summary>
    public List<Dynamic>? dynamicList { get; set; }

    /// <summary>Whether to keep the cards in the server's order, as the tutorial requires.</summary>
    public bool isGuide { get; set; }

    /// <summary>Whether draws skip the animations.</summary>
    public bool isSkip { get; set; }

    /// <summary>The banners above the pools.</summary>
    public List<DynamicLuckyDrawOutputConfig> lucktBanners
    {
        get
        {
            List<Dynamic> banners = GetDynamicList([BannerKind]) ?? [];
            IEnumerable<DynamicLuckyDrawOutputConfig?> configs =
                banners.Select(banner => ConfigDataMgr.Instance.DynamicLuckyDrawOutputConfigs.Value?[banner.configVal]);
            return [.. configs.OfType<DynamicLuckyDrawOutputConfig>()];
        }
    }

    public List<Dynamic>? GetDynamicList(List<int> kinds) => dynamicList?.FindAll(entry => kinds.Contains(entry.configId));

    public bool IsShowRed() => datas.Exists(pool => pool.GetFreeTimes() > 0);

    public void SetLuckyDrawInfo(GetLuckyDrawInfoReply reply)
    {
        // Only keep the first pool of each type. A draw only names the type, so players couldn't draw from the others.
        datas = [.. reply.luckyDraw.Select(CreatePool).OfType<LuckyData>().DistinctBy(pool => pool.type)];
        LuckyData? updatedPool = datas.Find(pool => pool.type == currData?.type);
        if (updatedPool != null) currData = updatedPool;
    }

    /// <summary>Returns the latest state of a pool, or the given one if the pool has been replaced.</summary>
    public LuckyData GetLatest(LuckyData pool) => datas.Find(other => other.configData == pool.configData) ?? pool;

    public void Draw(LuckyData pool, int draws, bool isFree, Action<List<LuckyTurnData>> onDrawn, Action<RESULT> onFailure)
    {
        var request = new Client.LuckyDraw
        {
            type = pool.type,
            num = draws,
            is_free = isFree ? LUCKY_DRAW_IS_FREE.FREE : LUCKY_DRAW_IS_FREE.TOLL,
        };
        NetworkManager.Instance.Send<LuckyDrawReply>(new ClientMessage { luckyDraw = request }, HandleReply, onFailure);

        void HandleReply(LuckyDrawReply reply)
        {
            if (reply.luckyDraw != null)
                UpdatePool(pool, reply.luckyDraw);
            else
                PlayerContext.Instance.GetLuckyDrawInfo();
            onDrawn(CreateCards(reply.itemList));
            EventManager.Brocast(EventNameConstant.EventOnRefreshLuckyRedPoint);
        }
    }

    /// <summary>Updates a pool after a draw. It keeps its table row if the server doesn't name a new one.</summary>
    private void UpdatePool(LuckyData oldPool, Common.LuckyDraw state)
    {
        LuckyData newPool = new(FindConfig(state) ?? oldPool.configData, state);
        datas = [.. datas.Select(pool => pool.type == oldPool.type ? newPool : pool)];
        if (currData?.type == oldPool.type)
            currData = newPool;
    }

    /// <summary>
    /// Creates the cards in random order. If they include a hero and also fragments of that hero, the fragments come last.
    /// </summary>
    private List<LuckyTurnData> CreateCards(List<LuckyItem> items)
    {
        List<LuckyTurnData> cards = [.. items.Select(CreateCard)];
        // The tutorial needs the cards in the server's order.
        if (isGuide) return cards;

        IEnumerable<LuckyTurnData> heroCards = cards.Where(card => card.type == EMLuckyItemType.Hero);
        HashSet<int> newHeroes = [.. heroCards.Select(card => card.heroDevelopData!.m_RoleID)];
        return [.. VelkUtil.RandomSort(cards).OrderBy(IsFragmentOfNewHero)];

        bool IsFragmentOfNewHero(LuckyTurnData card) =>
            card.type == EMLuckyItemType.Hero_Debris && newHeroes.Contains(card.heroDevelopData!.m_RoleID);
    }

    private static LuckyTurnData CreateCard(LuckyItem item) =>
        LuckyTurnData.Create(new Item { configId = item.configId, count = item.count }, item.isHero);

    private static LuckyData? CreatePool(Common.LuckyDraw state)
    {
        LuckyDrawConfig? config = FindConfig(state);
        if (config != null) return new(config, state);

        Debug.LogError($"抽卡数据错误:{state.type}");
        return null;
    }

    private static LuckyDrawConfig? FindConfig(Common.LuckyDraw state) =>
        ConfigDataMgr.Instance.LuckyDrawConfigs.Value?[state.type]?.GetValueOrDefault(state.sort);
}
