namespace VelkGame;

/// <summary>Extensions of <see cref="FormationData"/> and <see cref="FormationPreData"/> for the client.</summary>
public static class FormationDataClient
{
    extension(FormationData team)
    {
        /// <summary>Total power of the team's heroes.</summary>
        public int power => team.heroList.Sum(uid => Owned.GetHero(uid, out HeroDevelopData? hero) ? hero.m_Power : 0);

        /// <summary>The heroes that support the team without fighting.</summary>
        public List<HeroDevelopData> Helpers
        {
            get
            {
                List<HeroDevelopData> helpers = [];
                foreach (int uid in team.helpHeroList)
                {
                    if (Owned.GetHero(uid, out HeroDevelopData? hero)) helpers.Add(hero);
                }
                return helpers;
            }
        }

        /// <summary>The team's stance, at the level that the player has researched.</summary>
        public FormationPreData? preData => PlayerContext.Instance.formationModel.GetFormationPreData(team.EmbattleID);
    }

    extension(FormationPreData stance)
    {
        /// <summary>Two lines that describe the advantages of the stance.</summary>
        public string[] DescriptionLines => [.. Localize(stance.config.Describe).Split('|').Append("").Take(2)];
    }

    private static DevelopDataMgr Owned => PlayerContext.Instance.m_DevelopData;
}
