using Common;

namespace VelkGame;

/// <summary>Texts, colors and lists that the hero and soldier screens share.</summary>
internal static class DevelopTexts
{
    public const string NotEnoughColor = "E84955";
    public const string NormalColor = "FFFFFF";
    public const string MissingColor = "748796";
    public const string MaxedColor = "E7C13F";
    public const string GrayColor = "71787D";
    public const string ActiveBondColor = "D2DFF1";
    public const string GainColor = "18E558";

    private const double SecondsPerGain = 0.5;

    /// <summary>The label in front of the level of a hero, soldier or draug, such as "Level ".</summary>
    public static string LevelLabel => Localize(Texts.Level) + " ";

    public static string GetQualityName(int quality) => Localize("Quality_" + quality);

    /// <summary>Describes how to unlock a draug slot: with a higher hero quality, or with diamonds.</summary>
    public static string DescribeUnlockRequirement(HeroDraugData slot)
    {
        return slot.m_UnlockType == HeroDraugData.UnlockedByQuality
            ? GetQualityName(slot.m_UnlockValue) + " " + Localize(Texts.QualityNeeded)
            : Localize(Texts.DraugForDiamonds, slot.m_UnlockValue);
    }

    /// <summary>Returns what a hero says on a certain occasion, or an empty string if the hero says nothing.</summary>
    /// <param name="occasion">
    /// "Cry" for a battle cry, "Drawn" when the player gets the hero, "Star" when the hero gets a star.
    /// </param>
    public static string GetVoiceLine(HeroDevelopData hero, string occasion)
    {
        string key = $"{hero.m_RoleID:D9}Hero{occasion}";
        return LocalizationManager.Instance.HasKey(key) ? Localize(key) : "";
    }

    /// <summary>Returns a label with the numbers of the teams that a hero or soldier is in.</summary>
    public static string FormatTeamNumbers(IEnumerable<int> teams) => Localize(Texts.Team) + string.Join(' ', teams);

    public static string GetAttributeName(FightPropertyType type) => ConfigDataMgr.Instance.GetDevelopPropNameByType((int)type);

    /// <summary>
    /// Formats the owned and the needed amount, such as "3/10". If the player doesn't own enough, the first number is red.
    /// </summary>
    public static string FormatOwnedAndNeeded(long owned, long needed)
    {
        string color = owned < needed ? NotEnoughColor : NormalColor;
        return ColorUtil.AddColorF(CityUtil.GetFixedResourcesNum(owned), color) + "/" + needed;
    }

    /// <summary>Formats a price. If the player can't afford it, the price is red.</summary>
    public static string FormatPrice(long price, CURRENCY_TYPE currency = CURRENCY_TYPE.CURRENCY_TYPE_MONEY) =>
        FormatPrice(price, PlayerContext.Instance.GetCurrencyNumById(currency));

    public static string FormatPrice(long price, long owned) =>
        ColorUtil.AddColorF(CityUtil.GetFixedResourcesNum(price), owned < price ? NotEnoughColor : NormalColor);

    /// <summary>Shows the cost of a soldier's next star.</summary>
    public static void ShowStarCost(SoldierDevelopData soldier, Loader icon, Text price)
    {
        if (CityUtil.GetIntInt(soldier.StarUpConsume) is [var cost, ..])
        {
            icon.Url = PathUtil.GetIconURLById(cost.m_Key);
            price.Text = FormatPrice(cost.m_Value, (CURRENCY_TYPE)cost.m_Key);
        }
        else
        {
            price.Text = Localize(Texts.Left);
        }
    }

    /// <summary>Shows how close a hero is to the level that a promotion requires, such as "3/10".</summary>
    public static string DescribeLevelProgress(HeroDevelopData hero) =>
        Localize(Texts.HeroLevel, FormatOwnedAndNeeded(hero.m_Level, hero.m_TopLevel));

    /// <summary>Returns a bond's name, with its level as a Roman numeral.</summary>
    public static string GetBondName(HeroRelationData bond) =>
        bond.m_CurrLevel < 1 ? bond.m_Name : $"{bond.m_Name} {(EMNumberShow)bond.m_CurrLevel}";

    /// <summary>Returns a bond's name with its level, in gray if the bond isn't active.</summary>
    public static string FormatBondName(HeroRelationData bond)
    {
        bool isActive = bond.m_CurrLevel > 0;
        return ColorUtil.AddColorF(GetBondName(bond), isActive ? ActiveBondColor : GrayColor);
    }

    /// <summary>
    /// Returns the names of the heroes that a bond connects, and highlights those that the player has. The text ends with a
    /// colon, so that the bond's bonus can follow.
    /// </summary>
    public static string FormatBondHeroNames(HeroRelationData bond)
    {
        IEnumerable<string> names = CityUtil.GetInt(bond.m_Config?.Value).Select(roleId =>
        {
            bool isOwned = PlayerContext.Instance.m_DevelopData.HasHero(roleId);
            return ColorUtil.AddColorF(ConfigDataMgr.Instance.GetItemNameByID(roleId), isOwned ? GainColor : MissingColor);
        });
        return Localize(Texts.TogetherWith) + " " + string.Join(", ", names) + ": ";
    }

    /// <summary>Returns the bonus of a bond as a percentage.</summary>
    public static string FormatBondBonus(IntIntFloat bonus)
    {
        bool isFraction = bonus.m_Key2 != 0;
        float percentage = isFraction ? bonus.m_Value * 100 : bonus.m_Value / 100;
        return $"+{(int)percentage}%";
    }

    /// <summary>Shows the gains one after another, as text that floats up.</summary>
    public static void ShowFloatingGains(UI_FloatText target, IEnumerable<StringString> gains)
    {
        List<string> texts = [.. gains.Select(gain => ColorUtil.AddColorF($"{gain.m_Key} {gain.m_Value}", GainColor))];
        FloatTextUtil.ShowFloatText(target, texts, (float)SecondsPerGain);
    }

    /// <summary>
    /// Describes how much the attributes improve over the given number of levels. If that number is 0, describes the next level
    /// instead.
    /// </summary>
    public static string DescribeLevelGains(string? perLevel, int levels)
    {
        if (levels <= 0) return Localize(Texts.LevelUpNext, DescribeLevelGains(perLevel, 1));
        return JoinGains(DevelopDataMgr.DescribeGains(CityUtil.GetIntIntFloat(perLevel), levels));
    }

    /// <summary>
    /// Describes what a hero gains by reaching the given level. If the hero has already reached it, describes the next level
    /// instead.
    /// </summary>
    public static string DescribeLevelGains(HeroDevelopData hero, int level)
    {
        if (level <= hero.m_Level) return Localize(Texts.LevelUpNext, DescribeLevelGains(hero, hero.m_Level + 1));
        return JoinGains(DevelopDataMgr.DescribeGains(hero.GetLevelGains(level)));
    }

    /// <summary>Joins gains into a single text. Lines can only break between two gains.</summary>
    public static string JoinGains(IEnumerable<StringString> gains) =>
        string.Join("   ", gains.Select(gain => $"{gain.m_Key} {gain.m_Value}".Replace(' ', '\u00A0')));

    /// <summary>Lists the bonuses that a soldier gives to its hero.</summary>
    /// <param name="fillRow">Fills a row with the attribute's picture and the text of the bonus.</param>
    public static void ShowBonuses<TRow>(
        this List list, SoldierDevelopData soldier, Action<TRow, string, string> fillRow) where TRow : Node
    {
        List<(string Picture, string Text)> bonuses = [];
        foreach (FightPropertyType type in soldier.m_PropDic.Types)
        {
            AddBonus(type, soldier.GetShowValue(type, needNoDecimal: true));
            AddBonus(type, soldier.GetShowRate(type, needNoDecimal: true));
        }

        list.SetRowRenderer<TRow>((index, row) => fillRow(row, bonuses[index].Picture, bonuses[index].Text));
        list.ItemCount = bonuses.Count;

        void AddBonus(FightPropertyType type, StringString? bonus)
        {
            if (bonus == null) return;

            bool isAmount = bonus.m_Key == SoldierDevelopData.AmountKey;
            string picture = PathUtil.GetPropPathById((int)type, isAmount);
            if (picture != "") bonuses.Add((picture, "+" + bonus.m_Value));
        }
    }

    /// <summary>
    /// Lists required items with their amounts. If an item is required more than once, the amounts are added up.
    /// </summary>
    public static void ShowRequiredItems(this List list, List<IntInt> required, Action<IntInt>? onTap)
    {
        IntInt[] items =
        [
            .. from item in required
               group item.m_Value by item.m_Key into amounts
               select new IntInt(amounts.Key, amounts.Sum()),
        ];
        list.SetRowRenderer<UI_ItemCell>((index, cell) =>
        {
            cell.Refresh(items[index].m_Key, items[index].m_Value, showCount: true, showName: true);
            cell.m_IsShowTips = onTap == null;
            cell.m_BtnBG.Clicked.Set(() => onTap?.Invoke(items[index]));
        });
        list.ItemCount = items.Length;
    }
}
