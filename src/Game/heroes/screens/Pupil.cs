namespace VelkGame;

/// <summary>A hero or draug that gains experience from items.</summary>
/// <param name="Top">The current maximum level.</param>
/// <param name="Exp">The current experience, counted from the start of level 1.</param>
/// <param name="Books">The items that are made for this purpose.</param>
/// <param name="BooksName">What the texts call these items: "Books" or "Essences".</param>
/// <param name="Worth">Returns the experience that an item gives.</param>
/// <param name="Brings">Describes the gains from reaching a level.</param>
/// <param name="Feed">Uses items up. Gets their counts by instance ID.</param>
internal sealed record Pupil(
    ExpCurve Levels, int Top, int Exp, List<ItemListConfig> Books, string BooksName, Func<ItemListConfig, int> Worth,
    Func<int, string> Brings, Action<Dictionary<int, int>> Feed)
{
    private static DevelopModel Model => PlayerContext.Instance.developModel;

    public int Level => Math.Min(Levels.LevelAt(Exp), Top);

    public static Pupil Of(HeroDevelopData hero) => new(
        ConfigDataMgr.Instance.GetHeroLevels(hero.m_Rating, hero.m_Quality), hero.m_TopLevel, hero.m_Exp,
        BooksFor(EMPanelPropItemType.HeroExpItem), "Books", item => item.HeroExp,
        level => DevelopTexts.LevelsBring(hero, level),
        items => Model.AddHeroExp(hero.m_Uid, items));

    public static Pupil Of(HeroDraugData draug) => new(
        ConfigDataMgr.Instance.DraugLevels, draug.m_TopLevel, draug.m_TotalExp,
        BooksFor(EMPanelPropItemType.DraugExpItem), "Essences", item => item.DraugExp,
        level => DevelopTexts.List([draug.GetGain(draug.m_Level, level)]),
        items => Model.AddDraugExp(draug.m_HeroUID, draug.m_DraugIndex, items));

    private static List<ItemListConfig> BooksFor(EMPanelPropItemType whom) => ConfigDataMgr.Instance.GetItemListByType((int)whom);
}
