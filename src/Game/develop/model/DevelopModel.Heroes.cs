/*
 * Sends the player's requests to grow a hero and, in the handlers given to Send, applies the step
 * to the local hero and raises events for the screens. Stars and quality take Figures before the
 * change, and SumUp compares them with the figures after it. Quality also waits for the
 * equipment's flight, through LoomUtil. Levels take a shorter path in GainExp, which has gains but
 * no summary lines.
 */
using Client;
using Server;

namespace VelkGame;

// Level, quality and stars of heroes.
public sealed partial class DevelopModel
{
    /// <summary>Seconds that the equipment needs to fly into a hero before the quality rises.</summary>
    private const float EquipmentFlight = 1.5f;

    /// <summary>
    /// The order matters: Figures stores its values by position in this array, and SumUp pairs them
    /// with it by index.
    /// </summary>
    private static readonly (EMDevelopInfoChangeType Line, FightPropertyType Type)[] MainAttributes =
    [
        (EMDevelopInfoChangeType.Atk, FightPropertyType.Attack),
        (EMDevelopInfoChangeType.Def, FightPropertyType.Defense),
        (EMDevelopInfoChangeType.Hp, FightPropertyType.Life),
    ];

    /// <param name="items">Counts by instance id.</param>
    public void AddHeroExp(int heroUid, Dictionary<int, int> items)
    {
        var request = new SetHeroLevelUp { heroId = heroUid };
        request.itemList.AddRange(Player.ChosenItems(items));
        // The experience is worked out here and kept for the handler, which doesn't read it from
        // the reply. Three items of 100 and two of 500 give 1300. Every chosen item needs a row in
        // the item table.
        int exp = request.itemList.Sum(item => item.count * Config.GetItemListConfig(item.configId)!.HeroExp);
        Send<SetHeroLevelUpReply>(new() { setHeroLevelUp = request }, _ => GainExp(heroUid, exp), ComDef.HeroLvUpUITask);
    }

    /// <summary>Raises the quality; a hero that isn't ready for it gets the screen that shows what it lacks.</summary>
    public void HeroUpQuality(int heroUid)
    {
        // When GetFastQualityUp returns true, nothing is sent from here.
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero) || GetFastQualityUp(hero)) return;
        if (hero.m_Quality == hero.m_TopQuality)
        {
            TipsUtil.OpenTips("PrefabText1269");
            return;
        }
        Send<SetHeroQualityUpReply>(
            new() { setHeroQualityUp = new() { heroId = heroUid } }, _ => RaiseQuality(heroUid, fast: false));
    }

    /// <summary>Makes the missing equipment and raises the quality in one go.</summary>
    public void FastHeroUpQuality(int heroUid) => Send<SetHeroAutoQualityUpReply>(
        new() { setHeroAutoQualityUp = new() { heroId = heroUid } }, _ => RaiseQuality(heroUid, fast: true));

    public void HeroUpStar(int heroUid)
    {
        if (Owned.GetHero(heroUid, out HeroDevelopData? hero) && !CanPay(hero.StarUpConsume)) return;
        Send<SetHeroStarUpReply>(new() { setHeroStarUp = new() { heroId = heroUid } }, _ =>
        {
            // Looked up again, since the hero may have gone between request and reply.
            if (!Owned.GetHero(heroUid, out HeroDevelopData? held)) return;
            // Must come before HeroUpStar, because FiguresOf reads the hero's present values;
            // taken later, every gain would be 0.
            Figures before = FiguresOf(held);
            held.HeroUpStar();
            SumUp(held, HeroGrowthStep.Stars, before);
        });
    }

    private static void GainExp(int heroUid, int exp)
    {
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;
        // The experience may bring several levels or none, so the difference decides which tip is
        // shown and whether HeroGrown is raised.
        int before = hero.m_Level;
        hero.AddExp(exp);
        UIManager.Instance.CloseUI(ComDef.HeroLvUpUITask);
        int levels = hero.m_Level - before;
        if (levels > 0)
        {
            // Gains come from the growth per level of the present quality and the number of
            // levels, not from a comparison of figures.
            List<StringString> gains =
                DevelopDataMgr.GetGainTexts(CityUtil.GetIntIntFloat(hero.m_QualityUpConfig?.AttributeGrow), levels);
            EventManager.BrocastT(DevelopNotice.HeroGrown, new HeroGrowth(hero, HeroGrowthStep.Level, [], gains));
        }
        TipsUtil.OpenTips(levels > 0 ? "PrefabText1266" : "PrefabText1267");
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);
    }

    private static void RaiseQuality(int heroUid, bool fast)
    {
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;
        // Taken before the wait, so the summary is right even if the quality rises by another way
        // during the flight.
        Figures before = FiguresOf(hero);
        int quality = hero.m_Quality;
        EventManager.BrocastT(DevelopNotice.QualityStarts, hero);
        LoomUtil.QueueOnMainThread(() =>
        {
            // The server may have told of the new quality meanwhile.
            if (hero.m_Quality == quality) hero.HeroUpQuality(fast);
            // Runs whether or not the line above raised the quality, so the summary appears in
            // both cases.
            SumUp(hero, HeroGrowthStep.Quality, before);
        }, EquipmentFlight);
    }

    /// <summary>Tells what a step has changed and unlocked.</summary>
    private static void SumUp(HeroDevelopData hero, HeroGrowthStep step, Figures before)
    {
        Figures after = FiguresOf(hero);
        List<DevelopInfoChanges> changes = [new(EMDevelopInfoChangeType.Power, before.Power, after.Power)];
        changes.AddRange(MainAttributes.Select((attribute, i) =>
            new DevelopInfoChanges(attribute.Line, before.Attributes[i], after.Attributes[i])));
        // Only what this very step opens is listed: on reaching 3 stars, skills with unlock star
        // 3, not those of star 2.
        changes.AddRange(step == HeroGrowthStep.Stars
            ? from skill in hero.m_SkillList where skill.m_UnlockStar == hero.m_Stars select new DevelopInfoChanges(skill)
            : from draug in hero.m_HeroDraugList where draug.OpensAt(hero.m_Quality) select new DevelopInfoChanges(draug));

        // An attack that went from 120 to 150 reads "+30"; an unchanged attribute is still listed,
        // as "+0".
        List<StringString> gains = [.. MainAttributes.Select((attribute, i) =>
            new StringString(
                Config.GetDevelopPropNameByType((int)attribute.Type), $"+{after.Attributes[i] - before.Attributes[i]}"))];
        EventManager.BrocastT(DevelopNotice.HeroGrown, new HeroGrowth(hero, step, changes, gains));
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);
    }

    /// <summary>
    /// Copies plain numbers, so later changes to the hero don't touch them. An attribute that the
    /// hero lacks counts as 0, which keeps the positions aligned.
    /// </summary>
    private static Figures FiguresOf(HeroDevelopData hero) =>
        new(hero.m_Power, [.. MainAttributes.Select(attribute => hero.GetPorp(attribute.Type)?._value ?? 0)]);

    /// <summary>What a hero is worth at one moment; the attributes in the order of <see cref="MainAttributes"/>.</summary>
    private sealed record Figures(int Power, long[] Attributes);
}
