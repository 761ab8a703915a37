namespace VelkGame;

/// <summary>
/// Whose hero it is: the tables that hold for it, and what its player's city and other heroes add to it. This one is somebody
/// else, of whom nothing more is known than the hero's record.
/// </summary>
public class HeroOwner(ConfigDataMgr config)
{
    /// <summary>The one who plays.</summary>
    public static HeroOwner Player { get; } = new PlayingOwner();

    public static HeroOwner Stranger => new(ConfigDataMgr.Instance);

    public virtual ConfigDataMgr Config => config;

    /// <summary>What the academy has found out for the fight.</summary>
    public virtual IEnumerable<IntIntFloat> Research => [];

    /// <summary>The most stars that a hero of a kind has; null without one.</summary>
    public virtual int? StarsOf(int roleId) => null;

    /// <summary>Whether the player hasn't looked at the hero yet.</summary>
    public virtual bool IsNew(int uid) => false;

    private sealed class PlayingOwner() : HeroOwner(null!)
    {
        public override ConfigDataMgr Config => ConfigDataMgr.Instance;

        public override IEnumerable<IntIntFloat> Research
        {
            get
            {
                CityData city = PlayerContext.Instance.cityData;
                if (city.m_ResearchInstituteData is null) return [];
                return from research in city.GetResearchDataListByType(EMResearchType.Military)
                    let effect = research.m_CurrLvInfo
                    select new IntIntFloat(effect.m_Key2, effect.m_Key3, effect.m_Value);
            }
        }

        public override int? StarsOf(int roleId) =>
            PlayerContext.Instance.m_DevelopData.GetMostStarHeroByRoleId(roleId)?.m_Stars;

        public override bool IsNew(int uid) => PlayerContext.Instance.m_DevelopData.CurrHeroIsNew(uid);
    }
}
