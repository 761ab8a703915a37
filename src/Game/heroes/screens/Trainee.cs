namespace VelkGame;

/// <summary>A hero or draug that gains experience from items.</summary>
/// <param name="MaxLevel">The current maximum level.</param>
/// <param name="Exp">The current experience, counted from the start of level 1.</param>
/// <param name="Books">The items whose only purpose is to give experience.</param>
/// <param name="BooksName">The last part of the keys for texts about these items: "Books" or "Essences".</param>
/// <param name="GetItemExp">Returns the experience that an item gives.</param>
/// <param name="DescribeGains">Describes the gains from reaching a level.</param>
/// <param name="UseItems">
/// Sends the request to use items. The parameter contains how many of each item to use, by instance ID.
/// </param>
internal sealed record Trainee(
    ExpCurve Levels, int MaxLevel, int Exp, List<ItemListConfig> Books, string BooksName, Func<ItemListConfig, int> GetItemExp,
    Func<int, string> DescribeGains, Action<Dictionary<int, int>> UseItems)
{
    private static DevelopModel Model => PlayerContext.Instance.developModel;

    public int Level => Math.Min(Levels.GetLevelForExp(Exp), MaxLevel);

    public static Trainee CreateForHero(HeroDevelopData hero) => new(
        Levels: ConfigDataMgr.Instance.GetHeroExpCurve(hero.m_Rating, hero.m_Quality),
        MaxLevel: hero.m_TopLevel,
        Exp: hero.m_Exp,
        Books: GetExpBooks(EMPanelPropItemType.HeroExpItem),
        BooksName: "Books",
        GetItemExp: item => item.HeroExp,
        DescribeGains: level => DevelopTexts.DescribeLevelGains(hero, level),
        UseItems: items => Model.AddHeroExp(hero.m_Uid, items));

    public static Trainee CreateForDraug(HeroDraugData draug) => new(
        Levels: ConfigDataMgr.Instance.DraugLevels,
        MaxLevel: draug.m_TopLevel,
        Exp: draug.m_TotalExp,
        Books: GetExpBooks(EMPanelPropItemType.DraugExpItem),
        BooksName: "Essences",
        GetItemExp: item => item.DraugExp,
        DescribeGains: level => DevelopTexts.JoinGains([draug.GetBonusGain(draug.m_Level, level)]),
        UseItems: items => Model.AddDraugExp(draug.m_HeroUID, draug.m_DraugIndex, items));

    private static List<ItemListConfig> GetExpBooks(EMPanelPropItemType type) =>
        ConfigDataMgr.Instance.GetItemListByType((int)type);
}
