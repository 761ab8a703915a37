namespace VelkGame;

/// <summary>A place where the player can get an item, as shown in "Get More".</summary>
public sealed record ItemSource(string Name, string Describe, string Picture)
{
    /// <summary>Whether it's unlocked.</summary>
    public bool IsOpen { get; init; } = true;

    /// <summary>Number of attempts left today; empty if there's no limit.</summary>
    public string AttemptsLeft { get; init; } = "";
}

/// <summary>
/// Describes where players can get items. The table of items contains links to these places. Features register the types that
/// depend on their own state.
/// </summary>
public sealed class ItemSources : Singleton<ItemSources>
{
    private static readonly string[] shops =
        [Texts.SoldForCoinsAndDiamonds, Texts.SoldForArenaCoins, Texts.SoldForAllianceCoins, Texts.SoldToVipPlayers];

    private readonly Dictionary<JumpType, (Func<IntIntInt, ItemSource?> Describe, Action<IntIntInt>? Ask)> _types = [];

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
    /// Requests the data that the description needs. <see cref="ComDef.EMPveEventType.DungeonNodeReply"/> is raised when it has
    /// arrived.
    /// </param>
    public void Register(JumpType type, Func<IntIntInt, ItemSource?> describe, Action<IntIntInt>? load = null) =>
        _types[type] = (describe, load);

    public ItemSource? Describe(IntIntInt way) => _types.GetValueOrDefault((JumpType)way.m_Key1).Describe?.Invoke(way);

    public void Load(IntIntInt way) => _types.GetValueOrDefault((JumpType)way.m_Key1).Ask?.Invoke(way);
}
