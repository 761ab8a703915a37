using Client;
using Server;

namespace VelkGame;

// Levels up and promotes heroes, and adds stars to them.
public sealed partial class DevelopModel
{
    /// <summary>Duration of the animation in which the equipment flies into the hero before a promotion.</summary>
    private const float EquipmentFlightSeconds = 1.5f;

    /// <summary>The summary line for each of the <see cref="HeroDevelopData.MainTypes"/>, in the same order.</summary>
    private static readonly EMDevelopInfoChangeType[] MainChangeTypes =
        [EMDevelopInfoChangeType.Atk, EMDevelopInfoChangeType.Def, EMDevelopInfoChangeType.Hp];

    /// <param name="items">How many of each item to use, by the item's instance ID.</param>
    public void AddHeroExp(int heroUid, Dictionary<int, int> items)
    {
        var request = new SetHeroLevelUp { heroId = heroUid };
        request.itemList.AddRange(Player.GetSelectedItems(items));
        int exp = request.itemList.Sum(item => item.count * Config.GetItemListConfig(item.configId)!.HeroExp);
        Send<SetHeroLevelUpReply>(new() { setHeroLevelUp = request }, _ => AddExpToHero(heroUid, exp), ComDef.HeroLvUpUITask);
    }

    /// <summary>Promotes a hero. If the hero isn't ready, opens the screen that shows what's missing.</summary>
    public void HeroUpQuality(int heroUid)
    {
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;

        bool hasOpenedEquipmentScreen = GetFastQualityUp(hero);
        if (hasOpenedEquipmentScreen) return;

        if (hero.m_Quality == hero.m_TopQuality)
        {
            TipsUtil.OpenTips(Texts.HeroAtTopQuality);
            return;
        }

        var request = new SetHeroQualityUp { heroId = heroUid };
        Send<SetHeroQualityUpReply>(new() { setHeroQualityUp = request }, _ => PromoteHeroAfterAnimation(heroUid, fast: false));
    }

    /// <summary>Crafts the missing equipment and promotes the hero in one step.</summary>
    public void FastHeroUpQuality(int heroUid) => Send<SetHeroAutoQualityUpReply>(
        new() { setHeroAutoQualityUp = new() { heroId = heroUid } }, _ => PromoteHeroAfterAnimation(heroUid, fast: true));

    public void HeroUpStar(int heroUid)
    {
        if (Owned.GetHero(heroUid, out HeroDevelopData? hero) && !CheckCanPay(hero.StarUpConsume)) return;

        Send<SetHeroStarUpReply>(new() { setHeroStarUp = new() { heroId = heroUid } }, _ => AddStarToHero(heroUid));
    }

    private static void AddExpToHero(int heroUid, int exp)
    {
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;

        int oldLevel = hero.m_Level;
        HeroStats before = GetHeroStats(hero);
        hero.AddExp(exp);
        UIManager.Instance.CloseUI(ComDef.HeroLvUpUITask);

        bool hasLeveledUp = hero.m_Level > oldLevel;
        if (hasLeveledUp)
        {
            List<StringString> gains = GetAttributeGains(before, GetHeroStats(hero));
            EventManager.BrocastT(
                DevelopEvents.HeroImproved, new HeroImprovement(hero, HeroImprovementKind.Level, Changes: [], gains));
        }
        TipsUtil.OpenTips(hasLeveledUp ? Texts.LevelUp : Texts.ExperienceGained);
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);
    }

    private static void AddStarToHero(int heroUid)
    {
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;

        HeroStats before = GetHeroStats(hero);
        hero.HeroUpStar();
        NotifyImprovement(hero, HeroImprovementKind.Stars, before);
    }

    private static void PromoteHeroAfterAnimation(int heroUid, bool fast)
    {
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;

        HeroStats before = GetHeroStats(hero);
        int oldQuality = hero.m_Quality;
        EventManager.BrocastT(DevelopEvents.PromotionStarted, hero);
        App.Current.After(EquipmentFlightSeconds, () =>
        {
            // An update from the server may already have changed the quality.
            if (hero.m_Quality == oldQuality) hero.HeroUpQuality(fast);
            NotifyImprovement(hero, HeroImprovementKind.Quality, before);
        }, Player.Session);
    }

    /// <summary>Notifies the screens of a new star or quality, with a summary of what has changed.</summary>
    private static void NotifyImprovement(HeroDevelopData hero, HeroImprovementKind kind, HeroStats before)
    {
        HeroStats after = GetHeroStats(hero);
        List<DevelopInfoChanges> changes = GetSummaryChanges(hero, kind, before, after);
        List<StringString> gains = GetAttributeGains(before, after);
        EventManager.BrocastT(DevelopEvents.HeroImproved, new HeroImprovement(hero, kind, changes, gains));
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);
    }

    /// <summary>Returns the lines for the summary of an improvement, including any new skills or draug slots.</summary>
    private static List<DevelopInfoChanges> GetSummaryChanges(
        HeroDevelopData hero, HeroImprovementKind kind, HeroStats before, HeroStats after)
    {
        List<DevelopInfoChanges> changes = [new(EMDevelopInfoChangeType.Power, before.Power, after.Power)];
        for (int i = 0; i < MainChangeTypes.Length; i++)
            changes.Add(new(MainChangeTypes[i], before.MainAttributes[i], after.MainAttributes[i]));

        if (kind == HeroImprovementKind.Stars)
        {
            IEnumerable<HeroSkillData> newSkills = hero.m_SkillList.Where(skill => skill.m_UnlockStar == hero.m_Stars);
            changes.AddRange(newSkills.Select(skill => new DevelopInfoChanges(skill)));
        }
        else
        {
            IEnumerable<HeroDraugData> newSlots =
                hero.m_HeroDraugList.Where(slot => slot.IsNewlyUnlockedAtQuality(hero.m_Quality));
            changes.AddRange(newSlots.Select(slot => new DevelopInfoChanges(slot)));
        }
        return changes;
    }

    private static HeroStats GetHeroStats(HeroDevelopData hero) =>
        new(hero.m_Power, [.. HeroDevelopData.MainTypes.Select(type => hero.GetPorp(type)?._value ?? 0)]);

    private static List<StringString> GetAttributeGains(HeroStats before, HeroStats after)
    {
        List<StringString> gains = [];
        for (int i = 0; i < HeroDevelopData.MainTypes.Length; i++)
        {
            long gain = after.MainAttributes[i] - before.MainAttributes[i];
            if (gain > 0) gains.Add(new(DevelopTexts.GetAttributeName(HeroDevelopData.MainTypes[i]), $"+{gain}"));
        }
        return gains;
    }

    /// <summary>A hero's power and main attributes, either before or after an improvement.</summary>
    private sealed record HeroStats(int Power, long[] MainAttributes);
}
