/*
 * Raises the level of heroes' active and passive skills for skill points and coins, and sells more
 * skill points for diamonds. Register ties each request type to its handler, and the handlers work
 * on the player's data through the GameSession. An upgrade passes all its checks before it pays,
 * and changes the skill only after both payments succeed. Purchases are counted per day, and that
 * count sets the price of the next one.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Upgrades heroes' skills, and sells skill points.</summary>
internal static class HeroSkillRules
{
    /// <summary>
    /// Reading the count, pricing a purchase and recording it must share this key, or the price
    /// would stop following the purchases.
    /// </summary>
    private const string DailyPurchasesKey = "skill points";

    public static void Register(RuleBook rules)
    {
        rules.On<SetHeroSkillUp, SetHeroSkillUpReply>(UpgradeSkill);
        rules.On<GetHeroSkillCdInfo, GetHeroSkillCdInfoReply>((game, _) => new()
        {
            result = RESULT.RESULT_SUCCESS,
            skillPoints = game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS),
            skillPointsCd = game.GetSecondsToNextPoint(Regeneration.SkillPoints),
            skillPointBuyNum = game.GetDailyCount(DailyPurchasesKey),
            rinseNum = game.GetDailyCount(HeroDraugRules.DailyDrawsKey),
        });
        rules.On<BuySkillPoint, BuySkillPointReply>(BuySkillPoints);
    }

    private static SetHeroSkillUpReply UpgradeSkill(GameSession game, SetHeroSkillUp request)
    {
        Hero? hero = game.FindHero(request.heroId);
        if (hero == null) return new() { result = RESULT.FAIL_HERO_EMPTY };

        RoleListConfig role = game.Config.GetRoleListConfig4ID(hero.mHeroId)!;
        // The active skill needs no stars; any other id must be a passive skill that the hero's
        // stars have unlocked.
        bool isActive = request.mSkillId == role.ProactiveSkill;
        if (!isActive && !HasPassiveSkill(hero, role, request.mSkillId)) return new() { result = RESULT.FAIL_HERO_NOT_SKILL };

        Skill? skill = hero.skillList.Find(skill => skill.configId == request.mSkillId);
        // A skill without an entry in the hero's list counts as level 1, so its first upgrade
        // creates the entry at level 2.
        int level = skill?.level ?? 1;
        // The limit is the maximum hero level for the current quality, not the hero's own level,
        // so a promotion can change it.
        if (level >= HeroRules.GetExpCurve(game, hero).MaxLevel) return new() { result = RESULT.FAIL_HERO_SKILL_UPMAX };

        bool arePointsPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS, 1);
        if (!arePointsPaid) return new() { result = RESULT.UP_FAIL_SKILL_POINTS };

        EMSkillType type = isActive ? EMSkillType.ActiveSkill : EMSkillType.PassiveSkill;
        int price = game.Config.GetHeroSkillLevelUpCost(role.Rating, (int)type, level);
        // If the coins are missing, refusing the request returns the skill point.
        bool areCoinsPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, price);
        if (!areCoinsPaid) return new() { result = RESULT.PAY_FAIL_COST };

        if (skill == null)
        {
            skill = new Skill { skillId = game.NewId(), configId = request.mSkillId };
            hero.skillList.Add(skill);
        }
        skill.level = level + 1;
        game.Report(PlayerEvent.HeroSkillUpgraded, hero.mHeroId, skill.level);
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            heroId = hero.heroId,
            mSkillId = request.mSkillId,
            skillLevel = skill.level,
            skillPoints = game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS),
            skillPointsCd = game.GetSecondsToNextPoint(Regeneration.SkillPoints),
        };
    }

    /// <summary>Whether a hero has enough stars for a passive skill.</summary>
    private static bool HasPassiveSkill(Hero hero, RoleListConfig role, int skillId)
    {
        // Each pair holds the required stars as its key and the skill id as its value.
        IntInt? skill = CityUtil.GetIntInt(role.AutoSkillList).Find(passiveSkill => passiveSkill.m_Value == skillId);
        if (skill == null) return false;

        int requiredStars = skill.m_Key;
        return hero.starLevel >= requiredStars;
    }

    private static BuySkillPointReply BuySkillPoints(GameSession game, BuySkillPoint request)
    {
        // The price is that of the coming purchase: after two purchases today, it's looked up for
        // number 3.
        int price = ProgressionRules.GetSkillPointPrice(game.Config, game.GetDailyCount(DailyPurchasesKey) + 1);
        bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price);
        if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

        game.AddToDailyCount(DailyPurchasesKey);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS, game.Config.GetCoefficient("SkillPointsBuyPackNum"));
        return new() { result = RESULT.RESULT_SUCCESS, skillPoint = game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS) };
    }
}
