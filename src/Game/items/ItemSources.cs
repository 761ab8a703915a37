namespace VelkGame;

/// <summary>A place where the player can get an item, as shown in "Get More".</summary>
public sealed record ItemSource(string Name, string Describe, string Picture)
{
    /// <summary>Whether the place is unlocked.</summary>
    public bool IsOpen { get; init; } = true;

    /// <summary>Number of attempts left today; empty if there's no limit.</summary>
    public string AttemptsLeft { get; init; } = "";
}

/// <summary>
/// Describes the places where players can get items. The table of items contains links to these places. Other features can
/// register further types of links.
/// </summary>
public sealed class ItemSources : Singleton<ItemSources>
{
    private static readonly string[] shops =
        [Texts.SoldForDiamondsAndResources, Texts.SoldForArenaCoins, Texts.SoldForAllianceCoins, Texts.SoldToVipPlayers];

    private readonly Dictionary<JumpType, (Func<IntIntInt, ItemSource?> Describe, Action<IntIntInt>? Load)> _linkTypes = [];

    public ItemSources()
    {
        Register(JumpType.Campaign, _ => new ItemSource(Texts.Campaign, Texts.WonInBattles, "CampaignChannel"));
        Register(JumpType.Shop, link => new ItemSource(Texts.Shop, shops.ElementAtOrDefault(link.m_Key2) ?? "", "ShopChannel"));
        Register(JumpType.LuckyDraw, _ => new ItemSource(Texts.LuckyDraw, Texts.TryYourLuck, "SummonChannel"));
        Register(JumpType.Building, link => DescribeBuilding(link.m_Key2));
    }

    /// <summary>Adds a type of link to places where players can get items.</summary>
    /// <param name="describe">Returns the name, description and picture of the place that a link leads to.</param>
    /// <param name="load">
    /// Requests data for the description from the server, such as the number of attempts left. Null if none is needed.
    /// </param>
    public void Register(JumpType type, Func<IntIntInt, ItemSource?> describe, Action<IntIntInt>? load = null) =>
        _linkTypes[type] = (describe, load);

    public ItemSource? Describe(IntIntInt link) => _linkTypes.GetValueOrDefault((JumpType)link.m_Key1).Describe?.Invoke(link);

    /// <summary>Asks the server for data if the description of a place needs any.</summary>
    public void Load(IntIntInt link) => _linkTypes.GetValueOrDefault((JumpType)link.m_Key1).Load?.Invoke(link);

    private static ItemSource DescribeBuilding(int id)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        var type = (EMBuildingType)id;

        string description = Texts.CityCollectHere;
        if (CityRules.IsCamp(type))
            description = Texts.TrainItHere;
        else if (type == EMBuildingType.Market)
            description = Texts.Exchange;

        string picture = type switch
        {
            EMBuildingType.HeroTrainingCamp => "HeroCampChannel",
            EMBuildingType.SoldierTrainingCamp => "SoldierCampChannel",
            _ => config.GetBuildingPrefabNameByID(id) ?? "",
        };
        return new ItemSource(config.GetBuildingNameByID(id) ?? "", description, picture);
    }
}
