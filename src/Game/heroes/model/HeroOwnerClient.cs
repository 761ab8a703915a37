/*
 * Supplies the two kinds of owner whose bonuses go into a hero's values. Player returns one shared
 * object that reads the current player's data on each access, while WithoutBonuses builds a plain
 * HeroOwner on each access, with only the configuration.
 */
namespace VelkGame;

/// <summary>
/// The hero owners that the client distinguishes: the player, and everybody else, whose research and bonds are unknown.
/// </summary>
public static class HeroOwnerClient
{
    private static readonly HeroOwner PlayerOwner = new PlayerHeroOwner();

    extension(HeroOwner)
    {
        /// <summary>The owner of the player's own heroes.</summary>
        public static HeroOwner Player => PlayerOwner;

        public static HeroOwner WithoutBonuses => new(ConfigDataMgr.Instance);
    }

    /// <summary>
    /// The base constructor gets null because Config is overridden to look up the manager at each
    /// access, so creating the static instance doesn't touch ConfigDataMgr.
    /// </summary>
    private sealed class PlayerHeroOwner() : HeroOwner(null!)
    {
        public override ConfigDataMgr Config => ConfigDataMgr.Instance;

        public override IEnumerable<IntIntFloat> Research
        {
            get
            {
                // Without research data the list is empty, so callers can enumerate it without a
                // null check.
                CityData city = PlayerContext.Instance.cityData;
                if (city.m_ResearchInstituteData is null) return [];

                return city.GetResearchDataListByType(EMResearchType.Military)
                    .Select(research => research.m_CurrLvInfo)
                    .Select(effect => new IntIntFloat(effect.m_Key2, effect.m_Key3, effect.m_Value));
            }
        }

        /// <summary>
        /// Null means that the player has no hero with this role.
        /// </summary>
        public override int? GetHeroStars(int roleId) =>
            PlayerContext.Instance.m_DevelopData.GetMostStarHeroByRoleId(roleId)?.m_Stars;

        public override bool IsNew(int uid) => PlayerContext.Instance.m_DevelopData.CurrHeroIsNew(uid);

        public override void RaiseChangeEvent<T>(GameEvent<T> change, T what) => EventManager.BrocastT(change, what);
    }
}
