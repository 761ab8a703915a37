namespace VelkGame;

/// <summary>Somebody who learns from items: his levels, where he stands, what an item teaches him, and how he gets it.</summary>
/// <param name="Top">The highest level for now.</param>
/// <param name="Exp">Counted from level 1.</param>
/// <param name="Books">The items that are made for this.</param>
/// <param name="BooksName">What the texts call them: "Books" or "Essences".</param>
/// <param name="Brings">What he gains up to a level.</param>
/// <param name="Feed">Sends counts by instance id.</param>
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
