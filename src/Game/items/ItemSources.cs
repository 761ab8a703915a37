namespace VelkGame;

/// <summary>What a row tells about a way to get an item.</summary>
public sealed record ItemSource(string Name, string Describe, string Picture)
{
    /// <summary>Off while the way can't be taken yet.</summary>
    public bool IsOpen { get; init; } = true;

    /// <summary>The attempts that are left today; empty where they aren't counted.</summary>
    public string AttemptsLeft { get; init; } = "";
}

/// <summary>
/// The kinds of ways that items name in their table: kind, key and value, which are a jump text too. Features register the kinds
/// that depend on their state.
/// </summary>
public sealed class ItemSources : Singleton<ItemSources>
{
    private static readonly string[] shops =
        [Texts.SoldForCoinsAndDiamonds, Texts.SoldForArenaCoins, Texts.SoldForAllianceCoins, Texts.SoldToVipPlayers];

    private readonly Dictionary<JumpType, (Func<IntIntInt, ItemSource?> Describe, Action<IntIntInt>? Ask)> _kinds = [];

    public ItemSources()
    {
        Register(JumpType.Campaign, _ => new ItemSource(Texts.Campaign, Texts.WonInBattles, "CampaignChannel"));
        Register(JumpType.Shop, way => new ItemSource(Texts.Shop, shops.ElementAtOrDefault(way.m_Key2) ?? "", "ShopChannel"));
        Register(JumpType.LuckyDraw, _ => new ItemSource(Texts.LuckyDraw, Texts.TryYourLuck, "SummonChannel"));
        Register(JumpType.Building, way =>
        {
            var type = (EMBuildingType)way.m_Key2;
            ConfigDataMgr config = ConfigDataMgr.Instance;
            return new ItemSource(
                config.GetBuildingNameByID(way.m_Key2) ?? "",
                CityRules.IsCamp(type) ? Texts.TrainItHere
                    : type == EMBuildingType.Market ? Texts.Exchange : Texts.CityCollectHere,
                type switch
                {
                    EMBuildingType.HeroTrainingCamp => "HeroCampChannel",
                    EMBuildingType.SoldierTrainingCamp => "SoldierCampChannel",
                    _ => config.GetBuildingPrefabNameByID(way.m_Key2) ?? "",
                });
        });
    }

    /// <param name="load">
    /// Asks the server for what the row shows; <see cref="ComDef.EMPveEventType.DungeonNodeReply"/> tells the rows of the answer.
    /// </param>
    public void Register(JumpType kind, Func<IntIntInt, ItemSource?> describe, Action<IntIntInt>? load = null) =>
        _kinds[kind] = (describe, load);

    public ItemSource? Describe(IntIntInt way) => _kinds.GetValueOrDefault((JumpType)way.m_Key1).Describe?.Invoke(way);

    public void Load(IntIntInt way) => _kinds.GetValueOrDefault((JumpType)way.m_Key1).Ask?.Invoke(way);
}
