/*
 * Decides which screen a click leads to and passes it its data as name-value pairs. Many methods
 * go straight to UIManager through the private helpers Open and OpenFullScreen, which differ only
 * in the push flag. Others first look up the hero or soldier by ID, where an unknown ID ends the
 * call without a message, or show a tip if a level or quality rules the action out. CheckCanPay
 * also guards actions elsewhere in the class, such as HeroSkillLevelUp.
 */
using Common;

namespace VelkGame;

// Opens the screens for improving heroes and soldiers.
public sealed partial class DevelopModel
{
    public void OnClickHeroAddExp(int heroUid)
    {
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;
        if (hero.AtTopLevel) TipsUtil.OpenTips(Texts.TopLevelReached);
        else Open(ComDef.HeroLvUpUITask, ("LvUp", heroUid));
    }

    /// <summary>Opens the screen for the quick level-up of a hero.</summary>
    /// <param name="items">The items that the player can use.</param>
    public void OnClickHeroExpFastUse(int heroUid, object items) =>
        Open(ComDef.FastLvUpUITask, ("Hero", heroUid), ("ItemList", items));

    /// <summary>
    /// The value under "Draug" is the hero's ID. Only together with the index does it identify the
    /// draug, as in AddDraugExp.
    /// </summary>
    public void OnClickDraugExpFastUse(int heroUid, int index, object items) =>
        Open(ComDef.FastLvUpUITask, ("Draug", heroUid), ("Index", index), ("ItemList", items));

    public void OnClickSoldierAddExp(int soldierUid)
    {
        if (!Owned.GetSoldier(soldierUid, out SoldierDevelopData? soldier)) return;
        if (soldier.AtTopLevel) TipsUtil.OpenTips(Texts.SoldierAtTopLevel);
        else Open(ComDef.SoldierLvUpUITask, ("LvUp", soldierUid));
    }

    public void OnClickSoldierExpFastUse(int soldierUid) => Open(ComDef.SoldierFastLvUpUITask, ("LvUp", soldierUid));

    public void OnClickSoldierStarUp(int soldierUid) => Open(ComDef.SoldierStarUpUITask, ("StarUp", soldierUid));

    public void OnClickSoldierGet(int soldierUid)
    {
        // The soldier's configuration ID doubles as the item ID here, and the amount needed is the
        // number of same soldiers for the next star.
        if (Owned.GetSoldier(soldierUid, out SoldierDevelopData? soldier))
            OpenGetItem(soldier.m_SoldierID, soldier.StarUpSameSoldierNeeds);
    }

    /// <summary>Opens the equipment screen if a hero isn't ready for a promotion.</summary>
    /// <returns>Whether the screen was opened.</returns>
    public bool GetFastQualityUp(HeroDevelopData hero)
    {
        // Both conditions must hold, so a hero at the top level with one empty slot still gets the
        // screen. The quality limit isn't checked here, so false alone doesn't prove that a
        // promotion is possible.
        if (hero.AtTopLevel && hero.m_AllEquiped) return false;

        bool canCraftEquipment = Owned.GetHeroEquipmentAllHas(hero, out _);
        // The screen learns the result from the parameter's name; the value is the hero either
        // way.
        string heroParam = canCraftEquipment ? "Fast" : "NoFast";
        Open(ComDef.DevelopEquipmentUITask, (heroParam, hero));
        return true;
    }

    public void OpenHasHeroInfo(int heroUid)
    {
        if (Owned.GetHero(heroUid, out _)) OpenFullScreen(ComDef.HeroInfoUITask, ("HasHero", heroUid));
    }

    /// <summary>
    /// Takes the data itself instead of an ID, because Owned.GetHero can't find a hero that the
    /// player doesn't have.
    /// </summary>
    public void OpenNoHeroInfo(NotOwnedHeroData hero)
    {
        OpenFullScreen(ComDef.HeroInfoUITask, ("NoHero", hero));
        Open(ComDef.HeroDescUITask, ("NoHero", hero));
    }

    public void OpenHasSoldierInfo(int soldierUid) => OpenFullScreen(ComDef.SoldierInfoUITask, ("HasSoldier", soldierUid));

    public void OpenHeroDesc(int heroUid) => Open(ComDef.HeroDescUITask, ("HasHero", heroUid));

    public void OpenHeroRelation(int heroUid) => Open(ComDef.RelationUITask, ("Relation", heroUid));

    public void OpenExchangeFragmentPanel(int heroUid) => Open(ComDef.FragmentExchangeUITask, ("Exchange", heroUid));

    public void OpenSkillDesc(HeroSkillData skill) => Open(ComDef.SkillInfoUITask, ("Skill", skill));

    public void OpenDraugDesc(HeroDraugData draug) => Open(ComDef.DraugInfoUITask, ("Draug", draug));

    public void OpenDraugAddExp(HeroDraugData draug) => Open(ComDef.DraugLvUpUITask, ("LvUp", draug));

    public void OpenDraugRinse(HeroDraugData draug) => Open(ComDef.DraugRinseUITask, ("Rinse", draug));

    /// <summary>
    /// "EquipmentUID" carries the hero's ID; the equipment itself is in the second parameter.
    /// </summary>
    public void OpenEquipmentInfo(int heroUid, EquipmentData slot) =>
        Open(ComDef.DevelopEquipmentUITask, ("EquipmentUID", heroUid), ("Equipment", slot));

    public void OpenGetItem(int itemId, int need) =>
        Open(ComDef.GetItemUITask, ("Open", Config.GetItemConfigByID(itemId)), ("Type", EMGetItemChannel.Hero), ("Need", need));

    /// <summary>
    /// Returns whether the player can pay a price. If not, tells the player so, and shows where to get more of the currency.
    /// </summary>
    public bool CheckCanPay(int price, CURRENCY_TYPE currency = CURRENCY_TYPE.CURRENCY_TYPE_MONEY)
    {
        // Having exactly the price is enough.
        if (PlayerContext.Instance.GetCurrencyNumById(currency) >= price) return true;

        string message = currency switch
        {
            CURRENCY_TYPE.CURRENCY_TYPE_MONEY => Texts.NotEnoughCoins,
            CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS => nameof(RESULT.FAIL_RINSE_WHERE_NO_ENOUGH),
            _ => Texts.NotEnoughResources,
        };
        // The currency's enum value is used as an item ID, so it has to match the item's
        // configuration. The full price is passed, not the shortfall: with 300 coins and a price
        // of 500, the screen gets 500.
        ShowMissingItem(message, (int)currency, price);
        return false;
    }

    /// <summary>Tells the player that an item is missing, and shows where to get it.</summary>
    public void ShowMissingItem(string message, int itemId, int need)
    {
        TipsUtil.OpenTips(message);
        OpenGetItem(itemId, need);
    }

    public void GotoFormation() => FormationController.Open();

    /// <summary>Opens the inheritance screen, unless the player's level is too low or the hero's quality is too high.</summary>
    public void OpenHeroExtend(int heroUid)
    {
        int unlockLevel = Config.GetFunctionUnlockLevel(ProgressionRules.InheritanceFunction);
        // Reaching the unlock level is enough. This check precedes the lookup, so the tip appears
        // whatever the hero.
        if (PlayerContext.UserBase.Level < unlockLevel)
        {
            TipsUtil.OpenTips(Localize(Texts.InheritOpensAtLevel, unlockLevel));
            return;
        }

        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;
        // A hero exactly at the maximum quality may still inherit.
        if (hero.m_Quality > Owned.m_ExtendedHeroMaxQuality)
        {
            string maxQuality = Config.GetLanguageSetting("Quality_" + Owned.m_ExtendedHeroMaxQuality);
            TipsUtil.OpenTips(Localize(Texts.InheritQualityLimit, maxQuality));
            return;
        }

        Open(ComDef.HeroExtendUITask, ("Hero", hero));
    }

    private static void Open(string screen, params ReadOnlySpan<(string, object?)> parameters) =>
        UIManager.Instance.Open(screen, push: false, parameters);

    private static void OpenFullScreen(string screen, params ReadOnlySpan<(string, object?)> parameters) =>
        UIManager.Instance.Open(screen, push: true, parameters);
}
