using Common;

namespace VelkGame;

/// <summary>Texts that the pages of heroes and soldiers share.</summary>
internal static class DevelopTexts
{
    public const string
        LackingColor = "E84955", EnoughColor = "FFFFFF", MissingColor = "748796",
        MaxedColor = "E7C13F", GrayColor = "71787D", GainColor = "18E558";

    private const double GainSeconds = 0.5;

    /// <summary>What stands before the level of a hero or a soldier.</summary>
    public static string LevelTitle => Localize(Texts.Level) + " ";

    public static string Quality(int quality) => Localize("Quality_" + quality);

    /// <summary>What opens a draug's slot: a quality of the hero, or diamonds.</summary>
    public static string OpensWith(HeroDraugData slot) => slot.m_UnlockType == HeroDraugData.UnlockedByQuality
        ? Quality(slot.m_UnlockValue) + " " + Localize(Texts.QualityNeeded)
        : Localize(Texts.DraugForDiamonds, slot.m_UnlockValue);

    /// <summary>What a hero says.</summary>
    /// <param name="occasion">"Cry" in battle, "Drawn" when he comes to the player, "Star" when he gets one.</param>
    public static string Voice(HeroDevelopData hero, string occasion)
    {
        string key = $"{hero.m_RoleID:D9}Hero{occasion}";
        return LocalizationManager.Instance.HasKey(key) ? Localize(key) : "";
    }

    /// <summary>The teams that somebody stands in.</summary>
    public static string Teams(IEnumerable<int> teams) => Localize(Texts.Team) + string.Join(' ', teams);

    public static string Attribute(FightPropertyType type) => ConfigDataMgr.Instance.GetDevelopPropNameByType((int)type);

    /// <summary>How much there is of what is needed; red while it is too little.</summary>
    public static string Have(long held, long needed) =>
        ColorUtil.AddColorF(CityUtil.GetFixedResourcesNum(held), held < needed ? LackingColor : EnoughColor) + "/" + needed;

    /// <summary>A price; red while the player can't pay it.</summary>
    public static string Price(long price, CURRENCY_TYPE currency = CURRENCY_TYPE.CURRENCY_TYPE_MONEY) =>
        Price(price, PlayerContext.Instance.GetCurrencyNumById(currency));

    public static string Price(long price, long held) =>
        ColorUtil.AddColorF(CityUtil.GetFixedResourcesNum(price), held < price ? LackingColor : EnoughColor);

    /// <summary>Shows what a soldier's next star costs.</summary>
    public static void ShowStarPrice(SoldierDevelopData soldier, Loader icon, Text price)
    {
        if (CityUtil.GetIntInt(soldier.StarUpConsume) is not [var cost, ..]) price.Text = Localize(Texts.Left);
        else (icon.Url, price.Text) = (PathUtil.GetIconURLById(cost.m_Key), Price(cost.m_Value, (CURRENCY_TYPE)cost.m_Key));
    }

    /// <summary>The level of a hero and the one that the next quality asks for.</summary>
    public static string LevelForQuality(HeroDevelopData hero) => Localize(Texts.HeroLevel, Have(hero.m_Level, hero.m_TopLevel));

    /// <summary>The name of a bond with its level, in Roman numbers.</summary>
    public static string Bond(HeroRelationData bond) =>
        bond.m_CurrLevel < 1 ? bond.m_Name : $"{bond.m_Name} {(EMNumberShow)bond.m_CurrLevel}";

    /// <summary>The heroes that a bond joins, before what it gives; those that the player has stand out.</summary>
    public static string BondFriends(HeroRelationData bond) => Localize(Texts.TogetherWith) + " " + string.Join(
        ", ", CityUtil.GetInt(bond.m_Config?.Value).Select(id => ColorUtil.AddColorF(
            ConfigDataMgr.Instance.GetItemNameByID(id),
            PlayerContext.Instance.m_DevelopData.HasHero(id) ? GainColor : MissingColor))) + ": ";

    /// <summary>What a bond gives at a level, in per cent.</summary>
    public static string BondBonus(IntIntFloat bonus) =>
        "+" + (int)(bonus.m_Key2 == 0 ? bonus.m_Value / 100 : bonus.m_Value * 100) + "%";

    /// <summary>Lets what somebody gained rise over him, one line after the other.</summary>
    public static void Float(UI_FloatText over, IEnumerable<StringString> gains) => FloatTextUtil.ShowFloatText(
        over, [.. gains.Select(gain => ColorUtil.AddColorF($"{gain.m_Key} {gain.m_Value}", GainColor))], (float)GainSeconds);

    /// <summary>What the chosen levels add to attributes; before any is chosen, what the next one would.</summary>
    public static string LevelsBring(string? perLevel, int levels) => levels > 0
        ? List(DevelopDataMgr.GetGainTexts(CityUtil.GetIntIntFloat(perLevel), levels))
        : Localize(Texts.LevelUpNext, LevelsBring(perLevel, 1));

    /// <summary>What a hero gains up to a level; at his own, what the next one would bring.</summary>
    public static string LevelsBring(HeroDevelopData hero, int level) => level > hero.m_Level
        ? List(DevelopDataMgr.GetGainTexts(hero.LevelGains(level)))
        : Localize(Texts.LevelUpNext, LevelsBring(hero, hero.m_Level + 1));

    /// <summary>Tells what somebody would gain. A line ends between two attributes, never within one.</summary>
    public static string List(IEnumerable<StringString> gains) =>
        string.Join("   ", gains.Select(gain => $"{gain.m_Key} {gain.m_Value}".Replace(' ', '\u00A0')));

    /// <summary>Lists what a soldier adds to his hero.</summary>
    /// <param name="fill">Gets the row, the attribute's picture and the text of the bonus.</param>
    public static void ShowBonuses<TRow>(
        this List list, SoldierDevelopData soldier, Action<TRow, string, string> fill) where TRow : Node
    {
        List<(string Picture, string Text)> bonuses =
        [
            .. from type in soldier.m_PropDic.Types
               from text in new[] { soldier.GetShowValue(type, true), soldier.GetShowRate(type, true) }
               where text != null
               let picture = PathUtil.GetPropPathById((int)type, text.m_Key == "0")
               where picture != ""
               select (picture, "+" + text.m_Value),
        ];
        list.SetRowRenderer<TRow>((index, row) => fill(row, bonuses[index].Picture, bonuses[index].Text));
        list.ItemCount = bonuses.Count;
    }

    /// <summary>Lists items with the numbers that are needed of each, every one once.</summary>
    public static void ShowNeeds(this List list, List<IntInt> needs, Action<IntInt>? click)
    {
        IntInt[] items = [.. needs.GroupBy(need => need.m_Key, (id, parts) => new IntInt(id, parts.Sum(part => part.m_Value)))];
        list.SetRowRenderer<UI_ItemCell>((index, cell) =>
        {
            cell.Refresh(items[index].m_Key, items[index].m_Value, showCount: true, showName: true);
            cell.m_IsShowTips = click == null;
            cell.m_BtnBG.Clicked.Set(() => click?.Invoke(items[index]));
        });
        list.ItemCount = items.Length;
    }
}
